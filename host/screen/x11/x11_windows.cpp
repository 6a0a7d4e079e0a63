#include "x11_windows.h"
#include <algorithm>
#include <X11/Xatom.h>
#include <X11/Xutil.h>

std::vector<Window> X11Windows::childrenOf(Window window) const {
    Window ignored, *children = nullptr;
    unsigned count = 0;
    if (!XQueryTree(display_, window, &ignored, &ignored, &children, &count)) return {};
    const std::vector<Window> all(children, children + count);
    if (children) XFree(children);
    return all;
}

/// Reads a property with values of 8 bits, or of 32 bits for numbers.
QByteArray X11Windows::property(Window window, const char *name, int bits) const {
    Atom type;
    int format;
    unsigned long count = 0, rest;
    unsigned char *data = nullptr;
    XGetWindowProperty(display_, window, XInternAtom(display_, name, false), 0, 4096, false,
        AnyPropertyType, &type, &format, &count, &rest, &data);
    const qsizetype unit = bits == 32 ? sizeof(long) : 1;
    const QByteArray found = data && format == bits
        ? QByteArray(reinterpret_cast<char *>(data), qsizetype(count) * unit)
        : QByteArray();
    if (data) XFree(data);
    return found;
}

std::vector<long> X11Windows::numbersOf(Window window, const char *name) const {
    const QByteArray data = property(window, name, 32);
    const auto *first = reinterpret_cast<const long *>(data.constData());
    return {first, first + data.size() / qsizetype(sizeof(long))};
}

std::vector<long> X11Windows::numbersWithin(Window window, const char *name) const {
    std::vector<long> found = numbersOf(window, name);
    if (found.empty())
        for (const Window child : childrenOf(window))
            if (found = numbersWithin(child, name); !found.empty()) break;
    return found;
}

Window X11Windows::frameOf(Window window) const {
    for (Window parent = window, root = None; parent != root;) {
        window = parent;
        Window *children = nullptr;
        unsigned count;
        if (!XQueryTree(display_, window, &root, &parent, &children, &count)) return None;
        if (children) XFree(children);
    }
    return window;
}

/// Some programs don't tell their process. Each of their windows gets a new frame.
QString X11Windows::idOf(Window window) const {
    const auto program = numbersOf(window, "_NET_WM_PID");
    return QString("window:%1:%2")
        .arg(program.empty() ? long(frameOf(window)) : program[0])
        .arg(window);
}

QString X11Windows::titleOf(Window window) const {
    const QByteArray title = property(window, "_NET_WM_NAME", 8);
    return QString::fromUtf8(title.isEmpty() ? property(window, "WM_NAME", 8) : title);
}

QString X11Windows::programOf(Window window) const {
    if (XClassHint names{}; XGetClassHint(display_, window, &names)) {
        const QString program = QString::fromUtf8(names.res_class);
        XFree(names.res_name);
        XFree(names.res_class);
        return program;
    }
    return {};
}

Window X11Windows::clientIn(Window frame) const {
    if (!programOf(frame).isEmpty()) return frame;
    for (const Window child : childrenOf(frame))
        if (const Window client = clientIn(child)) return client;
    return None;
}

QRect X11Windows::placeOf(Window window) const {
    XWindowAttributes at;
    int x, y;
    Window ignored;
    if (!XGetWindowAttributes(display_, window, &at) || at.map_state != IsViewable ||
        !XTranslateCoordinates(display_, window, at.root, 0, 0, &x, &y, &ignored))
        return {};
    return {x, y, at.width, at.height};
}

bool X11Windows::isPartOfDesktop(Window window) const {
    const auto kinds = numbersOf(window, "_NET_WM_WINDOW_TYPE");
    return std::ranges::any_of(kinds, [this](long kind) {
        return Atom(kind) == XInternAtom(display_, "_NET_WM_WINDOW_TYPE_DESKTOP", false) ||
            Atom(kind) == XInternAtom(display_, "_NET_WM_WINDOW_TYPE_DOCK", false);
    });
}

Atom X11Windows::compositor() const {
    return XInternAtom(
        display_, qPrintable(QString("_NET_WM_CM_S%1").arg(DefaultScreen(display_))), false);
}
