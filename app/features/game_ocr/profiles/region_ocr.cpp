#include "region_ocr.h"
#include "features/game_ocr/words/game_terms.h"
#include "features/game_ocr/words/game_vocabulary_controller.h"
#include "session.h"

using namespace std::chrono_literals;

/// Whether the problem may resolve itself, so that the recognition continues.
static bool mayPass(const QString &code) {
    return !QStringList{"profileLocked", "storageError", "historyCorrupt",
        "screen_permission_required", "aiUnavailable"}
                .contains(code);
}

RegionOcr::RegionOcr(
    Session &session, GameProfileBridge &host, CaptureLog &log, RegionAssistant &assistant)
    : vocabulary_(session.service<GameVocabularyController>()),
      capture_(host, log),
      log_(log),
      assistant_(assistant) {
    connect(&vocabulary_.textFilter(), &GameTextFilter::preferred, this,
        [this] { capture_.setEdited(true); });
}

RegionOcr::~RegionOcr() {
    if (running_) log_.end(runId_).detach();
}

void RegionOcr::choose(const std::optional<CaptureProfile> &profile) {
    questions_.cancel();
    assistant_.reset();
    profile_ = profile;
    capture_.forget();
    results_.clear();
    code_.clear();
}

void RegionOcr::start(CaptureMode mode) {
    questions_.cancel();
    assistant_.reset();
    running_ = true;
    byAssistant_ = vocabulary_.assistant().isOn();
    runId_ = newGameProfileId();
    mode_ = mode;
    capture_.forget();
    code_.clear();
    results_.clear();
    read(runs_.start()).detach();
    emit changed();
}

void RegionOcr::stop() {
    questions_.cancel();
    assistant_.reset();
    if (running_) end({});
}

void RegionOcr::end(const QString &code) {
    runs_.cancel();
    if (mode_ == CaptureMode::live) assistant_.stop();
    running_ = false;
    code_ = code;
    vocabulary_.translation().setTextAppearing(false);
    close(runId_).detach();
    emit changed();
}

Task<> RegionOcr::close(QString runId) {
    try {
        co_await log_.end(runId);
    } catch (const std::exception &) {
        code_ = profileCodeOf(std::current_exception());
        emit changed();
    }
}

QString RegionOcr::code() const {
    if (!code_.isEmpty()) return code_;
    if (log_.losesPictures()) return "imageWriteFailed";
    const bool isMissed = running_ && !byAssistant_ &&
        std::ranges::any_of(profile_->regions, [&](const CaptureRegion &region) {
            return region.usesAi() && !assistant_.canReadAutomatically(region);
        });
    return isMissed ? "aiUnavailable" : "";
}

/// Whether the current text is still appearing, or being improved.
bool RegionOcr::isTextIncomplete() const {
    return std::ranges::any_of(profile_->regions, [this](const CaptureRegion &region) {
        const RegionSnapshot *seen = capture_.find(region.id);
        return seen && !seen->isAnswered &&
            (seen->news.isAppearing() ||
                (!seen->improved.isEmpty() && seen->improved == results_.value(region.id).id));
    });
}

bool RegionOcr::isRead(const QString &regionId) const {
    const RegionSnapshot *region = capture_.find(regionId);
    return region && (region->isAnswered || region->text);
}

/// While the window is missing or minimized, waits for it: some games minimize themselves when they
/// lose the focus.
Task<> RegionOcr::read(Run run) {
    QString code;
    try {
        co_await log_.begin(runId_, mode_, *profile_);
    } catch (const std::exception &) { code = profileCodeOf(std::current_exception()); }
    while (mayPass(code)) {
        code.clear();
        try {
            co_await readOnce(run);
        } catch (const std::exception &) { code = profileCodeOf(std::current_exception()); }
        if (std::exchange(code_, code) != code) emit changed();
        if (mode_ == CaptureMode::once) break;
        if (mayPass(code)) co_await pause(*this, byAssistant_ ? 500ms : 750ms);
    }
    end(code);
}

/// A short text, or one that is nearly the line before, needs a second recognition to count. This
/// is done at once: the text may soon be gone, and is published together with its speaker.
Task<> RegionOcr::readOnce(Run run) {
    if (byAssistant_ && !(vocabulary_.assistant().isOn() && assistant_.canReadAutomatically()))
        throw GameProfileFailure("aiUnavailable");
    QList<CaptureRegion> regions = profile_->regions;
    ReadResult seen = co_await readRegions(run, regions, &RegionOcr::readRegion);
    regions.removeIf([&](const auto &region) { return !capture_.of(region.id).isUnconfirmed(); });
    if (!regions.isEmpty()) {
        co_await pause(*this, 100ms);
        const ReadResult again = co_await readRegions(run, regions, &RegionOcr::readLocally);
        seen.isNews |= again.isNews;
        if (!seen.failure) seen.failure = again.failure;
    }
    vocabulary_.translation().setTextAppearing(isTextIncomplete());
    if (seen.isNews) publish();
    else emit changed();
    if (seen.failure) std::rethrow_exception(seen.failure);
}

Task<RegionOcr::ReadResult> RegionOcr::readRegions(
    Run run, QList<CaptureRegion> regions, Reading read) {
    ReadResult seen;
    try {
        co_await capture_.update(run, profile_->target, regions);
    } catch (const std::exception &) { co_return {.failure = std::current_exception()}; }
    for (const CaptureRegion &region : regions) {
        try {
            const bool says = co_await (this->*read)(run, region);
            seen.isNews |= says;
        } catch (const std::exception &) {  // continue with the other regions
            seen.failure = std::current_exception();
        }
    }
    co_return seen;
}

/// Returns whether the text of a region has changed. Only images that have stopped changing are
/// sent to the language model, since games often display text character by character. If an image
/// never stops or the model is slow, the text is recognized locally meanwhile.
Task<bool> RegionOcr::readRegion(Run run, CaptureRegion region) {
    const int maxUnanswered = 8;
    RegionSnapshot &seen = capture_.of(region.id);
    const bool mayAsk = byAssistant_ || assistant_.canReadAutomatically(region),
               asksFirst = byAssistant_ || region.aiMode == GameRegionAiMode::AiFirst;
    const auto isWorthIt = [&] {
        return mayAsk && (mode_ == CaptureMode::once || seen.pictures.isNew(seen.picture));
    };
    if (mayAsk && asksFirst) {
        if (isWorthIt())
            readFirst(questions_.running(), region, co_await saveLine(region, {}, CaptureMode::ai),
                seen, true)
                .detach();
        if (seen.isAnswered || ++seen.unanswered < maxUnanswered) co_return false;
        co_return co_await readLocally(run, region);
    }
    const bool isNews = co_await readLocally(run, region);
    const OcrObservation line = results_.value(region.id);
    if (isWorthIt() && (line.isNew || assistant_.known(line)) &&
        !log_.history().attempts.contains(line.id))
        improve(questions_.running(), line, seen.file).detach();
    co_return isNews;
}

Task<bool> RegionOcr::readLocally(Run, CaptureRegion region) {
    RegionSnapshot &seen = capture_.of(region.id);
    const bool rests = seen.text.has_value();
    if (!rests) seen.text = co_await capture_.textIn(region.id);
    const auto [text, isSure] = *seen.text;
    if (mode_ == CaptureMode::live &&
        !(rests ? seen.news.isNewWhenStill() : seen.news.isNew(text, isSure)))
        co_return false;
    if (gameOcrTextIdentity(text).isEmpty()) co_return hide(region.id);
    if (!isSameLine(region.id, text)) seen.line = co_await saveLine(region, text, mode_);
    results_[region.id] = seen.line;
    co_return true;
}

bool RegionOcr::hide(const QString &regionId) {
    const auto &lines = log_.history().observations;
    capture_.of(regionId).hiddenAfter = lines.isEmpty() ? QString() : lines.last().id;
    return results_.remove(regionId) > 0;
}

/// Whether this is still the last line of the region. Players hide the text to see the picture
/// behind it, but if anything else was said meanwhile, somebody says the same again.
bool RegionOcr::isSameLine(const QString &regionId, const QString &text) {
    const RegionSnapshot &seen = capture_.of(regionId);
    return gameOcrTextIdentity(text) == gameOcrTextIdentity(seen.line.text) &&
        (results_.contains(regionId) || seen.hiddenAfter == log_.history().observations.last().id);
}

Task<OcrObservation> RegionOcr::saveLine(
    const CaptureRegion &region, const QString &text, CaptureMode source) {
    const RegionSnapshot &seen = capture_.of(region.id);
    const bool isAgain =
        source == CaptureMode::live && seen.news.isSameLineAgain() && !seen.line.id.isEmpty();
    return log_.save(
        {.id = newGameProfileId() + '-' + region.id,
            .runId = runId_,
            .regionId = region.id,
            .regionLabel = region.label,
            .text = text,
            .source = source,
            .frameKey = seen.key,
            .at = isAgain ? seen.line.at : seen.at,
            .isNew = log_.history().isNew(region.id, text),
            .replacesLast = source == CaptureMode::live ? std::optional(isAgain) : std::nullopt},
        text.isEmpty() ? QByteArray() : seen.file);
}

/// Improves a local result with the language model. Doesn't delay the recognition, since a response
/// may take minutes.
Task<> RegionOcr::improve(Run, OcrObservation line, QByteArray file) {
    capture_.of(line.regionId).improved = line.id;
    const auto text = co_await assistant_.read(line, file, true);
    RegionSnapshot &seen = capture_.of(line.regionId);
    if (seen.improved == line.id) seen.improved.clear();
    const bool stands = results_.value(line.regionId).id == line.id;
    if (text && stands && !seen.isEdited) publish();
}

/// Recognizes a region with the language model first. A late result only goes to the history. On
/// failure the region is recognized locally, unless the request was manual.
Task<> RegionOcr::readFirst(
    Run run, CaptureRegion region, OcrObservation line, RegionSnapshot asked, bool automatic) {
    bool isNews = false;
    try {
        const auto text = co_await assistant_.read(line, asked.file, automatic);
        RegionSnapshot &seen = capture_.of(region.id);
        const bool stands = isNearlySame(asked.picture, seen.picture);
        if (text) seen.unanswered = 0;
        if (text && stands) seen.isAnswered = true;
        if (text && !gameOcrTextIdentity(*text).isEmpty()) {
            line.text = *text;
            line.isNew = log_.history().isNew(region.id, *text);
            if (stands && isSameLine(region.id, *text)) line = seen.line;
            else line = co_await log_.save(line, asked.file);
            isNews = stands && !seen.isEdited;
            if (stands) results_[region.id] = seen.line = line;
        } else if (stands && automatic) {
            isNews = text ? hide(region.id) : co_await readLocally(run, region);
        } else if (!text && automatic) {
            // the game went on before the model could answer
            line.text = (co_await capture_.textIn(region.id, asked.key, asked.file)).text;
            if (!gameOcrTextIdentity(line.text).isEmpty()) co_await log_.save(line, asked.file);
        }
    } catch (const std::exception &) { code_ = profileCodeOf(std::current_exception()); }
    if (isNews) publish();
    else emit changed();
}

/// The result replaces edits by the learner.
void RegionOcr::askAbout(const QList<CaptureRegion> &regions) {
    vocabulary_.textFilter().yield();
    capture_.setEdited(false);
    readWithAssistant(questions_.running(), regions).detach();
}

Task<> RegionOcr::readWithAssistant(Run run, QList<CaptureRegion> regions) {
    const bool alone = !running_;
    if (alone) runId_ = newGameProfileId(), code_.clear(), capture_.forgetWindow();
    const QString runId = runId_;
    try {
        if (alone) co_await log_.begin(runId, CaptureMode::once, *profile_);
        for (const CaptureRegion &region : regions) {
            co_await capture_.update(run, profile_->target, {region});
            const RegionSnapshot asked = capture_.of(region.id);
            co_await readFirst(
                run, region, co_await saveLine(region, {}, CaptureMode::ai), asked, false);
        }
    } catch (const std::exception &) { code_ = profileCodeOf(std::current_exception()); }
    if (alone) co_await close(runId);
    emit changed();
}

void RegionOcr::publish() {
    QStringList texts;
    for (const CaptureRegion &region : profile_->regions) {
        const OcrObservation line = results_.value(region.id);
        const QString aiText = log_.history().attempts.value(line.id).text;
        if (!line.id.isEmpty()) texts += aiText.isEmpty() ? line.text : aiText;
    }
    emit changed();
    // keep the words while the game shows no text
    if (!texts.isEmpty()) vocabulary_.textFilter().takeFromProfile(texts.join('\n'));
}
