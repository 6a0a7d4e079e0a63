#pragma once
#include <QPointer>
#include <QQuickItem>
#include <optional>

/// A line of a message that is to keep its position in the view. It is found again after its text
/// has been wrapped or written anew.
class ScrollAnchor {
public:
    /// Takes the line at this height of a message.
    void take(QQuickItem *message, double height);
    /// Where it is now, from the top of the first message. Nothing if its message is gone.
    std::optional<double> place() const;

private:
    double placeInMessage() const;

    QPointer<QQuickItem> message_, text_;
    // How far below its text that height was: below the line in a reply, below so much of any other
    // text. Without a text it is measured from the lower edge of the message.
    double offset_ = 0, part_ = 0;
};
