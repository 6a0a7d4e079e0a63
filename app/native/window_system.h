#pragma once
#include <QWindow>

/// A program that begins while this lives can read the screen and lie above games, where the
/// desktop allows it at all.
class WindowSystemChoice {
public:
    WindowSystemChoice();
    ~WindowSystemChoice();

private:
    const bool chosenBefore_;  // by the learner
};

/// Whether this desktop lets anybody see what is on the screen, and then all of it: programs that
/// speak Wayland show themselves to nobody.
bool canSeeScreens();
bool canSeeAllWindows();

/// How the desktop knows a window, so that it can put its own above it. Empty where it can't.
QString desktopNameOf(const QWindow *window);
