#pragma once
#include <QImage>

/// Returns the part of a game's window that is between black bars, or all of it if there are none.
/// Empty if it is too dark to tell.
QRect contentOf(const QImage &window);

/// Follows an area of a game's window that is resized. Games fit their content into the window,
/// between bars if it has another shape, stretch it, or keep its size and only move it, perhaps in
/// a text box that is as wide as the window. This recognizes which by what lies where bars would
/// be, and by comparing the letters before and after.
class ResizedArea {
public:
    /// `chosen` is the area in a window of the size `original`, when the learner selected it, and
    /// `content` what was between the bars, if that is known.
    void choose(const QRect &chosen, QSize original, const QRect &content = {});
    QRect content() const { return content_; }
    /// Where the area is in a window of this size.
    QRect placeIn(QSize window) const;
    /// Whether `follow` must see the whole window, since its size has changed lately. Its first
    /// pictures may show the former content, or nothing.
    bool isResized(QSize window) const { return window != size_ || looks_ > 0; }
    void follow(const QImage &window);
    /// The latest picture of the area.
    void remember(const QImage &picture);

private:
    struct Layout {
        enum Scale { Fitted, Stretched, Kept, Widened } scale = Fitted;
        // what stays in place: 0 for the left or upper edge, 1 for the other one
        double x = 0.5, y = 0.5;
        bool operator==(const Layout &) const = default;
    };
    Layout layout() const {
        return found_.value_or(Layout{hasBars_ ? Layout::Fitted : Layout::Stretched});
    }
    QRect placeOf(const QRect &part, QSize window, const Layout &layout) const;
    void findLetters(const QImage &window);
    QRect chosen_, content_;
    QSize original_, size_;
    QImage picture_;
    int looks_ = 0;        // remaining pictures of this size that are not dark
    bool hasBars_ = true;  // when the shape of the window changes
    std::optional<Layout> found_;
    std::optional<Layout> before_;  // what was found at the size before
};
