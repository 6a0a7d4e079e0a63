#include "capture_log.h"

Task<> CaptureLog::open(Run, QString profile) {
    profile_ = profile;
    history_ = {};
    loading_ = true;
    readable_ = false;
    std::exception_ptr failure;
    try {
        if (!profile.isEmpty())
            history_ = co_await onDisk(
                [profile](GameProfileStore &store) { return store.history(profile); });
        readable_ = true;
    } catch (const std::exception &) { failure = std::current_exception(); }
    loading_ = false;
    emit grew();
    if (failure) std::rethrow_exception(failure);
}

Task<> CaptureLog::write(QString profile, QString run, Json record) {
    co_await onDisk([=](GameProfileStore &store) { store.append(profile, run, record); });
    if (profile_ != profile || loading_) co_return;
    const QString image = history_.apply(record);
    emit grew();
    if (!image.isEmpty())
        co_await onDisk([=](GameProfileStore &store) { store.removeImage(profile, image); });
}

Task<> CaptureLog::begin(QString run, CaptureMode mode, CaptureProfile profile) {
    Json regions = Json::array();
    for (const CaptureRegion &region : profile.regions)
        regions.push_back({{"id", region.id.toStdString()}, {"label", region.label.toStdString()}});
    return append(run,
        {{"type", "runStarted"}, {"runId", run.toStdString()},
            {"mode", wireName(mode).toStdString()}, {"at", DateTime::now().text()},
            {"revision", profile.revision}, {"regions", regions}});
}

Task<> CaptureLog::end(QString run) {
    return append(
        run, {{"type", "runEnded"}, {"runId", run.toStdString()}, {"at", DateTime::now().text()}});
}

Task<OcrObservation> CaptureLog::save(OcrObservation line, QByteArray picture) {
    const QString profile = profile_;  // another profile may be selected meanwhile
    if (!picture.isEmpty()) {
        losesPictures_ = false;
        try {
            line.imageId = co_await onDisk([profile, picture](GameProfileStore &store) {
                const auto image = store.saveImage(profile, picture);
                store.trimImages(profile);
                return image;
            });
        } catch (const GameProfileFailure &) { losesPictures_ = true; }
    }
    co_await write(profile, line.runId, recordOf(line, line.text.isEmpty()));
    co_return line;
}

/// Its record has the same ID, but no text.
Task<> CaptureLog::takeBack(OcrObservation line) {
    line.text.clear();
    return append(line.runId, recordOf(line));
}

Task<QByteArray> CaptureLog::pictureOf(OcrObservation line) {
    if (profile_.isEmpty() || !line.imageId) co_return QByteArray();
    co_return co_await onDisk([profile = profile_, image = *line.imageId](
                                  GameProfileStore &store) { return store.image(profile, image); });
}
