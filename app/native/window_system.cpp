/*
 * Makes Qt prefer X11 by means of an environment variable, and tells what the window system in use
 * allows. The choice must come before the QGuiApplication, which reads the variable when it is
 * created.
 */
#include "window_system.h"
#include <QGuiApplication>

static const char *platform = "QT_QPA_PLATFORM";

WindowSystemChoice::WindowSystemChoice() : chosenBefore_(qEnvironmentVariableIsSet(platform)) {
    // Only X11 allows both. Wayland desktops have it through XWayland.
    if (!chosenBefore_) qputenv(platform, "xcb;wayland");
}

/// Restores the environment for child processes.
WindowSystemChoice::~WindowSystemChoice() {
    if (!chosenBefore_) qunsetenv(platform);
}

bool canCaptureScreens() { return QGuiApplication::platformName() == "xcb"; }
bool canCaptureAllWindows() { return !qEnvironmentVariableIsSet("WAYLAND_DISPLAY"); }

void raiseAndActivate(QWindow &window) {
    window.setVisible(true);
    // Clears only the minimized flag, so a maximized window stays maximized.
    window.setWindowStates(window.windowStates() & ~Qt::WindowMinimized);
    window.raise();
    window.requestActivate();
}

QString portalWindowId(const QWindow *window) {
    return window && QGuiApplication::platformName() == "xcb"
        ? "x11:" + QString::number(window->winId(), 16)
        : QString();
}
