/*
 * Serves three requests of one channel: listing windows and screens, capturing regions of one of
 * them, and recognizing an image. The screen is accessed through `see`, which turns failures into
 * error codes; cutting, hashing and encoding then run in the background. `regions_` keeps the
 * placement, picture and key of each region between captures, so that a region can be followed
 * when its window is resized and an unchanged image isn't sent again. Previews read this state but
 * don't change it.
 */
#include "profile_capture.h"
#include "core/message.h"
#include "core/picture.h"
#include "ocr_result.h"
#include "native/window_system.h"
#include "screens.h"
#include <QBuffer>
#include <QCryptographicHash>
#include <QGuiApplication>
#include <QScreen>
#include <QSet>
#include <QtEndian>

static const QString channel = "quelta/game-ocr";
// The first two limit a captured picture, in pixels. The last is in bytes, 16 MiB, and applies to
// the files sent as well as to those received.
static const int largestSide = 16384, mostPixels = 40'000'000, largestFile = 16 << 20;

/// Returns nothing if the file would be too large.
static QByteArray fileOf(const QImage &picture) {
    QBuffer file;
    picture.save(&file, "PNG");
    return file.size() <= largestFile ? file.data() : QByteArray();
}

static QImage within(const QImage &picture, int side) {
    // The factor is at most 1, so small pictures aren't enlarged. For a side of 1280, 2560 × 720
    // becomes 1280 × 360, and 4000 × 1 keeps a height of 1 instead of vanishing.
    const double scale = std::min(1., double(side) / std::max(picture.width(), picture.height()));
    return scale == 1 ? picture
                      : picture.scaled(std::max(1, int(picture.width() * scale)),
                            std::max(1, int(picture.height() * scale)), Qt::IgnoreAspectRatio,
                            Qt::SmoothTransformation);
}

static QString keyOfPixels(const QImage &picture) {
    // A fixed format gives equal pixels equal bytes. With four bytes per pixel the rows have no
    // padding, which would otherwise get into the hash.
    const QImage pixels = picture.convertToFormat(QImage::Format_RGBA8888_Premultiplied);
    const std::array<quint32, 2> size{
        qToBigEndian(quint32(pixels.width())), qToBigEndian(quint32(pixels.height()))};
    QCryptographicHash hash(QCryptographicHash::Sha256);
    // The size is part of the key, since 2 × 8 and 4 × 4 pixels could have the same bytes.
    hash.addData({reinterpret_cast<const char *>(size.data()), sizeof size});
    hash.addData({reinterpret_cast<const char *>(pixels.constBits()), pixels.sizeInBytes()});
    return hash.result().toHex();
}

/// Encodes a region. Omits the image if its key is unchanged. A preview is scaled down.
static GameProfileFrame frameOf(const QImage &part, const QString &id, const QString &key,
    const QString &keyBefore, bool preview) {
    GameProfileFrame frame{.id = id, .frameKey = key};
    if (frame.frameKey == keyBefore) return frame;
    // A full image that is too large for a file is replaced by a smaller one in
    // `recognitionBytes`, and `bytes` stays empty.
    if (preview) frame.bytes = fileOf(within(part, 1280));
    else if (const QByteArray file = fileOf(part); !file.isEmpty()) frame.bytes = file;
    else frame.recognitionBytes = fileOf(within(part, 2048));
    return frame;
}

/// Finds the region in the current picture of the window, which may have been resized since.
static QRect placeOf(const GameProfileRegion &region, const QImage &whole, ResizedArea &area) {
    // If either side is missing or 0, the region is taken as drawn in the current picture.
    const QSize drawn(region.drawnWidth.value_or(0), region.drawnHeight.value_or(0)),
        original = drawn.isEmpty() ? whole.size() : drawn;
    // The region is stored in fractions: x = 0.25 in a width of 1600 is pixel 400. `toAlignedRect`
    // below rounds outwards, so that no edge of a letter is cut off.
    const QRectF chosen(region.x * original.width(), region.y * original.height(),
        region.width * original.width(), region.height * original.height());
    // Only the size of the content is known, so it is assumed to be centred between its bars. A
    // missing size leaves it empty, which makes `choose` ask for some looks at the window.
    QRect content({}, QSize(region.contentWidth.value_or(0), region.contentHeight.value_or(0)));
    content.moveCenter(QRect({}, original).center());
    // Does nothing for the same region and size, so what was learned in earlier captures is kept.
    // `follow` must come before `placeIn`, which uses the layout it finds.
    area.choose(chosen.toAlignedRect(), original, content);
    if (area.isResized(whole.size())) area.follow(whole);
    return area.placeIn(whole.size());
}

/// The region as if it was drawn in this picture.
static GameProfileRegion drawn(const QString &id, const QRect &place, const QImage &whole) {
    // The reverse of `placeOf`: the fractions only make sense together with this size. If the
    // picture is too dark, the content is 0 × 0, which `placeOf` treats as unknown.
    const QSize size = whole.size(), content = contentOf(whole).size();
    return {.id = id,
        .x = double(place.x()) / size.width(),
        .y = double(place.y()) / size.height(),
        .width = double(place.width()) / size.width(),
        .height = double(place.height()) / size.height(),
        .drawnWidth = size.width(),
        .drawnHeight = size.height(),
        .contentWidth = content.width(),
        .contentHeight = content.height()};
}

static QString labelOf(const QString &name, const QString &title) {
    return title == name ? name : name + " — " + title;
}

GameProfileTarget targetOf(const OpenWindow &window) {
    // A window without a title gets the name of its program, and `labelOf` then shows that name
    // just once.
    const QString title =
        window.title.trimmed().isEmpty() ? window.program : window.title.trimmed();
    return {.id = window.id,
        .kind = "window",
        .appId = window.program,
        .title = title,
        .label = labelOf(window.program, title)};
}

static GameProfileTarget targetOf(const QScreen &screen) {
    const QString size =
        QString("%1 × %2").arg(screen.geometry().width()).arg(screen.geometry().height());
    const QString name = !screen.model().isEmpty() ? screen.model()
        : !screen.name().isEmpty()                 ? screen.name()
                                                   : size;
    // `id` has only the name of the screen and is what `screenOf` compares, while `appId` also
    // tells apart devices by their maker, model and serial number.
    const QStringList identity{
        screen.manufacturer(), screen.model(), screen.serialNumber(), screen.name()};
    return {.id = "display:" + screen.name(),
        .kind = "display",
        .appId = "display:" + identity.join(':'),
        .title = name,
        .label = labelOf(name, size)};
}

ProfileCapture::ProfileCapture(
    HostChannels &app, IdleReleasedWorker<ScreenCapturer> &capturer, OcrService &reader)
    : capturer_(capturer), reader_(reader) {
    app.registerMethod(channel, "listProfileTargets", [this](auto) { return targets(); });
    app.registerMethod(channel, "captureProfileRegions",
        [this](const QVariantMap &arguments) { return capture(arguments); });
    app.registerMethod(channel, "recognizeProfileImage", [this](const QVariantMap &arguments) {
        return recognize(arguments["bytes"].toByteArray());
    });
}

/// Converts all failures to a single error code.
template <class Work>
Task<std::invoke_result_t<Work, ScreenCapturer &>> ProfileCapture::see(Work work) {
    // Thrown outside of the `try`, so that the caller gets this code rather than the general one
    // below.
    if (!canCaptureScreens()) throw ChannelFailure("screen_permission_required");
    try {
        co_return co_await capturer_.run(work);
    } catch (const std::exception &) { unhandledFailure(std::current_exception()); }
    throw ChannelFailure("profile_capture_unavailable");
}

Task<QVariant> ProfileCapture::targets() {
    const auto windows = co_await see([](ScreenCapturer &capturer) { return capturer.windows(); });
    QList<GameProfileTarget> all;
    for (const QScreen *screen : QGuiApplication::screens()) all += targetOf(*screen);
    for (const OpenWindow &window : windows) all += targetOf(window);
    co_return toMessage(all);
}

static QScreen *screenOf(const QString &target) {
    const auto screens = QGuiApplication::screens();
    const auto found = std::ranges::find_if(
        screens, [&](const QScreen *screen) { return targetOf(*screen).id == target; });
    // Null means that the target isn't a screen; `capture` then takes it for the ID of a window.
    return found == screens.end() ? nullptr : *found;
}

Task<QVariant> ProfileCapture::capture(QVariantMap arguments) {
    const QString target = arguments["targetId"].toString();
    if (target.isEmpty()) throw ChannelFailure("profile_target_missing");
    const auto regions = fromMessage<QList<GameProfileRegion>>(arguments["regions"]);
    QSet<QString> ids;
    if (regions)
        for (const GameProfileRegion &region : *regions) ids += region.id;
    // IDs must be unique, since two regions with the same one would share an entry in `regions_`.
    // The previous keys must be a map, even if it is empty.
    if (!regions || ids.isEmpty() || ids.size() != regions->size() ||
        arguments["previousKeys"].typeId() != QMetaType::QVariantMap)
        throw ChannelFailure("invalid_image");

    const QScreen *screen = screenOf(target);
    // Stays empty for a window, which is how the work below chooses between the two kinds of
    // capture.
    const QRect pixels = screen ? pixelsOf(screen->geometry()) : QRect();
    const QImage whole = co_await see([=](ScreenCapturer &capturer) {
        return pixels.isEmpty() ? capturer.captureWindow(target) : capturer.capture(pixels);
    });
    // A window that was closed or minimized gives a null image. This must be checked before the
    // division by the height below.
    if (whole.isNull()) throw ChannelFailure("profile_target_missing");
    // Both the sides and the area are limited: 8000 × 5000 is just allowed, 8001 × 5000 isn't.
    if (std::max(whole.width(), whole.height()) > largestSide ||
        whole.width() > mostPixels / whole.height())
        throw ChannelFailure("invalid_image");
    const QVariantMap before = arguments["previousKeys"].toMap();
    const bool preview = arguments["preview"].toBool();
    // Works on a copy of the regions, so the member isn't touched from the background.
    const auto [frames, seen] = co_await inBackground([=, known = regions_] {
        auto seen = known;
        QList<GameProfileFrame> frames;
        for (const GameProfileRegion &region : *regions) {
            // A new ID gets an empty entry here. The references write into `seen`, not into the
            // member.
            auto &[area, picture, key] = seen[region.id];
            const QRect place = placeOf(region, whole, area);
            // The former picture is kept for the comparison: if both are equal, the old key
            // remains valid and nothing is hashed.
            const QImage last = std::exchange(picture, whole.copy(place));
            area.remember(picture);
            if (picture != last) key = keyOfPixels(picture);  // which takes longer
            // This compares with the key the caller has, not with our last picture. A caller
            // without a key for this region therefore gets the image even if nothing has changed.
            frames += frameOf(picture, region.id, key, before[region.id].toString(), preview);
            if (preview) frames.last().place = drawn(region.id, place, whole);
        }
        return std::pair(toMessage(frames), seen);
    });
    // Stored only after all regions succeeded; an exception before leaves the former state.
    if (!preview) regions_ = seen;
    if (!preview) reader_.prepare().detach();  // the next line may be gone soon
    co_return frames;
}

Task<QVariant> ProfileCapture::recognize(QByteArray file) {
    // The size is checked before decoding. Failures here are returned as a code in a normal
    // response, unlike the exceptions of `capture`.
    const OcrResult result =
        file.size() > largestFile ? OcrResult{"invalid_image"} : co_await readGame(reader_, file);
    const SeenText seen = result.seen();
    co_return toMessage(GameProfileRecognition{.status = result.status(),
        .text = result.text(),
        .code = result.code,
        .rows = seen.rows,
        .isSure = seen.isSure});
}
