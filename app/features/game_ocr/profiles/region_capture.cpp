#include "region_capture.h"

void RegionCapture::forget() {
    window_ = {};
    regions_.clear();
}

Task<> RegionCapture::update(Run run, GameProfileTarget target, QList<CaptureRegion> regions) {
    for (const GameProfileFrame &frame : co_await capture(target, regions))
        co_await take(run, frame);
}

Task<QList<GameProfileFrame>> RegionCapture::capture(
    GameProfileTarget target, QList<CaptureRegion> regions) {
    const QString window = window_.find(target, co_await host_.targets()).id;
    QVariantMap before;
    for (const auto &[id, region] : regions_) before[id] = region.key;
    co_return co_await host_.capture(window, regions, before);
}

Task<> RegionCapture::take(Run, GameProfileFrame frame) {
    if (frame.frameKey == regions_[frame.id].key) co_return;
    const QByteArray file = frame.picture();
    const QImage picture = co_await inBackground(
        [file] { return QImage::fromData(file, "PNG").convertToFormat(QImage::Format_RGB32); });
    RegionSnapshot &region = regions_[frame.id];
    if (!region.isUnconfirmed()) region.at = DateTime::now();
    if (!isNearlySame(picture, region.picture)) region.isAnswered = region.isEdited = false;
    region.key = frame.frameKey;
    region.file = file;
    region.picture = picture;
    region.text.reset();
}

Task<SeenText> RegionCapture::textIn(QString regionId) {
    const auto [key, file, picture] =
        std::tuple(of(regionId).key + regionId, of(regionId).file, of(regionId).picture);
    SeenText text;
    if (const SeenText *known = texts_.object(key)) text = *known;
    else texts_.insert(key, new SeenText(text = co_await host_.textIn(file)));
    text.picture = picture;
    co_return text;
}
