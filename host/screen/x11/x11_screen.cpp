/*
 * Captures the windows of an X11 screen, together or singly, even if they are covered, and
 * recognizes the window of a game. Top-level windows are kept in `layers_` from bottom to top:
 * `followEvents` reads what the server reports, and `follow` rebuilds the layers if windows have
 * moved. Captures draw layers into the pixmap of `picture_` and fetch that, while `drawn_`,
 * `moved_` and `captured_` tell `hasChanged` whether another capture is worthwhile.
 */
#include "domain/game_ocr/window_title.h"
#include "host/screen/screen_capturer.h"
#include "shared_picture.h"
#include "window_painting.h"
#include <QSet>
#include <QThread>
#include <algorithm>
#include <ranges>
#include <span>
#include <unistd.h>
#include <unordered_map>
// after Qt's headers, since these define conflicting macros
#include <X11/Xutil.h>
#include <X11/extensions/Xcomposite.h>
#include <X11/extensions/Xrandr.h>
#include <X11/extensions/Xrender.h>

namespace {

/// A window on the screen.
struct Layer {
    Window window;
    QRect place;
    Visual *visual;
    Damage damage;
    QPoint corner;  // origin of its screen, for scaling
    double across = 1, down = 1;
    // Scales the distance from the corner of the screen, which stays in place. With the corner (0,
    // 0) and a factor of 2 each way, (100, 50, 300, 200) becomes (200, 100, 600, 400).
    QRect area(const QRect &part) const {
        return {corner.x() + int((part.x() - corner.x()) * across),
            corner.y() + int((part.y() - corner.y()) * down), int(part.width() * across),
            int(part.height() * down)};
    }
    QRect area() const { return area(place); }
};

/// The owner of a window.
struct Owner {
    Window client;  // without the frame
    QString program;
    bool isThisProgram = false;
};

class X11Screen : public ScreenCapturer {
public:
    explicit X11Screen(Display *display) : display_(display), root_(DefaultRootWindow(display)) {
        int error;
        // The server assigns the numbers of extension events, so the first one is needed to
        // recognize damage events.
        XDamageQueryExtension(display, &firstDamageEvent_, &error);
        XSelectInput(display, root_, SubstructureNotifyMask);
        // makes the server keep the content of covered windows
        XCompositeRedirectSubwindows(display, root_, CompositeRedirectAutomatic);
        XSync(display, false);
        QThread::msleep(100);  // wait until covered windows are redrawn
        follow();
        // These have had time to paint, so `isPainted` accepts them until they are hidden.
        for (const Layer &layer : layers_) painted_ += layer.window;
    }
    ~X11Screen() override {
        // Both free resources on the server, so they must go before the connection is closed.
        painting_.reset();
        picture_.reset();
        XCloseDisplay(display_);
    }

    bool hasChanged(const QRect &area) override {
        followEvents();
        return moved_ || drawn_ || area != captured_;
    }

    QImage capture(const QRect &area) override {
        follow();
        return take(area, layers_);
    }

    QImage captureGame(const GameWindow &game, const QRect &area) override {
        const Layer *layer = find(game);
        // Without a picture, `drawn_` isn't cleared, so a change that was noticed is still
        // reported by `hasChanged`.
        return layer && isPainted(*layer, gameWindow_) ? take(area, {*layer}) : QImage();
    }

    GameWindow gameAt(QPoint place, const QString &program) override {
        follow();
        game_ = {};  // the learner may choose another window with the same title
        // Goes from the top down. Windows of other programs are passed over rather than ending the
        // search, so a wanted `program` is found even beneath them.
        for (const Layer &layer : layers_ | std::views::reverse) {
            const Owner &owner = ownerOf(layer.window);
            if (!layer.area().contains(place) || x_.isPartOfDesktop(layer.window)) continue;
            if (program.isEmpty() ? !owner.program.isEmpty() : owner.program == program)
                return withLatest({owner.program, x_.titleOf(owner.client), placeOf(layer)}, layer);
        }
        return {};
    }

    std::optional<GameWindow> locate(const GameWindow &game) override {
        const Layer *layer = find(game);
        if (!layer) return {};
        // Only the ID and the latest title and place are renewed. The original ones stay, since
        // `find` compares them.
        const GameWindow now = withLatest(game, *layer);
        // a window manager hides its frame a moment later
        return now.latestPlace.isEmpty() ? std::nullopt : std::optional(now);
    }

    bool hasWindowAt(QPoint place) override {
        follow();
        return std::ranges::any_of(
            layers_, [&](const Layer &layer) { return layer.area().contains(place); });
    }

    QList<OpenWindow> windows() override {
        follow();
        QList<OpenWindow> all;
        for (const long number : x_.numbersOf(root_, "_NET_CLIENT_LIST")) {
            const auto window = Window(number);
            // The list also names minimized windows, which have no layer, and this program's own,
            // which `findLayers` leaves out.
            if (layerOf(window) == layers_.end() || x_.isPartOfDesktop(window)) continue;
            if (const QString program = x_.programOf(window); !program.isEmpty())
                all += {.id = x_.idOf(window), .program = program, .title = x_.titleOf(window)};
        }
        return all;
    }

    QImage captureWindow(const QString &id) override {
        follow();
        // The number of the window is the part after the second colon. As X reuses numbers, the
        // whole ID is compared below.
        const Window window = id.section(':', 2).toULong();
        const auto layer = layerOf(window);
        const QRect place = x_.placeOf(window);
        if (layer == layers_.end() || x_.idOf(window) != id || place.isEmpty() ||
            !isPainted(*layer, window))
            return {};
        // Calls `paint` instead of `take`, so that `captured_` and `drawn_` still describe the
        // area that is followed continuously.
        const QImage picture = paint(layer->area(place), {*layer});
        // a window that closed meanwhile may be black
        return x_.placeOf(window).isEmpty() ? QImage() : picture;
    }

private:
    /// Updates the positions of all windows.
    void follow() {
        followEvents();
        if (!std::exchange(moved_, false)) return;
        findLayers();
        // Other methods than `hasChanged` may use up `moved_`, so the change is kept here for its
        // next call.
        drawn_ = true;
    }

    void followEvents() {
        while (XPending(display_)) {
            XEvent event;
            XNextEvent(display_, &event);
            if (event.type != firstDamageEvent_ + XDamageNotify) {
                moved_ = true;
                if (event.type == UnmapNotify) {
                    // When the window is shown again, it may contain what lay below, so its
                    // painting has to be observed anew.
                    painted_.remove(event.xunmap.window);
                    if (painting_ && painting_->frame == event.xunmap.window) painting_.reset();
                }
                // The new parent contains another client now, so its owner is determined again.
                if (event.type == ReparentNotify) owners_.erase(event.xreparent.parent);
                if (event.type == DestroyNotify) {
                    // Its number may be given to a new window, so what was remembered for it is
                    // dropped.
                    const Window closed = event.xdestroywindow.window;
                    owners_.erase(closed);
                    others_.remove(closed);
                    if (closed == gameWindow_) gameWindow_ = None;
                }
                continue;
            }
            const auto &damage = reinterpret_cast<const XDamageNotifyEvent &>(event);
            const auto layer = std::ranges::find(layers_, damage.damage, &Layer::damage);
            if (layer == layers_.end()) continue;
            // The server reports again only when the damage grows, so it is cleared each time.
            XDamageSubtract(display_, damage.damage, None, None);
            const QRect place(damage.geometry.x + damage.area.x, damage.geometry.y + damage.area.y,
                damage.area.width, damage.area.height);
            // One pixel is added on each side, since scaling rounds down and its filter blends
            // neighbours.
            drawn_ |= layer->area(place).adjusted(-1, -1, 1, 1).intersects(captured_);
        }
    }

    /// All visible windows from bottom to top, except for our own.
    void findLayers() {
        isComposited_ = XGetSelectionOwner(display_, x_.compositor()) != None;
        // Kept to reuse the damage objects of windows that are still there. Those of the others
        // are destroyed at the end.
        const auto before = std::exchange(layers_, {});
        for (const Window window : x_.childrenOf(root_)) {
            XWindowAttributes at;
            if (!XGetWindowAttributes(display_, window, &at) || at.map_state != IsViewable ||
                at.c_class != InputOutput || ownerOf(window).isThisProgram)
                continue;
            const auto known = std::ranges::find(before, window, &Layer::window);
            // The border counts on both sides: 800 pixels with a border of 2 give 804. The pixmap
            // of the window contains it too.
            Layer layer{window,
                {at.x, at.y, at.width + 2 * at.border_width, at.height + 2 * at.border_width},
                at.visual,
                known == before.end() ? XDamageCreate(display_, window, XDamageReportBoundingBox)
                                      : known->damage};
            stretch(layer, {at.x, at.y, at.width, at.height});
            layers_.push_back(layer);
        }
        for (const Layer &gone : before)
            if (std::ranges::find(layers_, gone.window, &Layer::window) == layers_.end())
                XDamageDestroy(display_, gone.damage);
    }

    /// The layer that contains a client window.
    std::vector<Layer>::const_iterator layerOf(Window window) const {
        return std::ranges::find(layers_, x_.frameOf(window), &Layer::window);
    }

    /// The window of the game, or null if it is closed or minimized.
    const Layer *find(const GameWindow &game) {
        follow();
        // The latest title and place aren't compared, since they change while it is the same game.
        if (game.program != game_.program || game.title != game_.title || game.place != game_.place)
            game_ = game, gameWindow_ = None, others_.clear();
        // Once found, the window is kept even if its title or size changes, until it is destroyed
        // or another game is asked for.
        if (!gameWindow_) gameWindow_ = search(game);
        // The window stays known while it shows something else, so it is found again as soon as
        // its title fits.
        if (!gameWindow_ || showsOtherPage(x_.titleOf(gameWindow_), game.title, game.program))
            return nullptr;
        const Layer *found = nullptr;
        // Visible windows of the same program beside the game are noted, so that `search` doesn't
        // take one of them for the restarted game.
        for (const Layer &layer : layers_) {
            const Owner &owner = ownerOf(layer.window);
            if (owner.client == gameWindow_) found = &layer;
            else if (owner.program == game.program) others_ += layer.window;
        }
        return found;
    }

    bool isPainted(const Layer &layer, Window client) {
        const QSize size = layer.place.size();
        // A resized window may contain foreign content again, so the observation starts over.
        if (!painting_ || painting_->window != client || painting_->size != size)
            painting_ = std::make_unique<WindowPainting>(display_, client, layer.window, size);
        // `isDone` comes first, so even a window from `painted_` gets its moment to paint.
        return painting_->isDone() || painting_->isOverdue() || painted_.contains(layer.window);
    }

    GameWindow withLatest(GameWindow game, const Layer &layer) {
        const Window client = ownerOf(layer.window).client;
        game.id = x_.idOf(client);
        game.latestTitle = x_.titleOf(client);
        game.latestPlace = placeOf(layer);
        return game;
    }

    /// Whether the program has no other windows, not even minimized ones.
    bool hasOneWindow(const QString &program) const {
        const auto all = x_.numbersOf(root_, "_NET_CLIENT_LIST");
        return std::ranges::count(
                   all, program, [this](long window) { return x_.programOf(Window(window)); }) == 1;
    }

    /// Whether this may be the window after the game or this program was started again.
    bool isLike(const GameWindow &game, const Layer &layer) {
        const QSize size = placeOf(layer).size();
        const bool hasSize = size == game.place.size() || size == game.latestPlace.size();
        const QString title = x_.titleOf(ownerOf(layer.window).client);
        // The same title isn't enough: the size must match too, or the program must have a single
        // window. A game of 1280 by 720 that returns with 1920 by 1080 is thus recognized only if
        // it is the single one.
        if (title == game.title || title == game.latestTitle)
            return hasSize || hasOneWindow(game.program);
        return hasSize && mayBeSameGame(title, game.latestTitle, game.program) &&
            hasOneWindow(game.program);
    }

    /// Recognizes the window by its title and size when the game was started again.
    Window search(const GameWindow &game) {
        const Layer *found = nullptr;
        for (const Layer &layer : layers_) {
            const Owner &owner = ownerOf(layer.window);
            if (owner.program != game.program || others_.contains(layer.window)) continue;
            const bool isSame = x_.idOf(owner.client) == game.id;
            if (!isSame && !isLike(game, layer)) continue;
            // Without a match by ID, the lowest candidate is kept unless a later one lies at the
            // latest place.
            if (!found || isSame || placeOf(layer) == game.latestPlace) found = &layer;
            if (isSame) break;
        }
        if (!found) return None;
        const Window window = ownerOf(found->window).client;
        // `followEvents` clears `gameWindow_` when the window is destroyed. The events of the root
        // don't tell that for a window inside a frame.
        XSelectInput(display_, window, StructureNotifyMask);  // its ID may be reused afterwards
        return window;
    }

    QRect placeOf(const Layer &layer) {
        return layer.area(x_.placeOf(ownerOf(layer.window).client));
    }

    const Owner &ownerOf(Window window) {
        // Looked up once for each window, until `followEvents` erases an outdated entry.
        // References to other entries stay valid when one is added.
        const auto [owner, isNew] = owners_.try_emplace(window);
        if (isNew) {
            const Window client = x_.clientIn(window);
            owner->second = {client, client ? x_.programOf(client) : QString(),
                x_.numbersWithin(window, "_NET_WM_PID") == std::vector<long>{getpid()}};
        }
        return owner->second;
    }

    /// On Wayland, full-screen games with a low resolution are scaled up, while X11 reports their
    /// original size.
    void stretch(Layer &layer, const QRect &place) const {
        if (!qEnvironmentVariableIsSet("WAYLAND_DISPLAY")) return;
        // x, y, width and height of each screen
        const auto wanted = x_.numbersWithin(layer.window, "_XWAYLAND_RANDR_EMU_MONITOR_RECTS");
        bool isWanted = false;
        for (size_t i = 0; i + 3 < wanted.size(); i += 4)
            isWanted |= place ==
                QRect(int(wanted[i]), int(wanted[i + 1]), int(wanted[i + 2]), int(wanted[i + 3]));
        if (!isWanted) return;
        int count;
        XRRMonitorInfo *monitors = XRRGetMonitors(display_, root_, true, &count);
        // The count may be negative after a failure, which would become a huge size without the
        // `max`.
        for (const XRRMonitorInfo &monitor : std::span(monitors, size_t(std::max(0, count)))) {
            if (QPoint(monitor.x, monitor.y) != place.topLeft()) continue;
            layer.corner = place.topLeft();
            // A window of 1280 by 720 on a monitor of 2560 by 1440 gets the factor 2 both ways.
            layer.across = double(monitor.width) / place.width();
            layer.down = double(monitor.height) / place.height();
        }
        XRRFreeMonitors(monitors);
    }

    QImage take(const QRect &area, const std::vector<Layer> &layers) {
        // Reset before painting. Damage that happens meanwhile is read by the next `followEvents`
        // and sets it again.
        drawn_ = false;
        captured_ = area;
        return paint(area, layers);
    }

    QImage paint(const QRect &area, const std::vector<Layer> &layers) {
        if (!picture_ || picture_->size != area.size())
            picture_ = std::make_unique<SharedMemoryImage>(display_, area.size());
        const Picture target = XRenderCreatePicture(display_, picture_->canvas,
            XRenderFindStandardFormat(display_, PictStandardRGB24), 0, nullptr);
        // Covers the previous capture, and remains visible where no window lies.
        const XRenderColor black{0, 0, 0, 0xffff};
        XRenderFillRectangle(display_, PictOpSrc, target, &black, 0, 0, unsigned(area.width()),
            unsigned(area.height()));
        for (const Layer &layer : layers) {
            // Relative to the captured area: a window at (150, 120) is drawn at (50, 20) if the
            // area starts at (100, 100).
            const QRect place = layer.area().translated(-area.topLeft());
            if (!layer.area().intersects(area)) continue;
            // fetched each time, since games with hardware rendering replace it
            const Pixmap pixmap = XCompositeNameWindowPixmap(display_, layer.window);
            const Picture source = XRenderCreatePicture(
                display_, pixmap, XRenderFindVisualFormat(display_, layer.visual), 0, nullptr);
            if (layer.across != 1 || layer.down != 1) {
                // The transformation leads from the target to the source, so the factors are
                // inverted: 2 becomes 0.5.
                XTransform smaller{{{XDoubleToFixed(1 / layer.across), 0, 0},
                    {0, XDoubleToFixed(1 / layer.down), 0}, {0, 0, XDoubleToFixed(1)}}};
                XRenderSetPictureTransform(display_, source, &smaller);
                XRenderSetPictureFilter(display_, source, FilterBilinear, nullptr, 0);
            }
            XRenderComposite(display_, isComposited_ ? PictOpOver : PictOpSrc, source, None, target,
                0, 0, 0, 0, place.x(), place.y(), unsigned(place.width()),
                unsigned(place.height()));
            XRenderFreePicture(display_, source);
            XFreePixmap(display_, pixmap);
        }
        XRenderFreePicture(display_, target);
        return picture_->fetch();
    }

    Display *const display_;
    const X11Windows x_{display_};
    const Window root_;
    int firstDamageEvent_ = 0;
    std::vector<Layer> layers_;
    std::unordered_map<Window, Owner> owners_;
    GameWindow game_;
    Window gameWindow_ = None;                  // until it is closed
    QSet<Window> others_;                       // of the same program
    QSet<Window> painted_;                      // those that were open at the start
    std::unique_ptr<WindowPainting> painting_;  // of the window that was captured last
    std::unique_ptr<SharedMemoryImage> picture_;
    QRect captured_;
    bool drawn_ = false;         // content has changed since the last capture
    bool moved_ = true;          // windows were opened, closed or moved
    bool isComposited_ = false;  // without a compositor, transparency has no effect
};

}  // namespace

// Xlib's default handler ends the process at such an error. The new one applies to all Xlib
// connections of the process, and the returned object closes the one opened here.
extern "C" Q_DECL_EXPORT ScreenCapturer *openScreen() {
    // ignores errors for windows that have just closed
    XSetErrorHandler([](Display *, XErrorEvent *) { return 0; });
    Display *display = XOpenDisplay(nullptr);
    if (!display) throw std::runtime_error("The X server's screen can't be captured");
    return new X11Screen(display);
}
