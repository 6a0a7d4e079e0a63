#pragma once
#include <QWindow>

/// Selects X11 for a `QGuiApplication` that is created during its lifetime, since only X11 allows
/// capturing the screen and staying above games.
class WindowSystemChoice {
public:
    WindowSystemChoice();
    ~WindowSystemChoice();

private:
    const bool chosenBefore_;  // through the environment
};

/// Whether the screen can be captured, and whether that includes all windows: native Wayland
/// windows are invisible to X11.
bool canCaptureScreens();
bool canCaptureAllWindows();

/// Brings a window to the front, even if it is minimized. Also reopens a closed one, if the program
/// is still completing some work.
void raiseAndActivate(QWindow &window);

/// Identifier of the window for portal dialogs, which appear above it. Empty if unsupported.
QString portalWindowId(const QWindow *window);
