#pragma once
#include "x11_windows.h"
#include <QDeadlineTimer>
#include <QSize>
// after Qt's headers, since it defines conflicting macros
#include <X11/extensions/Xdamage.h>

/// Whether a program has painted its window. When a window appears or grows, X copies into it what
/// lay below, which may be private.
class WindowPainting {
public:
    /// `frame` contains the `window`, which has this `size`.
    WindowPainting(Display *display, Window window, Window frame, QSize size);
    ~WindowPainting();
    /// Gives the program a moment to paint at first.
    bool isDone();
    /// Some games don't paint while another window has the focus. After this time, they have
    /// probably done it before.
    bool isOverdue() const { return overdue_.hasExpired(); }
    const Window window, frame;
    const QSize size;

private:
    bool hasDamage();
    Display *const display_;
    Damage damage_;
    bool isDone_ = false;
    const QDeadlineTimer moment_{1000}, overdue_{10'000};
};
