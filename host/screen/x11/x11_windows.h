#pragma once
#include <QByteArray>
#include <QString>
#include <vector>
// This makes words of C++ and Qt its own.
#include <X11/Xlib.h>

/// What windows tell of themselves.
class X11Windows {
public:
    explicit X11Windows(Display *display) : display_(display) {}
    std::vector<Window> childrenOf(Window window) const;
    std::vector<long> numbersOf(Window window, const char *name) const;
    /// The numbers of a window or of what it frames.
    std::vector<long> numbersWithin(Window window, const char *name) const;
    /// With its program's number, since the window's is given anew after a while.
    QString idOf(Window window) const;
    QString titleOf(Window window) const;
    /// The program of a window or of what it frames, by the name that stays the same every day.
    QString programOf(Window window) const;
    /// The wallpaper and the bars.
    bool isPartOfDesktop(Window window) const;
    /// Whoever lays them over each other owns this selection.
    Atom compositor() const;

private:
    QByteArray property(Window window, const char *name, int bits) const;
    Display *const display_;
};
