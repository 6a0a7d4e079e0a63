#pragma once
#include <QImage>

/// Follows an area of a game's window that is resized. Games stretch their content, fit it into the
/// window between bars, or keep its size and only move it. This recognizes which by comparing the
/// area before and after, or by the bars.
class ResizedArea {
public:
    /// `chosen` is the area in a window of the size `original`, when the learner selected it.
    void choose(const QRect &chosen, QSize original);
    /// Where the area is in a window of this size.
    QRect placeIn(QSize window) const;
    /// Whether `follow` must see the whole window, since its size has changed lately. Its first
    /// pictures may show the former content.
    bool isResized(QSize window) const { return window != size_ || looks_ > 0; }
    void follow(const QImage &window);
    /// The latest picture of the area.
    void remember(const QImage &picture);

private:
    struct Layout {
        enum Scale { Stretched, Fitted, Kept } scale = Stretched;
        // what stays in place: 0 for the left or upper edge, 1 for the other one
        double x = 0.5, y = 0.5;
    };
    QRect placeIn(QSize window, const Layout &layout) const;
    QRect chosen_;
    QSize original_, size_;
    QImage picture_;
    int looks_ = 0;  // remaining calls of `follow` for this size
    Layout layout_;
};
