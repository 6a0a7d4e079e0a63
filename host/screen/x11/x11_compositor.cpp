/*
 * Tells a callback whether a compositor is running, judged by whether its X selection has an
 * owner. The constructor reports the present state, and afterwards the socket notifier triggers
 * `follow`, which reports again for each event.
 */
#include "host/screen/compositor.h"
#include "x11_windows.h"
#include <QSocketNotifier>
// after Qt's headers, since these define conflicting macros
#include <X11/extensions/Xfixes.h>

namespace {

/// Tracks the owner of the compositor selection.
class X11Compositor : public Compositor {
public:
    X11Compositor(Display *display, Callback callback)
        : display_(display),
          selection_(X11Windows(display).compositor()),
          callback_(std::move(callback)),
          events_(ConnectionNumber(display), QSocketNotifier::Read) {
        int firstEvent, error;
        XFixesQueryExtension(display, &firstEvent, &error);
        XFixesSelectSelectionInput(display, DefaultRootWindow(display), selection_,
            XFixesSetSelectionOwnerNotifyMask | XFixesSelectionWindowDestroyNotifyMask |
                XFixesSelectionClientCloseNotifyMask);
        QObject::connect(&events_, &QSocketNotifier::activated, &events_, [this] { follow(); });
        callback_(isActive());
        // The query just made may have read events from the socket into Xlib's queue, where the
        // notifier doesn't see them.
        follow();
    }
    ~X11Compositor() override {
        // Disabled before its socket is closed, since members are destroyed only after this body.
        events_.setEnabled(false);
        XCloseDisplay(display_);
    }

private:
    bool isActive() const { return XGetSelectionOwner(display_, selection_) != None; }
    void follow() {
        while (XPending(display_)) {
            XEvent event;
            XNextEvent(display_, &event);
            // Asks for the owner anew instead of relying on the event, which may be outdated.
            callback_(isActive());
        }
    }

    Display *const display_;
    const Atom selection_;
    const Callback callback_;
    QSocketNotifier events_;
};

}  // namespace

/// Returns null without an X server.
extern "C" Q_DECL_EXPORT Compositor *followCompositor(const Compositor::Callback &callback) {
    Display *display = XOpenDisplay(nullptr);
    return display ? new X11Compositor(display, callback) : nullptr;
}
