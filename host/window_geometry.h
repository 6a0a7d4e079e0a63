#pragma once
#include "config/setting.h"
#include <QWindow>

/// Geometry in the normal state, and whether the window is maximized.
struct WindowGeometry {
    VALUE(WindowGeometry)
    FIELD(int, x) = 0;
    FIELD(int, y) = 0;
    FIELD(int, width) = 0;
    FIELD(int, height) = 0;
    FIELD(bool, maximised) = false;
};

/// Saves and restores the geometry of a window.
class WindowGeometryKeeper : public QObject {
public:
    WindowGeometryKeeper(QWindow &window, Preferences &preferences);
    /// The closest size that fits on the screen.
    static QSize fitting(QSize wanted, const QWindow &window);
    /// Moves a window that is too large for its screen into it.
    static void fit(QWindow &window);

protected:
    bool eventFilter(QObject *window, QEvent *event) override;

private:
    void restore(const WindowGeometry &place);
    Task<> saveDebounced(Run run);
    void save();

    QWindow &window_;
    Setting<WindowGeometry> saved_;
    LatestOnly changes_;
};
