#pragma once
#include <QImage>

/// A window of another program.
struct OpenWindow {
    QString id, program, title;
};

/// What the system shows of the screen. One thread uses it.
class ScreenCapturer {
public:
    virtual ~ScreenCapturer() = default;
    /// Whether anything may have been drawn there since the last picture of it.
    virtual bool hasDrawn(const QRect &area) = 0;
    /// How an area looks now, without the windows of this program. Or only what another one shows
    /// there, whatever covers it: nothing when it has no window there.
    virtual QImage capture(const QRect &area, const QString &program = {}) = 0;
    /// Whose window lies there uppermost. Empty where there is none, or none that tells.
    virtual QString programAt(QPoint place) = 0;
    /// Whether a window lies there whose picture can be had.
    virtual bool sees(QPoint place) = 0;
    /// The windows that can be captured by themselves.
    virtual QList<OpenWindow> windows() = 0;
    /// How a window looks now, whatever covers it. Nothing when it is no longer there, or
    /// minimised.
    virtual QImage captureWindow(const QString &id) = 0;
};
