/*
 * Finds out through the Damage extension whether a window has been painted since the object was
 * created. The constructor clears the initial damage before it asks for painting, since damage
 * after that counts as the program's answer.
 */
#include "window_painting.h"
#include <QThread>
#include <X11/extensions/Xfixes.h>

/// The program may have painted before, so it is asked to do that again.
static void requestPainting(Display *display, Window window, QSize size) {
    XEvent event{};
    event.xexpose.type = Expose;
    event.xexpose.window = window;
    event.xexpose.width = size.width();
    event.xexpose.height = size.height();
    XSendEvent(display, window, false, ExposureMask, &event);
    // Programs may paint in nested windows, so these are asked too, with the size of the
    // outermost.
    for (const Window child : X11Windows(display).childrenOf(window))
        requestPainting(display, child, size);
}

WindowPainting::WindowPainting(Display *display, Window window, Window frame, QSize size)
    : window(window),
      frame(frame),
      size(size),
      display_(display),
      damage_(XDamageCreate(display, window, XDamageReportNonEmpty)) {
    XDamageSubtract(display, damage_, None, None);  // at first everything is damaged
    requestPainting(display, window, size);
}

WindowPainting::~WindowPainting() { XDamageDestroy(display_, damage_); }

// Looks at least once, then about every 20 ms until a second has passed since the construction.
// Later calls look once without waiting, and a positive result is kept.
bool WindowPainting::isDone() {
    while (!isDone_ && !(isDone_ = hasDamage()) && !moment_.hasExpired()) QThread::msleep(20);
    return isDone_;
}

bool WindowPainting::hasDamage() {
    const XserverRegion painted = XFixesCreateRegion(display_, nullptr, 0);
    // Moves the damage so far into `painted`, whose rectangles are then counted.
    XDamageSubtract(display_, damage_, None, painted);
    int count = 0;
    if (XRectangle *parts = XFixesFetchRegion(display_, painted, &count)) XFree(parts);
    XFixesDestroyRegion(display_, painted);
    return count > 0;
}
