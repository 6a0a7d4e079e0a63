#pragma once
#include <QImage>
#include <optional>

/// A window of another program.
struct OpenWindow {
    QString id, program, title;
};

/// The window of a game, with its title and place when the learner selected an area in it.
struct GameWindow {
    QString program, title;
    QRect place;
    QString id = {};  // empty if it hasn't been seen since this program was started
    // when it was seen last
    QString latestTitle = {};
    QRect latestPlace = {};
    QRect content = {};  // as in `ResizedArea`
    bool operator==(const GameWindow &) const = default;
};

/// Captures the screen. Used from a single thread.
class ScreenCapturer {
public:
    virtual ~ScreenCapturer() = default;
    /// Whether the area may have changed since the last capture.
    virtual bool hasChanged(const QRect &area) = 0;
    /// Captures an area without our own windows.
    virtual QImage capture(const QRect &area) = 0;
    /// Captures only the window of the game, even if it is covered. Returns a null image if it is
    /// closed or minimized.
    virtual QImage captureGame(const GameWindow &game, const QRect &area) = 0;
    /// The topmost window at this position, only of this program if it is given. Empty if there is
    /// none, or if its program is unknown.
    virtual GameWindow gameAt(QPoint place, const QString &program) = 0;
    /// The window with its current ID, title and place. Nothing if it is closed or minimized: other
    /// windows of the same program are never taken for it, since they may be another game, or
    /// private.
    virtual std::optional<GameWindow> locate(const GameWindow &game) = 0;
    /// Whether there is a window that can be captured.
    virtual bool hasWindowAt(QPoint place) = 0;
    /// All windows that can be captured.
    virtual QList<OpenWindow> windows() = 0;
    /// Captures a window even if it is covered. Returns a null image if it is closed or minimized.
    virtual QImage captureWindow(const QString &id) = 0;
};
