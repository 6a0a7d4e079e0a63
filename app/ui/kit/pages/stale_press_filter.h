#pragma once
#include <QElapsedTimer>
#include <QPointF>
#include <QPointer>

class QQuickItem;

/// Drops a press that was meant for a page that has just closed. Whoever presses "Save" once more,
/// because the server takes its time, would press what lies at the same place of the page below.
class StalePressFilter : public QObject {
public:
    struct Press {
        QPointF place = {};
        int key = 0;  // 0 for the pointer
    };
    StalePressFilter();
    /// Whether this press would be dropped now.
    bool isStale(const Press &press) const;

protected:
    bool eventFilter(QObject *receiver, QEvent *event) override;

private:
    bool filterPointer(class QPointerEvent &event);
    bool filterKey(const class QKeyEvent &event, QQuickItem *focused);
    void remember(const Press &press, const QObject *receiver);
    bool hasJustClosed() const;

    Press latest_;
    QPointer<const QQuickItem> page_;  // that got it
    QMetaObject::Connection watching_;
    QElapsedTimer closed_;
    bool dropping_ = false;  // until the pointer is released
};
