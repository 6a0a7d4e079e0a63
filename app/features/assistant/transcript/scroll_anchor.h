#pragma once
#include <QPointer>
#include <QQuickItem>
#include <optional>

/// Remembers a line of a message, to restore its position in the view after the text was wrapped or
/// rebuilt.
class ScrollAnchor {
public:
    /// Remembers the line at this height of a message.
    void take(QQuickItem *message, double height);
    /// Remembers the top of a message, which may still be without its final layout.
    void takeTopOf(QQuickItem *message);
    /// The line's current position, relative to the first message. If its message is gone, that of
    /// what follows the one before.
    std::optional<double> place() const;

private:
    double placeInMessage() const;

    QPointer<QQuickItem> before_, message_, text_;
    // The offset within the text item: from the top of the line for replies, as a fraction of the
    // height for other text. Without a text item it is the distance from the bottom of the message.
    double offset_ = 0, part_ = 0;
};
