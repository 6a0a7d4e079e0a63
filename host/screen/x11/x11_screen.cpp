#include "host/screen/screen_camera.h"
#include <QThread>
#include <algorithm>
#include <sys/ipc.h>
#include <sys/shm.h>
#include <unistd.h>
#include <unordered_map>
// These make words of C++ and Qt their own.
#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>
#include <X11/extensions/XShm.h>
#include <X11/extensions/Xcomposite.h>
#include <X11/extensions/Xdamage.h>
#include <X11/extensions/Xrender.h>

namespace {

/// A picture in memory that is shared with the X server.
class SharedPicture {
public:
    SharedPicture(Display *display, QSize size) : size(size), display_(display) {
        const int depth = DefaultDepth(display, DefaultScreen(display));
        image_ = XShmCreateImage(display, DefaultVisual(display, DefaultScreen(display)), unsigned(depth), ZPixmap, nullptr, &memory_, unsigned(size.width()), unsigned(size.height()));
        memory_.shmid = shmget(IPC_PRIVATE, size_t(image_->bytes_per_line) * size_t(size.height()), IPC_CREAT | 0600);
        if (memory_.shmid < 0) qFatal("No memory to share");
        image_->data = memory_.shmaddr = static_cast<char *>(shmat(memory_.shmid, nullptr, 0));
        XShmAttach(display, &memory_);
        XSync(display, false);
        shmctl(memory_.shmid, IPC_RMID, nullptr);  // ends with those who use it
        canvas = XCreatePixmap(display, DefaultRootWindow(display), unsigned(size.width()), unsigned(size.height()), unsigned(depth));
    }
    ~SharedPicture() {
        XFreePixmap(display_, canvas);
        XShmDetach(display_, &memory_);
        XSync(display_, false);
        shmdt(memory_.shmaddr);
        image_->data = nullptr;
        XDestroyImage(image_);
    }
    /// What has been painted on the canvas.
    QImage fetch() {
        XShmGetImage(display_, canvas, image_, 0, 0, AllPlanes);
        return QImage(reinterpret_cast<uchar *>(image_->data), size.width(), size.height(), image_->bytes_per_line, QImage::Format_RGB32).copy();
    }

    const QSize size;
    Pixmap canvas;

private:
    Display *display_;
    XShmSegmentInfo memory_{};
    XImage *image_;
};

/// A window as it lies on the screen.
struct Layer {
    Window window;
    QRect place;
    Visual *visual;
    Damage damage;
    double across = 1, down = 1;  // how much the desktop stretches it
    QRect area() const { return {int(place.x() * across), int(place.y() * down), int(place.width() * across), int(place.height() * down)}; }
};

class X11Screen : public ScreenCamera {
public:
    explicit X11Screen(Display *display) : display_(display), root_(DefaultRootWindow(display)) {
        int error;
        XDamageQueryExtension(display, &firstDamageEvent_, &error);
        XSelectInput(display, root_, SubstructureNotifyMask);
        XCompositeRedirectSubwindows(display, root_, CompositeRedirectAutomatic);  // every window keeps a picture of its own, also below others
        XSync(display, false);
        QThread::msleep(100);  // what was covered is drawn now
    }
    ~X11Screen() override {
        picture_.reset();
        XCloseDisplay(display_);
    }

    bool hasDrawn(const QRect &area) override {
        followEvents();
        return moved_ || drawn_ || area != captured_;
    }

    QImage capture(const QRect &area) override {
        followEvents();
        if (std::exchange(moved_, false)) findLayers();
        drawn_ = false;
        captured_ = area;
        if (!picture_ || picture_->size != area.size()) picture_ = std::make_unique<SharedPicture>(display_, area.size());
        paint(area);
        return picture_->fetch();
    }

    bool sees(QPoint place) override {
        followEvents();
        if (moved_) findLayers();
        return std::ranges::any_of(layers_, [&](const Layer &layer) { return layer.area().contains(place); });
    }

private:
    void followEvents() {
        while (XPending(display_)) {
            XEvent event;
            XNextEvent(display_, &event);
            if (event.type != firstDamageEvent_ + XDamageNotify) {
                moved_ = true;
                if (event.type == ReparentNotify) ours_.erase(event.xreparent.parent);
                if (event.type == DestroyNotify) ours_.erase(event.xdestroywindow.window);
                continue;
            }
            const auto &damage = reinterpret_cast<const XDamageNotifyEvent &>(event);
            XDamageSubtract(display_, damage.damage, None, None);
            const auto layer = std::ranges::find(layers_, damage.drawable, &Layer::window);
            if (layer == layers_.end()) continue;
            const QRect place(damage.geometry.x + damage.area.x, damage.geometry.y + damage.area.y, damage.area.width, damage.area.height);
            drawn_ |= Layer{.place = place, .across = layer->across, .down = layer->down}.area().adjusted(-1, -1, 1, 1).intersects(captured_);
        }
    }

    /// The windows that lie on the screen, from the lowest to the topmost, but for those of this program.
    void findLayers() {
        const auto before = std::exchange(layers_, {});
        for (const Window window : childrenOf(root_)) {
            XWindowAttributes at;
            if (!XGetWindowAttributes(display_, window, &at) || at.map_state != IsViewable || at.c_class != InputOutput || isOurs(window)) continue;
            const auto known = std::ranges::find(before, window, &Layer::window);
            Layer layer{window, {at.x, at.y, at.width + 2 * at.border_width, at.height + 2 * at.border_width}, at.visual,
                        known == before.end() ? XDamageCreate(display_, window, XDamageReportBoundingBox) : known->damage};
            stretch(layer, {at.width, at.height});
            layers_.push_back(layer);
        }
        for (const Layer &gone : before)
            if (std::ranges::find(layers_, gone.window, &Layer::window) == layers_.end()) XDamageDestroy(display_, gone.damage);
    }

    std::vector<Window> childrenOf(Window window) const {
        Window ignored, *children = nullptr;
        unsigned count = 0;
        if (!XQueryTree(display_, window, &ignored, &ignored, &children, &count)) return {};
        const std::vector<Window> all(children, children + count);
        if (children) XFree(children);
        return all;
    }

    /// Numbers that a window or what it frames was given by its program or its desktop.
    std::vector<long> numbers(Window window, const char *name) const {
        Atom type;
        int format;
        unsigned long count = 0, rest;
        unsigned char *data = nullptr;
        XGetWindowProperty(display_, window, XInternAtom(display_, name, false), 0, 64, false, XA_CARDINAL, &type, &format, &count, &rest, &data);
        std::vector<long> found;
        if (data && format == 32) found.assign(reinterpret_cast<long *>(data), reinterpret_cast<long *>(data) + count);
        if (data) XFree(data);
        if (found.empty())
            for (const Window child : childrenOf(window))
                if (found = numbers(child, name); !found.empty()) break;
        return found;
    }

    bool isOurs(Window window) {
        const auto known = ours_.find(window);
        return known != ours_.end() ? known->second : ours_[window] = numbers(window, "_NET_WM_PID") == std::vector<long>{getpid()};
    }

    /// In a Wayland session a full-screen game that wants fewer pixels than the screen has is stretched, and X11 tells its own size.
    void stretch(Layer &layer, QSize size) const {
        if (!qEnvironmentVariableIsSet("WAYLAND_DISPLAY")) return;
        const auto monitor = numbers(layer.window, "_XWAYLAND_RANDR_EMU_MONITOR_RECTS");  // x, y, width, height
        if (monitor.size() < 4 || size != QSize(int(monitor[2]), int(monitor[3]))) return;
        layer.across = double(DisplayWidth(display_, DefaultScreen(display_))) / double(monitor[2]);
        layer.down = double(DisplayHeight(display_, DefaultScreen(display_))) / double(monitor[3]);
    }

    void paint(const QRect &area) {
        const Picture target = XRenderCreatePicture(display_, picture_->canvas, XRenderFindVisualFormat(display_, DefaultVisual(display_, DefaultScreen(display_))), 0, nullptr);
        const XRenderColor black{0, 0, 0, 0xffff};
        XRenderFillRectangle(display_, PictOpSrc, target, &black, 0, 0, unsigned(area.width()), unsigned(area.height()));
        for (const Layer &layer : layers_) {
            const QRect place = layer.area().translated(-area.topLeft());
            if (!layer.area().intersects(area)) continue;
            const Pixmap pixmap = XCompositeNameWindowPixmap(display_, layer.window);  // a game with a graphics card swaps them
            const Picture source = XRenderCreatePicture(display_, pixmap, XRenderFindVisualFormat(display_, layer.visual), 0, nullptr);
            if (layer.across != 1 || layer.down != 1) {
                XTransform smaller{{{XDoubleToFixed(1 / layer.across), 0, 0}, {0, XDoubleToFixed(1 / layer.down), 0}, {0, 0, XDoubleToFixed(1)}}};
                XRenderSetPictureTransform(display_, source, &smaller);
                XRenderSetPictureFilter(display_, source, FilterBilinear, nullptr, 0);
            }
            XRenderComposite(display_, PictOpOver, source, None, target, 0, 0, 0, 0, place.x(), place.y(), unsigned(place.width()), unsigned(place.height()));
            XRenderFreePicture(display_, source);
            XFreePixmap(display_, pixmap);
        }
        XRenderFreePicture(display_, target);
    }

    Display *display_;
    const Window root_;
    int firstDamageEvent_ = 0;
    std::vector<Layer> layers_;
    std::unordered_map<Window, bool> ours_;
    std::unique_ptr<SharedPicture> picture_;
    QRect captured_;
    bool drawn_ = false;  // there, since then
    bool moved_ = true;   // a window came, went or moved
};

}  // namespace

/// Nothing where there is no X server.
extern "C" Q_DECL_EXPORT ScreenCamera *openScreen() {
    XSetErrorHandler([](Display *, XErrorEvent *) { return 0; });  // a window may be gone by the time we ask for it
    Display *display = XOpenDisplay(nullptr);
    return display ? new X11Screen(display) : nullptr;
}
