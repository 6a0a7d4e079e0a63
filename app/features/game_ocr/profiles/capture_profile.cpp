#include "capture_profile.h"
#include "core/json/codec.h"
#include "domain/game_ocr/window_title.h"

bool CaptureProfile::isValid() const {
    QSet<QString> ids;
    for (const CaptureRegion &region : regions) ids += region.id;
    return !name.trimmed().isEmpty() && target.isValid() && !regions.isEmpty() &&
        ids.size() == regions.size() && std::ranges::all_of(regions, &CaptureRegion::isValid);
}

Json storedForm(const CaptureProfile &profile) {
    Json json{{"version", 1}};
    json.update(encode(profile));
    json["target"].erase("id");  // only valid for this session
    return json;
}

CaptureProfile storedProfile(Json json) {
    if (!json.is_object() || !json["target"].is_object() || !json["regions"].is_array())
        throw JsonTypeError("no profile");
    json["target"]["id"] = "";
    for (Json &region : json["regions"])
        if (region.is_object() && !region.contains("aiMode"))
            region["aiMode"] = encode(CaptureRegion().aiMode);
    const auto profile = decode<CaptureProfile>(json);
    for (const CaptureRegion &region : profile.regions)
        if (region.aiMode == GameRegionAiMode::unknown)
            throw JsonFormatError("unknown recognition mode");
    return profile;
}

/// Its title may have changed since, as with each chapter.
static bool isSameGame(const GameProfileTarget &now, const GameProfileTarget &before) {
    return now.kind == before.kind && now.appId == before.appId &&
        !showsOtherPage(now.title, before.title, before.appId) &&
        ((now.id == before.id && !now.id.isEmpty()) ||
            mayBeSameGame(now.title, before.title, before.appId));
}

CaptureProfile nextRevision(CaptureProfile profile, const CaptureProfile &before) {
    const bool isSame = isSameGame(profile.target, before.target);
    for (CaptureRegion &region : profile.regions) {
        const auto old = std::ranges::find(before.regions, region.id, &CaptureRegion::id);
        if (old == before.regions.end()) continue;
        const bool isMoved = old->coordinates() != region.coordinates();
        if (isMoved || !isSame) region.id = newGameProfileId();
        if (!isMoved && !isSame)
            region.drawnWidth = region.drawnHeight = region.contentWidth = region.contentHeight =
                std::nullopt;
    }
    profile.name = profile.name.trimmed();
    profile.revision = before.revision + 1;
    return profile;
}

GameProfileTarget findTarget(const GameProfileTarget &wanted, QList<GameProfileTarget> there) {
    there.removeIf([&](const GameProfileTarget &target) { return !isSameGame(target, wanted); });
    const auto same = std::ranges::find(there, wanted.id, &GameProfileTarget::id);
    if (same != there.end()) return *same;
    if (there.isEmpty()) throw GameProfileFailure("targetMissing");
    if (there.size() > 1)
        there.removeIf(
            [&](const GameProfileTarget &target) { return target.title != wanted.title; });
    if (there.size() != 1) throw GameProfileFailure("targetAmbiguous");
    return there[0];
}

const GameProfileTarget &TargetFollower::find(
    const GameProfileTarget &wanted, QList<GameProfileTarget> there) {
    if (!current_.isValid()) current_ = wanted;
    const QList<GameProfileTarget> all = there;
    there.removeIf([&](const GameProfileTarget &target) {
        return others_.contains(target.id) && target.title != current_.title;
    });
    current_ = findTarget(current_, there);
    for (const GameProfileTarget &target : all)
        if (target.id != current_.id) others_ += target.id;
    return current_;
}
