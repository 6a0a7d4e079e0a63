#include "game_profile_controller.h"
#include "ai_chat_settings.h"
#include "config/env.h"
#include "config/preferences.h"
#include "core/router.h"
#include "game_profile_editor.h"
#include "game_profile_history.h"
#include "game_terms.h"
#include "game_vocabulary_controller.h"
#include "native/message.h"
#include "picture_consent.h"
#include "session.h"
#include "ui.h"

using namespace std::chrono_literals;

static QString flavor() { return QStringList{"local", "stg", "prd"}[int(Env::resolveFlavor())]; }

static Json startOfRun(const QString &runId, const QString &mode, const CaptureProfile &profile) {
    Json regions = Json::array();
    for (const CaptureRegion &region : profile.regions) regions.push_back({{"id", region.id.toStdString()}, {"label", region.label.toStdString()}});
    return {{"type", "runStarted"}, {"runId", runId.toStdString()}, {"mode", mode.toStdString()}, {"at", DateTime::now().text()}, {"revision", profile.revision}, {"regions", regions}};
}

static Json endOf(const QString &runId) { return {{"type", "runEnded"}, {"runId", runId.toStdString()}, {"at", DateTime::now().text()}}; }

/// What only time or another window can mend, so that the reading goes on.
static bool mayPass(const QString &code) {
    return !QStringList{"profileLocked", "storageError", "historyCorrupt", "screen_permission_required", "authFailed", "billing", "rateLimited", "modelUnavailable", "aiUnavailable", "keyRequired", "providerConsentRequired", "aiConsentRequired"}.contains(code);
}

QString profileCodeOf(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const ChannelFailure &refusal) {
        return std::string_view(refusal.what()) == "not_implemented" ? "captureFailed" : refusal.what();
    } catch (const GameProfileFailure &refusal) {
        return refusal.what();
    } catch (const GameAiOcrFailure &refusal) {
        return refusal.what();
    } catch (const std::exception &) {
        return "storageError";
    }
}

GameProfileController::GameProfileController(Session &session)
    : ViewModel(Ready), session_(session), bridge_(session.the<GameOcrBridge>()), vocabulary_(session.the<GameVocabularyController>()), assistant_(session),
      remembered_("game_ocr_profile_v1:" + flavor() + ':' + session.userId), store_(std::make_shared<GameProfileStore>(session.around.folder, flavor(), session.userId)) {
    disk_.setMaxThreadCount(1);
    connect(&session, &Session::rests, this, &GameProfileController::stop);
    open().start();
}

GameProfileController::~GameProfileController() {
    if (!running_) return;
    disk_.start([store = store_, profile = active_->id, run = runId_] {
        try { store->append(profile, run, endOf(run)); } catch (const GameProfileFailure &) {}
    });
}

Task<> GameProfileController::open() {
    try {
        profiles_ = co_await onDisk([](GameProfileStore &store) {
            store.open();
            return store.profiles();
        });
    } catch (const std::exception &) {
        code_ = profileCodeOf(std::current_exception());
    }
    co_await activate(choices_.start(), session_.around.preferences->text(remembered_).value_or(QString()));
}

Task<> GameProfileController::activate(Run, QString id) {
    const auto chosen = std::ranges::find(profiles_, id, &CaptureProfile::id);
    active_ = chosen == profiles_.end() ? std::nullopt : std::optional(*chosen);
    history_ = {};
    results_.clear();
    loading_ = true;
    readable_ = false;
    tell();
    try {
        if (active_) history_ = co_await onDisk([id](GameProfileStore &store) { return store.history(id); });
        readable_ = true;
    } catch (const std::exception &) {
        code_ = profileCodeOf(std::current_exception());
    }
    loading_ = false;
    tell();
    emit recorded();
}

void GameProfileController::select(const QString &id) {
    if (running_) return;
    code_.clear();
    aiCode_.clear();
    asked_.reset();
    if (id.isEmpty()) session_.around.preferences->remove(remembered_).start();
    else session_.around.preferences->setText(remembered_, id).start();
    activate(choices_.start(), id).start();
}

Task<QString> GameProfileController::save(CaptureProfile profile) {
    const auto before = std::ranges::find(profiles_, profile.id, &CaptureProfile::id);
    const bool isNew = before == profiles_.end();
    if (running_) co_return "profileBusy";
    if (!profile.isSound()) co_return "invalidProfile";
    CaptureProfile next = nextRevision(profile, isNew ? CaptureProfile() : *before);
    for (const CaptureProfile &other : profiles_)
        if (other.id != next.id && !other.name.compare(next.name, Qt::CaseInsensitive)) co_return "duplicateName";
    if (isNew) next.id = newGameProfileId();
    try {
        profiles_ = co_await onDisk([next](GameProfileStore &store) {
            store.save(next);
            return store.profiles();
        });
    } catch (const std::exception &) {
        co_return profileCodeOf(std::current_exception());
    }
    if (isNew || (active_ && active_->id == next.id)) select(next.id);
    tell();
    co_return QString();
}

Task<QString> GameProfileController::remove(QString id) {
    if (running_) co_return "profileBusy";
    try {
        profiles_ = co_await onDisk([id](GameProfileStore &store) {
            store.remove(id);
            return store.profiles();
        });
    } catch (const std::exception &) {
        co_return profileCodeOf(std::current_exception());
    }
    if (active_ && active_->id == id) select({});
    tell();
    co_return QString();
}

Task<QString> GameProfileController::clearHistory() {
    if (running_ || !active_) co_return "profileBusy";
    const QString id = active_->id;
    try {
        co_await onDisk([id](GameProfileStore &store) { store.clearHistory(id); });
    } catch (const std::exception &) {
        co_return profileCodeOf(std::current_exception());
    }
    select(id);
    co_return QString();
}

void GameProfileController::begin(const QString &mode) {
    if (running_ || loading_ || !active_) return;
    aiCode_.clear();
    code_ = !readable_ ? "historyCorrupt" : !store_->isWriter() ? "profileLocked" : "";
    if (!code_.isEmpty()) return tell();
    running_ = true;
    byAssistant_ = vocabulary_.assistant().isOn();
    runId_ = newGameProfileId();
    mode_ = mode;
    targetId_.clear();
    regions_.clear();
    results_.clear();
    read(runs_.start()).start();
    tell();
}

void GameProfileController::stop() {
    aiCode_.clear();
    if (running_) end({});
}

void GameProfileController::end(const QString &code) {
    runs_.start();
    asked_.reset();
    running_ = false;
    code_ = code;
    close(runId_).start();
    tell();
}

Task<> GameProfileController::close(QString run) {
    try {
        co_await append(run, endOf(run));
    } catch (const std::exception &) {
        code_ = profileCodeOf(std::current_exception());
        tell();
    }
}

/// While the window is missing or minimised the reading waits for it: some games minimise themselves when one looks elsewhere.
Task<> GameProfileController::read(Run run) {
    QString code;
    try {
        co_await append(runId_, startOfRun(runId_, mode_, *active_));
    } catch (const std::exception &) {
        code = profileCodeOf(std::current_exception());
    }
    while (mayPass(code)) {
        code.clear();
        try {
            co_await look(run);
        } catch (const std::exception &) {
            code = profileCodeOf(std::current_exception());
        }
        if (std::exchange(code_, code) != code) tell();
        if (mode_ == "once") break;
        if (mayPass(code)) co_await pause(*this, byAssistant_ ? 500ms : 750ms);
    }
    end(code);
}

Task<> GameProfileController::look(Run run) {
    if (byAssistant_ && !vocabulary_.assistant().isOn()) throw GameProfileFailure("aiUnavailable");  // no picture goes to another one than was chosen
    const QList<CaptureRegion> regions = active_->regions;
    const QList<GameProfileFrame> frames = co_await capture(run, regions, false);
    const QString batch = newGameProfileId();
    bool isNews = false;
    for (qsizetype i = 0; i < regions.size(); ++i) {
        const bool says = byAssistant_ ? co_await listenWithAssistant(run, regions[i], frames[i], batch) : co_await listen(run, regions[i], frames[i], batch);
        isNews |= says;
    }
    if (isNews) publishTexts();
}

/// Tells whether the region says something else than before.
Task<bool> GameProfileController::listen(Run run, CaptureRegion region, GameProfileFrame frame, QString batch) {
    Region &seen = regions_[region.id];
    const bool rests = frame.frameKey == seen.key;
    if (!rests) {
        seen.text = co_await textIn(region, frame);
        seen.key = frame.frameKey;
    }
    if (rests ? !seen.news.isNewAtRest() : !seen.news.isNew(seen.text)) co_return false;
    if (gameOcrTextIdentity(seen.text).isEmpty()) co_return results_.remove(region.id) > 0;
    results_[region.id] = co_await observe(run, region, frame, batch, seen.text, mode_);
    co_return true;
}

/// A picture is read once.
Task<QString> GameProfileController::textIn(CaptureRegion region, GameProfileFrame frame) {
    const QString key = frame.frameKey + region.id;
    if (const auto known = history_.textOf(frame.frameKey, region.id)) co_return *known;
    if (const QString *known = texts_.object(key)) co_return *known;
    const auto read = fromMessage<GameProfileRecognition>(co_await bridge_.ask("recognizeProfileImage", {{"bytes", frame.picture()}}));
    if (!read || (read->status != "ok" && read->status != "empty")) throw GameProfileFailure(read ? read->code.toStdString() : "captureFailed");
    texts_.insert(key, new QString(read->text));
    co_return read->text;
}

/// A picture that still changes is not worth a question, nor one that was answered.
Task<bool> GameProfileController::listenWithAssistant(Run run, CaptureRegion region, GameProfileFrame frame, QString batch) {
    Region &seen = regions_[region.id];
    if (frame.frameKey == seen.key || std::exchange(seen.waiting, frame.frameKey) != frame.frameKey) co_return false;
    const QString model = wireName(smallModel(session_.the<AiChatSettings>().provider.value()));
    seen.key = frame.frameKey;  // also when it fails: each question costs money
    QString text;
    if (const auto answer = history_.answerFor(frame.frameKey, region.id, model)) {
        text = answer->text;
    } else {
        const OcrObservation anchor = co_await observe(run, region, frame, batch, {}, "ai");
        text = co_await ask(run, anchor, frame.picture(), true);
    }
    if (gameOcrTextIdentity(text).isEmpty()) co_return results_.remove(region.id) > 0;
    results_[region.id] = co_await observe(run, region, frame, batch, text, "ai");
    co_return true;
}

/// The frames of these regions, in their order. Those that were read already come without their picture, unless all are wanted.
Task<QList<GameProfileFrame>> GameProfileController::capture(Run, QList<CaptureRegion> regions, bool all) {
    const GameProfileTarget target = active_->target;
    if (targetId_.isEmpty()) targetId_ = findTarget(target, co_await targets()).id;
    QList<GameProfileRegion> places;
    QVariantMap before;
    for (const CaptureRegion &region : regions) {
        places += region.coordinates();
        if (!all && regions_.contains(region.id)) before[region.id] = regions_[region.id].key;
    }
    std::exception_ptr failure;
    try {
        const auto frames = fromMessage<QList<GameProfileFrame>>(co_await bridge_.ask("captureProfileRegions", {{"targetId", targetId_}, {"regions", toMessage(places)}, {"previousKeys", before}}));
        if (!frames || !std::ranges::equal(*frames, regions, {}, &GameProfileFrame::id, &CaptureRegion::id)) throw GameProfileFailure("captureFailed");
        co_return *frames;
    } catch (const std::exception &) {
        failure = std::current_exception();
    }
    targetId_.clear();  // it may come back under another one
    std::rethrow_exception(failure);
}

/// Keeps what was read. Without a text it is only what the assistant is asked about.
Task<OcrObservation> GameProfileController::observe(Run, CaptureRegion region, GameProfileFrame frame, QString batch, QString text, QString source) {
    OcrObservation line{batch + '-' + region.id, runId_, region.id, region.label, text, source, frame.frameKey, {}, DateTime::now(), history_.isNew(region.id, text)};
    const QByteArray picture = frame.picture();
    if (!picture.isEmpty()) {
        line.imageId = co_await onDisk([id = active_->id, picture](GameProfileStore &store) {
            const auto image = store.saveImage(id, picture);
            store.trimImages(id);
            return image;
        });
    }
    co_await append(line.runId, recordOf(line, text.isEmpty()));
    co_return line;
}

/// What is written is also known, whoever has given up waiting for it.
Task<> GameProfileController::append(QString run, Json record) {
    const QString id = active_->id;
    co_await onDisk([=](GameProfileStore &store) { store.append(id, run, record); });
    if (!active_ || active_->id != id || loading_) co_return;
    history_.apply(record);
    emit recorded();
}

void GameProfileController::publishTexts() {
    QStringList texts;
    for (const CaptureRegion &region : active_->regions)
        if (results_.contains(region.id)) texts += results_[region.id].text;
    tell();
    if (!texts.isEmpty()) vocabulary_.acceptProfileText(texts.join('\n'));  // between two lines the words stay
}

Task<QString> GameProfileController::ask(Run, OcrObservation about, QByteArray picture, bool automatic) {
    const AiProvider provider = session_.the<AiChatSettings>().provider.value();
    GameProfileAiAttempt attempt{about.id, wireName(provider), wireName(smallModel(provider)), "requested", automatic};
    co_await append(about.runId, recordOf(attempt));
    asked_ = std::make_unique<StopAtEnd>();
    const StopAtEnd *asked = asked_.get();
    tell();
    std::exception_ptr failure;
    try {
        attempt.text = co_await assistant_.recognize(picture, asked->get_token());
        attempt.status = attempt.text.isEmpty() ? "empty" : "ok";
    } catch (const std::exception &) {
        failure = std::current_exception();
        attempt.status = profileCodeOf(failure);
    }
    if (asked_.get() == asked) asked_.reset();
    aiCode_ = failure && attempt.status != "cancelled" ? attempt.status : QString();
    co_await append(about.runId, recordOf(attempt));
    tell();
    if (failure) std::rethrow_exception(failure);
    co_return attempt.text;
}

Task<> GameProfileController::askAbout(Run run, QString regionId) {
    const CaptureProfile profile = *active_;
    if (asked_ || !co_await agreeToSendPicture(session_) || asked_) co_return;
    const auto region = std::ranges::find(profile.regions, regionId, &CaptureRegion::id);
    if (region != profile.regions.end()) co_await readRegion(run, *region);
}

Task<> GameProfileController::readAll(Run run) {
    if (asked_) co_return;
    const QList<CaptureRegion> regions = active_->regions;
    for (const CaptureRegion &region : regions) co_await readRegion(run, region);
}

/// The other results stay, and so does this one until there is an answer.
Task<> GameProfileController::readRegion(Run run, CaptureRegion region) {
    const bool alone = !running_;
    if (alone) runId_ = newGameProfileId(), targetId_.clear();
    const QString runId = runId_;
    try {
        if (alone) co_await append(runId, startOfRun(runId, "once", *active_));
        const GameProfileFrame frame = (co_await capture(run, {region}, true))[0];
        const QString batch = newGameProfileId();
        const OcrObservation anchor = co_await observe(run, region, frame, batch, {}, "ai");
        const QString text = co_await ask(run, anchor, frame.picture(), false);
        if (!gameOcrTextIdentity(text).isEmpty()) {
            results_[region.id] = co_await observe(run, region, frame, batch, text, "ai");
            regions_[region.id].key = frame.frameKey;
            publishTexts();
        }
    } catch (const std::exception &) {
        aiCode_ = profileCodeOf(std::current_exception());
    }
    if (alone) co_await close(runId);
    tell();
}

Task<> GameProfileController::readPicture(Run run, OcrObservation line) {
    try {
        const QByteArray picture = co_await imageOf(line);
        if (picture.isEmpty()) throw GameProfileFailure("imageMissing");
        co_await ask(run, line, picture, false);
    } catch (const std::exception &) {
        aiCode_ = profileCodeOf(std::current_exception());
    }
    tell();
}

bool GameProfileController::canAsk() const { return vocabulary_.assistant().isPossible(); }

Task<QByteArray> GameProfileController::imageOf(OcrObservation line) {
    if (!active_ || !line.imageId) co_return QByteArray();
    co_return co_await onDisk([id = active_->id, image = *line.imageId](GameProfileStore &store) { return store.image(id, image); });
}

Task<QList<GameProfileTarget>> GameProfileController::targets() {
    const auto targets = fromMessage<QList<GameProfileTarget>>(co_await bridge_.ask("listProfileTargets"));
    if (!targets) throw GameProfileFailure("captureFailed");
    co_return *targets;
}

Task<QImage> GameProfileController::preview(GameProfileTarget target) {
    const QList<GameProfileRegion> whole{{"preview"}};
    const auto frames = fromMessage<QList<GameProfileFrame>>(co_await bridge_.ask("captureProfileRegions", {{"targetId", target.id}, {"regions", toMessage(whole)}, {"previousKeys", QVariantMap()}, {"preview", true}}));
    const QImage picture = frames && frames->size() == 1 ? QImage::fromData(frames->first().picture(), "PNG") : QImage();
    if (picture.isNull()) throw GameProfileFailure("imageMissing");
    co_return picture;
}

void GameProfileController::edit(const QString &id) {
    const auto profile = std::ranges::find(profiles_, id, &CaptureProfile::id);
    session_.ui.router.ask("GameOcr/GameProfileEditorSheet", {}, std::make_unique<GameProfileEditor>(*this, session_.ui, profile == profiles_.end() ? CaptureProfile() : *profile)).start();
}

void GameProfileController::showHistory() {
    if (active_) session_.ui.router.ask("GameOcr/GameProfileHistorySheet", {}, std::make_unique<GameProfileLines>(*this, session_)).start();
}

void GameProfileController::tell() {
    GameProfileState next{.loading = loading_, .code = aiCode_.isEmpty() ? code_ : aiCode_, .profiles = profiles_, .running = running_, .isAsking = asked_ != nullptr};
    if (active_) {
        next.activeId = active_->id;
        next.name = active_->name;
        for (const CaptureRegion &region : active_->regions) {
            const OcrObservation said = results_.value(region.id);
            const QString aiText = history_.attempts.value(said.id).text;
            if (!results_.isEmpty()) next.results += {region.id, region.label, said.text, gameOcrTextIdentity(aiText) == gameOcrTextIdentity(said.text) ? QString() : aiText, !said.id.isEmpty() && !said.isNew};
        }
    }
    if (next.running != state_.running || next.activeId != state_.activeId) bridge_.configureProfileCapture(!next.activeId.isEmpty(), next.running);
    if (next != state_) publish(next);
}
