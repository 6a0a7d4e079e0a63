#include "game_profile_controller.h"
#include "config/env.h"
#include "core/router.h"
#include "features/ai/setup/ai_setup.h"
#include "features/game_ocr/assistant/picture_consent.h"
#include "features/game_ocr/game_ocr_bridge.h"
#include "features/game_ocr/words/game_terms.h"
#include "features/game_ocr/words/game_vocabulary_controller.h"
#include "game_profile_editor.h"
#include "game_profile_lines.h"
#include "session.h"
#include "ui.h"

static QString flavor() { return QStringList{"local", "stg", "prd"}[int(Env::resolveFlavor())]; }

GameProfileController::GameProfileController(Session &session)
    : ViewModel(Ready),
      session_(session),
      remembered_("game_ocr_profile_v1:" + flavor() + ':' + session.userId),
      host_(session.service<GameOcrBridge>()),
      log_(std::make_shared<GameProfileStore>(session.platform.folder, flavor(), session.userId)),
      assistant_(session, log_),
      ocr_(session, host_, log_, assistant_) {
    connect(&session, &Session::suspended, this, &GameProfileController::stop);
    connect(&log_, &CaptureLog::grew, this, &GameProfileController::recorded);
    connect(&assistant_, &RegionAssistant::changed, this, &GameProfileController::publishState);
    connect(&ocr_, &RegionOcr::changed, this, &GameProfileController::publishState);
    open().detach();
}

Task<> GameProfileController::open() {
    try {
        const StoredProfiles stored = co_await log_.onDisk([](GameProfileStore &store) {
            store.open();
            return store.profiles();
        });
        profiles_ = stored.all;
        if (!stored.areWhole) code_ = "profilesDamaged";
    } catch (const std::exception &) { code_ = profileCodeOf(std::current_exception()); }
    co_await activate(
        choices_.start(), session_.platform.preferences->text(remembered_).value_or(QString()));
}

Task<> GameProfileController::activate(Run run, QString id) {
    const auto chosen = std::ranges::find(profiles_, id, &CaptureProfile::id);
    active_ = chosen == profiles_.end() ? std::nullopt : std::optional(*chosen);
    ocr_.choose(active_);
    const auto opened = log_.open(run, active_ ? id : QString());
    publishState();
    try {
        co_await opened;
        if (!log_.history().isWhole) code_ = "historyCorrupt";
    } catch (const std::exception &) { code_ = profileCodeOf(std::current_exception()); }
    publishState();
}

void GameProfileController::select(const QString &id) {
    if (ocr_.isRunning()) return;
    if (id != state_.activeId) session_.service<GameVocabularyController>().clear();
    code_.clear();
    if (id.isEmpty()) session_.platform.preferences->remove(remembered_).detach();
    else session_.platform.preferences->setText(remembered_, id).detach();
    activate(choices_.start(), id).detach();
}

/// Several windows may match a profile. Keeps the selected one while it exists.
static QList<CaptureProfile> withWindows(
    QList<CaptureProfile> stored, const QList<CaptureProfile> &known) {
    for (CaptureProfile &profile : stored) {
        const auto same = std::ranges::find(known, profile.id, &CaptureProfile::id);
        if (same != known.end()) profile.target.id = same->target.id;
    }
    return stored;
}

Task<QString> GameProfileController::save(CaptureProfile profile) {
    const auto before = std::ranges::find(profiles_, profile.id, &CaptureProfile::id);
    const bool isNew = before == profiles_.end();
    if (ocr_.isRunning()) co_return "profileBusy";
    if (!profile.isValid()) co_return "invalidProfile";
    CaptureProfile next = nextRevision(profile, isNew ? CaptureProfile() : *before);
    for (const CaptureProfile &other : profiles_)
        if (other.id != next.id && !other.name.compare(next.name, Qt::CaseInsensitive))
            co_return "duplicateName";
    if (isNew) next.id = newGameProfileId();
    try {
        const auto stored = co_await log_.onDisk([next](GameProfileStore &store) {
            store.save(next);
            return store.profiles().all;
        });
        profiles_ = withWindows(stored, QList{next} + profiles_);
    } catch (const std::exception &) { co_return profileCodeOf(std::current_exception()); }
    if (isNew || (active_ && active_->id == next.id)) select(next.id);
    publishState();
    co_return QString();
}

Task<QString> GameProfileController::remove(QString id) {
    if (ocr_.isRunning()) co_return "profileBusy";
    try {
        const auto stored = co_await log_.onDisk([id](GameProfileStore &store) {
            store.remove(id);
            return store.profiles().all;
        });
        profiles_ = withWindows(stored, profiles_);
    } catch (const std::exception &) { co_return profileCodeOf(std::current_exception()); }
    if (active_ && active_->id == id) select({});
    publishState();
    co_return QString();
}

Task<QString> GameProfileController::clearHistory() {
    if (ocr_.isRunning() || !active_) co_return "profileBusy";
    const QString id = active_->id;
    ocr_.stop();  // so that no result arrives for a deleted line
    try {
        co_await log_.onDisk([id](GameProfileStore &store) { store.clearHistory(id); });
    } catch (const std::exception &) { co_return profileCodeOf(std::current_exception()); }
    select(id);
    co_return QString();
}

void GameProfileController::begin(CaptureMode mode) {
    if (ocr_.isRunning() || log_.isLoading() || !active_) return;
    code_ = log_.writeError();
    if (code_.isEmpty()) ocr_.start(mode);
    else publishState();
}

Task<> GameProfileController::askToRead(Run, QString regionId) {
    const CaptureProfile profile = *active_;
    if (assistant_.isAsking() || !co_await agreeToSendPicture(session_)) co_return;
    const auto region = std::ranges::find(profile.regions, regionId, &CaptureRegion::id);
    if (region != profile.regions.end()) ocr_.readWithAssistant({*region});
}

Task<QString> GameProfileController::readPicture(Run, OcrObservation line) {
    const QByteArray picture = co_await log_.pictureOf(line);
    if (picture.isEmpty()) co_return "imageMissing";
    co_await assistant_.read(line, picture, false);
    co_return QString();
}

bool GameProfileController::canAsk() const {
    return session_.service<AiSetup>().pictureGate() == AssistantGate::Chat;
}

void GameProfileController::edit(const QString &id) {
    const auto profile = std::ranges::find(profiles_, id, &CaptureProfile::id);
    session_.ui.router
        .ask("GameOcr/GameProfileEditorSheet", {},
            std::make_unique<GameProfileEditor>(
                *this, session_, profile == profiles_.end() ? CaptureProfile() : *profile))
        .detach();
}

void GameProfileController::showHistory() {
    if (active_)
        session_.ui.router
            .ask("GameOcr/GameProfileHistorySheet", {},
                std::make_unique<GameProfileLines>(*this, session_))
            .detach();
}

QList<CapturedText> GameProfileController::results() const {
    QList<CapturedText> all;
    if (!active_ || (!ocr_.isRunning() && ocr_.results().isEmpty())) return all;
    for (const CaptureRegion &region : active_->regions) {
        const OcrObservation said = ocr_.results().value(region.id);
        const QString aiText = log_.history().attempts.value(said.id).text;
        const bool isSame = gameOcrTextIdentity(aiText) == gameOcrTextIdentity(said.text);
        all += {.regionId = region.id,
            .label = region.label,
            .text = said.text,
            .aiText = isSame ? QString() : aiText,
            .isRead = ocr_.isRead(region.id),
            .isKnown = !said.id.isEmpty() && !said.isNew};
    }
    return all;
}

void GameProfileController::publishState() {
    const CaptureHistory &history = log_.history();
    const QString code = !assistant_.code().isEmpty() ? assistant_.code()
        : !ocr_.code().isEmpty()                      ? ocr_.code()
                                                      : code_;
    GameProfileState next{.loading = log_.isLoading(),
        .code = code,
        .profiles = profiles_,
        .running = ocr_.isRunning(),
        .results = results(),
        .isAsking = assistant_.isAsking(),
        .requested = history.requested,
        .completed = history.completed,
        .skipped = history.skipped};
    if (active_) {
        next.activeId = active_->id;
        next.name = active_->name;
        next.asksByItself = std::ranges::any_of(active_->regions, &CaptureRegion::usesAi);
    }
    if (next.running != state_.running || next.activeId != state_.activeId) notifyHost();
    if (next != state_) publish(next);
}
