#pragma once
#include <QImage>

/// A window of another program.
struct OpenWindow {
    QString id, program, title;
};

/// Captures the screen. Used from a single thread.
class ScreenCapturer {
public:
    virtual ~ScreenCapturer() = default;
    /// Whether the area may have changed since the last capture.
    virtual bool hasChanged(const QRect &area) = 0;
    /// Captures an area without our own windows. With `program`, captures only its windows, even if
    /// they are covered, and returns a null image if it has none there.
    virtual QImage capture(const QRect &area, const QString &program = {}) = 0;
    /// The program of the topmost window at this position. Empty if there is none, or if it is
    /// unknown.
    virtual QString programAt(QPoint place) = 0;
    /// Whether there is a window that can be captured.
    virtual bool hasWindowAt(QPoint place) = 0;
    /// All windows that can be captured.
    virtual QList<OpenWindow> windows() = 0;
    /// Captures a window even if it is covered. Returns a null image if it is closed or minimized.
    virtual QImage captureWindow(const QString &id) = 0;
};
