#pragma once
#include "capture_log.h"
#include "domain/game_ocr/text_change_detector.h"
#include "game_profile_bridge.h"
#include "picture_change_detector.h"
#include <QCache>

/// How a region looks, and what is known of that.
struct RegionSnapshot {
    QString key;  // of its pixels
    QByteArray file;
    QImage picture;
    bool isAnswered = false;      // the assistant has told what it says
    bool isMended = false;        // the learner has written or chosen what it says
    int silence = 0;              // looks since the assistant told something last
    std::optional<QString> text;  // that this device has read there
    TextChangeDetector news;
    PictureChangeDetector pictures;
};

/// Looks at the regions of a game, and reads them on this device.
class RegionCapture : public QObject {
public:
    RegionCapture(GameProfileBridge &host, CaptureLog &log) : host_(host), log_(log) {}
    RegionSnapshot &of(const QString &regionId) { return regions_[regionId]; }
    const RegionSnapshot *find(const QString &regionId) const {
        const auto region = regions_.find(regionId);
        return region == regions_.end() ? nullptr : &region->second;
    }
    void forget();
    /// What the learner has mended stands for the regions as they look now, or no longer.
    void setMended(bool mended) {
        for (auto &[id, region] : regions_) region.isMended = mended;
    }
    /// The game may have been started again.
    void findWindowAnew() { targetId_.clear(); }
    /// Sees how these regions of the window or screen look now.
    Task<> look(Run run, GameProfileTarget target, QList<CaptureRegion> regions);
    /// What stands in a region as it was seen last. A picture is read once.
    Task<QString> textIn(QString regionId);

private:
    Task<QList<GameProfileFrame>> capture(GameProfileTarget target, QList<CaptureRegion> regions);
    Task<> take(Run run, GameProfileFrame frame);
    GameProfileBridge &host_;
    CaptureLog &log_;
    QString targetId_;
    std::map<QString, RegionSnapshot> regions_;
    QCache<QString, QString> texts_{64};  // a sign that blinks makes two pictures in turn
};
