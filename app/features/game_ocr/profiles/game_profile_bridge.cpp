#include "game_profile_bridge.h"
#include "core/background.h"
#include "core/message.h"
#include "features/game_ocr/assistant/game_ai_ocr_recognizer.h"
#include "features/game_ocr/game_ocr_bridge.h"

QString profileCodeOf(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const ChannelFailure &refusal) {
        return std::string_view(refusal.what()) == "not_implemented" ? "captureFailed"
                                                                     : refusal.what();
    } catch (const GameProfileFailure &refusal) {
        return refusal.what();
    } catch (const GameAiOcrFailure &refusal) {
        return refusal.what();
    } catch (const std::exception &) { return "storageError"; }
}

void GameProfileBridge::configure(bool active, bool running) {
    host_.configureProfileCapture(active, running);
}

bool GameProfileBridge::seesAllWindows() const { return host_.state.seesAllWindows; }

Task<QList<GameProfileTarget>> GameProfileBridge::targets() {
    const auto targets =
        fromMessage<QList<GameProfileTarget>>(co_await host_.ask("listProfileTargets"));
    if (!targets) throw GameProfileFailure("captureFailed");
    co_return *targets;
}

Task<QList<GameProfileFrame>> GameProfileBridge::capture(
    QString targetId, QList<CaptureRegion> regions, QVariantMap before) {
    QList<GameProfileRegion> places;
    for (const CaptureRegion &region : regions) places += region.coordinates();
    const auto frames =
        fromMessage<QList<GameProfileFrame>>(co_await host_.ask("captureProfileRegions",
            {{"targetId", targetId}, {"regions", toMessage(places)}, {"previousKeys", before}}));
    if (!frames ||
        !std::ranges::equal(*frames, regions, {}, &GameProfileFrame::id, &CaptureRegion::id))
        throw GameProfileFailure("captureFailed");
    co_return *frames;
}

Task<GamePreview> GameProfileBridge::preview(
    GameProfileTarget target, QList<CaptureRegion> regions) {
    QList<GameProfileRegion> wanted{{.id = "preview"}};
    for (const CaptureRegion &region : regions) wanted += region.coordinates();
    const auto frames =
        fromMessage<QList<GameProfileFrame>>(co_await host_.ask("captureProfileRegions",
            {{"targetId", target.id}, {"regions", toMessage(wanted)},
                {"previousKeys", QVariantMap()}, {"preview", true}}));
    const QByteArray file =
        frames && frames->size() == wanted.size() ? frames->first().picture() : QByteArray();
    const QImage picture = co_await inBackground([file] { return QImage::fromData(file, "PNG"); });
    if (picture.isNull()) throw GameProfileFailure("imageMissing");
    GamePreview preview{picture};
    for (qsizetype i = 0; i < wanted.size(); ++i)
        preview.places += (*frames)[i].place.value_or(wanted[i]);
    co_return preview;
}

Task<> GameProfileBridge::prepare() { return host_.prepare(); }

Task<SeenText> GameProfileBridge::textIn(QByteArray picture) {
    const auto read = fromMessage<GameProfileRecognition>(
        co_await host_.ask("recognizeProfileImage", {{"bytes", picture}}));
    if (!read || (read->status != "ok" && read->status != "empty"))
        throw GameProfileFailure(read ? read->code.toStdString() : "captureFailed");
    co_return SeenText{.rows = read->rows, .isSure = read->isSure};
}
