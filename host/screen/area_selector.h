#pragma once
#include "l10n/texts.h"
#include "native/idle_released_worker.h"
#include "screen_capturer.h"
#include <QWindow>

/// Lets the learner select a screen area with the mouse or the keyboard.
class AreaSelector : public QObject {
    Q_OBJECT
public:
    explicit AreaSelector(IdleReleasedWorker<ScreenCapturer> &capturer) : capturer_(capturer) {}
    ~AreaSelector() override;
    /// Returns nothing if it was cancelled.
    Task<std::optional<QRect>> choose(QString language);
    void cancel() { finish({}); }

signals:
    /// What the windows show, for screen readers.
    void told(const QString &text);

private:
    bool eventFilter(QObject *object, QEvent *event) override;
    void finish(std::optional<QRect> area);
    QString placeOf(const QRectF &area, QSize whole) const;
    IdleReleasedWorker<ScreenCapturer> &capturer_;
    LatestOnly choices_;
    Texts texts_;
    std::vector<std::unique_ptr<QWindow>> windows_;  // one per screen
    std::unique_ptr<Promise<std::optional<QRect>>> chosen_;
};
