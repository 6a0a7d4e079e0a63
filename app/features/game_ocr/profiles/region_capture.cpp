/*
 * Captures the regions of a game window, decodes their pictures in the background and keeps a
 * snapshot of each region. look() leaves the current pictures as they are, so that stands(),
 * replacedIn() and hasAppeared() can compare new ones with them. take() then makes the new ones
 * current and drops the recognized text, which textIn() reads from its cache or through the host.
 */
#include "region_capture.h"
#include "domain/game_ocr/letter_distance.h"

void RegionCapture::forget() {
    // Keeps texts_, so that pictures recognized before needn't be read again.
    window_ = {};
    regions_.clear();
}

Task<QList<RegionPicture>> RegionCapture::look(
    Run, GameProfileTarget target, QList<CaptureRegion> regions) {
    QList<GameProfileFrame> frames;
    try {
        const QString window = window_.find(target, co_await host_.targets()).id;
        // These keys tell the host which pictures are already here.
        QVariantMap before;
        for (const auto &[id, region] : regions_) before[id] = region.key;
        frames = co_await host_.capture(window, regions, before);
        isInterrupted_ = false;
    } catch (const std::exception &) {
        isInterrupted_ = true;
        throw;
    }
    const auto time = std::chrono::steady_clock::now();
    const auto pictures = co_await inBackground([frames, time, at = DateTime::now()] {
        QList<RegionPicture> pictures;
        for (const GameProfileFrame &frame : frames) {
            const QByteArray file = frame.picture();
            const QImage picture = QImage::fromData(file, "PNG");
            pictures += {frame.id, frame.frameKey, file,
                picture.convertToFormat(QImage::Format_RGB32), at, time};
        }
        return pictures;
    });
    for (const RegionPicture &now : pictures) {
        RegionSnapshot &region = regions_[now.id];
        // Without a file the decoded image is null, so the current picture is used instead.
        region.lines.glance(now.file.isEmpty() ? region.picture : now.picture, time);
    }
    co_return pictures;
}

void RegionCapture::take(const QList<RegionPicture> &pictures) {
    for (const auto &[id, key, file, picture, at, time] : pictures) {
        RegionSnapshot &region = regions_[id];
        if (key == region.key || file.isEmpty()) continue;  // the host omits what it has sent
        // An unconfirmed text keeps the time when it was first seen. This must come before
        // isAnswered is reset, on which isUnconfirmed() depends.
        if (!region.isUnconfirmed()) region.at = at;
        // A nearly identical picture keeps its answer and edits, though its text is read again.
        if (!isNearlySame(picture, region.picture)) region.isAnswered = region.isEdited = false;
        region.time = time;
        region.key = key;
        region.file = file;
        region.picture = picture;
        region.text.reset();
    }
}

static bool isSame(const RegionSnapshot &region, const RegionPicture &now) {
    // The key comes first, since an omitted picture is null and can't be compared.
    return now.key == region.key || isNearlySame(now.picture, region.picture);
}

bool RegionCapture::stands(const QList<RegionPicture> &pictures) {
    for (const RegionPicture &now : pictures) {
        RegionSnapshot &region = regions_[now.id];
        if (isSame(region, now)) region.lines.stand();
    }
    return replacedIn(pictures).isEmpty();
}

QSet<QString> RegionCapture::replacedIn(const QList<RegionPicture> &pictures) {
    QSet<QString> replaced;
    for (const RegionPicture &now : pictures) {
        RegionSnapshot &region = regions_[now.id];
        const bool isReplaced =
            now.key != region.key && region.lines.isReplacedIn(now.picture, now.time);
        if (isReplaced && !isSame(region, now)) replaced += now.id;
    }
    return replaced;
}

bool RegionCapture::hasAppeared(
    const QList<RegionPicture> &before, const QList<RegionPicture> &now) const {
    return std::ranges::any_of(now, [&](const RegionPicture &picture) {
        // What is new must look the same in two captures in a row, but differ from the current
        // picture.
        const RegionSnapshot *region = find(picture.id);
        const auto last = std::ranges::find(before, picture.id, &RegionPicture::id);
        return region && region->text && lettersOf(region->text->text()).isEmpty() &&
            picture.key != region->key && last != before.end() &&
            isNearlySame(picture.picture, last->picture) &&
            !isNearlySame(picture.picture, region->picture);
    });
}

Task<SeenText> RegionCapture::textIn(QString regionId) {
    // Copies, since take() may replace the snapshot during the await. The region ID keeps equal
    // pixels of two regions apart.
    const auto [key, file, picture] =
        std::tuple(of(regionId).key + regionId, of(regionId).file, of(regionId).picture);
    SeenText text;
    if (const SeenText *known = texts_.object(key)) text = *known;
    else texts_.insert(key, new SeenText(text = co_await host_.textIn(file)));
    text.picture = picture;
    co_return text;
}
