#pragma once
#include "config/setting.h"
#include <QWindow>

/// Where a window stands while it isn't maximised, and whether it is.
struct PlaceOnScreen {
    VALUE(PlaceOnScreen)
    FIELD(int, x) = 0;
    FIELD(int, y) = 0;
    FIELD(int, width) = 0;
    FIELD(int, height) = 0;
    FIELD(bool, maximised) = false;
};

/// Opens a window as the learner left it, in this run or an earlier one.
class WindowPlace : public QObject {
public:
    WindowPlace(QWindow &window, Preferences &preferences);
    /// The size nearest to this one in which all of the window can be seen.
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
