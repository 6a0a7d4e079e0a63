#pragma once
#include "core/app_engine.h"
#include <QElapsedTimer>
#include <QPointF>
#include <QPointer>

class QQuickItem;

/// Drops presses that were meant for what is no longer there. Whoever presses "Save" once more,
/// because the server takes its time, would press what lies at the same place of the page below,
/// and whoever clicks "Delete" three times would confirm the dialog that the first click has
/// opened. Whoever presses Enter twice on "Next" would turn the next card before reading it, and
/// whoever types while a dialog opens would press its button with the next space.
class StalePressFilter : public QObject {
    Q_OBJECT
public:
    struct Press {
        QPointF place = {};
        int key = 0;  // 0 for the pointer
    };
    StalePressFilter();
    /// The content was replaced without a press, so that the learner may not have noticed: drops
    /// all presses in it for a moment, and that of a button which is held down. Without an item, it
    /// is the whole window.
    Q_INVOKABLE void contentReplaced(const QQuickItem *content = nullptr);
    /// A part of a page has closed, such as a form that was saved.
    Q_INVOKABLE void partClosed(const QQuickItem *part);
    /// Whether this press would be dropped now.
    bool isStale(const Press &press) const;

protected:
    bool eventFilter(QObject *receiver, QEvent *event) override;

private:
    bool filterPointer(class QPointerEvent &event);
    bool filterKey(const class QKeyEvent &event, QQuickItem *focused);
    bool isSentAgain(const QKeyEvent &event);
    void followTyping(const QKeyEvent &event);
    bool drops(const Press &press);
    void remember(const Press &press, const QObject *receiver);
    void follow(const QQuickItem *page);
    void leave();
    bool hasJustLeft(const Press &press) const;
    bool meetsReplaced(const Press &press, const QQuickItem *focused) const;
    bool repeatsLatest(const Press &press) const;
    bool countsOnce(const QQuickItem *focused) const;

    Press latest_;
    QPointer<const QQuickItem> control_, page_;  // that got it
    bool leadsBack_ = false;                     // each press of that control closes another page
    QMetaObject::Connection hiding_, covering_;
    QElapsedTimer pressed_;   // since then, until another key is pressed
    QElapsedTimer gone_;      // since it was closed or covered, or pressed again nevertheless
    bool hasWaited_ = false;  // then, since the latest press
    struct Replaced {
        QPointer<const QQuickItem> content;
        bool isWindow;  // instead
        QElapsedTimer time;
    };
    std::vector<Replaced> replaced_;
    QElapsedTimer typed_;    // the latest letter of a text
    bool dropping_ = false;  // until the pointer is released
    int passed_ = 0;         // the latest key that wasn't dropped
};

REGISTER_QML_SINGLETON(StalePressFilter, StalePressFilter)
