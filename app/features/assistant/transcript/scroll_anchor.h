#pragma once
#include <QPointer>
#include <QQuickItem>

/// The line that stands at the upper edge of the window while somebody reads. It is found again
/// after its text has been wrapped or written anew.
class ScrollAnchor : public QQuickItem {
    Q_OBJECT
    QML_ELEMENT
public:
    /// Takes the line that stands at this height of a message.
    Q_INVOKABLE void take(QQuickItem *message, double height);
    /// Where it stands now, from the upper edge of its message.
    Q_INVOKABLE double place() const;
    /// Tells when the next frame is to be laid out: until then some things are old, others new.
    Q_INVOKABLE void awaitLayout() { polish(); }

signals:
    void layoutBegins();

private:
    void updatePolish() override { emit layoutBegins(); }

    QPointer<QQuickItem> message_, text_;
    // How far below its text that height was: below the line in a reply, below so much of any other
    // text. Without a text it is measured from the lower edge of the message.
    double offset_ = 0, part_ = 0;
};
