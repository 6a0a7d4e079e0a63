#pragma once
#include "config/setting.h"
#include <QWindow>

/// Geometry in the normal state, and whether the window is maximized.
struct PlaceOnScreen {
    VALUE(PlaceOnScreen)
    FIELD(int, x) = 0;
    FIELD(int, y) = 0;
    FIELD(int, width) = 0;
    FIELD(int, height) = 0;
    FIELD(bool, maximised) = false;
};

/// Saves and restores the geometry of a window.
class WindowPlace : public QObject {
public:
    WindowPlace(QWindow &window, Preferences &preferences);
    /// The closest size that fits on the screen.
    static QSize fitting(QSize wanted, const QWindow &window);

protected:
    bool eventFilter(QObject *window, QEvent *event) override;

private:
    void moveTo(const PlaceOnScreen &place);
    Task<> keepWhenSettled(Run run);
    void keep();

    QWindow &window_;
    Setting<PlaceOnScreen> kept_;
    LatestOnly changes_;
};
