#pragma once
#include <QImage>

/// A window of another program.
struct OpenWindow {
    QString id, program, title;
};

/// The window of a game, and its place on the screen when the learner selected an area in it.
struct GameWindow {
    QString program;
    QRect place;
    bool operator==(const GameWindow &) const = default;
};

/// Captures the screen. Used from a single thread.
class ScreenCapturer {
public:
    virtual ~ScreenCapturer() = default;
    /// Whether the area may have changed since the last capture.
    virtual bool hasChanged(const QRect &area) = 0;
    /// Captures an area without our own windows. With `program`, captures only its windows, even if
    /// they are covered, and returns a null image if it has none there. Excludes those that
    /// `movementOf` has found to be others.
    virtual QImage capture(const QRect &area, const QString &program = {}) = 0;
    /// The topmost window at this position, only of this program if it is given. Empty if there is
    /// none, or if its program is unknown.
    virtual GameWindow gameAt(QPoint place, const QString &program) = 0;
    /// How far the window was moved since. Other windows of the same program that are open beside
    /// it are never taken for it, even after it was closed: they may be another game, or private.
    virtual QPoint movementOf(const GameWindow &game) = 0;
    /// Whether there is a window that can be captured.
    virtual bool hasWindowAt(QPoint place) = 0;
    /// All windows that can be captured.
    virtual QList<OpenWindow> windows() = 0;
    /// Captures a window even if it is covered. Returns a null image if it is closed or minimized.
    virtual QImage captureWindow(const QString &id) = 0;
};
