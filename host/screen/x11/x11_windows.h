#pragma once
#include <QByteArray>
#include <QRect>
#include <QString>
#include <vector>
// after Qt's headers, since it defines conflicting macros
#include <X11/Xlib.h>

/// Reads the properties of X11 windows.
class X11Windows {
public:
    explicit X11Windows(Display *display) : display_(display) {}
    std::vector<Window> childrenOf(Window window) const;
    std::vector<long> numbersOf(Window window, const char *name) const;
    /// Searches the window and its children for the property.
    std::vector<long> numbersWithin(Window window, const char *name) const;
    /// The window itself or its frame, whose parent is the root. `None` if it is closed.
    Window frameOf(Window window) const;
    /// Includes the process ID, since window IDs are reused.
    QString idOf(Window window) const;
    QString titleOf(Window window) const;
    /// The program that owns a window, as a name that is the same after a restart.
    QString programOf(Window window) const;
    /// The window of a program in a frame of the window manager. `None` if there is none.
    Window clientIn(Window frame) const;
    /// Without the frame. Empty if the window is hidden.
    QRect placeOf(Window window) const;
    /// Wallpaper and panels.
    bool isPartOfDesktop(Window window) const;
    /// Selection that is owned by the compositor.
    Atom compositor() const;

private:
    QByteArray property(Window window, const char *name, int bits) const;
    Display *const display_;
};
