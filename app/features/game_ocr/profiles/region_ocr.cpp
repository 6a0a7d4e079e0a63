#include "region_ocr.h"
#include "core/waiting.h"
#include "domain/scan/wrapped_rows.h"
#include "features/game_ocr/words/game_terms.h"
#include "features/game_ocr/words/game_vocabulary_controller.h"
#include "session.h"
#include "speaker_names.h"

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
      capture_(host),
      log_(log),
      assistant_(assistant) {
    connect(&vocabulary_.textFilter(), &GameTextFilter::preferred, this,
        [this] { capture_.setEdited(true); });
}

RegionOcr::~RegionOcr() {
    if (running_) log_.end(runId_).detach();
}

void RegionOcr::choose(const std::optional<CaptureProfile> &profile) {
    stop();
    profile_ = profile;
    capture_.forget();
    latest_.clear();
    shown_.clear();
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
    latest_.clear();
    shown_.clear();
    read(runs_.start()).detach();
    emit changed();
}

void RegionOcr::stop() {
    questions_.cancel();
    assistant_.reset();
    if (running_) end({});
    else vocabulary_.translation().setTextAppearing(false);
}

void RegionOcr::end(const QString &code) {
    runs_.cancel();
    if (mode_ == CaptureMode::live) assistant_.stop();
    running_ = false;
    code_ = code;
    close(runId_).detach();
    publish(false);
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

/// Whether the current text is still appearing, perhaps after its speaker's name, or being
/// improved.
bool RegionOcr::isTextIncomplete() const {
    const bool isSeen = running_ && !capture_.isInterrupted();
    if (isSeen && isNamed_) return true;
    return std::ranges::any_of(profile_->regions, [&](const CaptureRegion &region) {
        const RegionSnapshot *seen = capture_.find(region.id);
        return seen && !seen->isAnswered &&
            ((isSeen && seen->lines.isAppearing()) ||
                (assistant_.isAsking() && !seen->improved.isEmpty() &&
                    seen->improved == shown_.value(region.id).id));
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
    const auto interval = byAssistant_ ? 500ms : 750ms;
    auto time = 0ms;  // until the next capture
    while (mayPass(code)) {
        code.clear();
        try {
            co_await awaitChange(run, std::exchange(time, interval));
            co_await readScene(run);
        } catch (const std::exception &) {
            code = profileCodeOf(std::current_exception());
            time = 0ms;
            awaitsScene_ = false;
            publish(false);
        }
        if (std::exchange(code_, code) != code) emit changed();
        if (mode_ == CaptureMode::once) break;
        if (!code.isEmpty() && mayPass(code)) co_await pause(*this, interval);
    }
    end(code);
}

/// A short text needs a second recognition to count. This is done at once: it may soon be gone, and
/// is published together with its speaker, who would otherwise get the line before.
Task<> RegionOcr::readScene(Run run) {
    if (byAssistant_ && !(vocabulary_.assistant().isOn() && assistant_.canReadAutomatically()))
        throw GameProfileFailure("aiUnavailable");
    Scene scene = co_await recognize(run);
    const int most = 5;
    for (int repeats = 0; repeats < (scene.news.isEmpty() ? 1 : most); ++repeats) {
        if (!capture_.isUnconfirmed()) break;
        co_await pause(*this, 100ms);
        scene = co_await lookAgain(run, scene);
    }
    giveToSpeakers(scene.news);
    co_await record(run, scene.news);
    for (const CaptureRegion &region : QList(profile_->regions)) co_await askIfWorthIt(run, region);
    isNamed_ = std::ranges::any_of(
        scene.news.keys(), [this](const QString &id) { return mayBeName(latest_.value(id).text); });
    shown_ = latest_;
    awaitsScene_ = false;
    publish(!scene.news.isEmpty());
    if (scene.failure) std::rethrow_exception(scene.failure);
}

/// Captures and recognizes the regions again. What has gone meanwhile is recorded before.
Task<RegionOcr::Scene> RegionOcr::lookAgain(Run run, Scene scene) {
    try {
        auto now = co_await captureAtRest(run);
        if (mode_ == CaptureMode::live && !capture_.stands(now))
            co_await recordPast(run, std::exchange(scene.news, {}), now);
        for (RegionPicture &region : now)  // has been said since then
            if (scene.news.contains(region.id)) region.at = capture_.of(region.id).at;
        capture_.take(now);
        const Scene again = co_await recognize(run);
        for (const auto &[region, news] : again.news.asKeyValueRange())
            if (news != LineFollower::News::SameLine || !scene.news.contains(region))
                scene.news[region] = news;
        if (again.failure) scene.failure = again.failure;
    } catch (const std::exception &) { scene.failure = std::current_exception(); }
    co_return scene;
}

/// Captures the regions, and waits for pages that scroll smoothly.
Task<QList<RegionPicture>> RegionOcr::captureAtRest(Run run) {
    auto pictures = co_await capture_.look(run, profile_->target, profile_->regions);
    const int most = 8;
    for (int looks = 0; looks < most && capture_.isGliding(); ++looks) {
        co_await pause(*this, 100ms);
        pictures = co_await capture_.look(run, profile_->target, profile_->regions);
    }
    co_return pictures;
}

/// Captures the regions when `time` is over. A quick player may be done with a line before that:
/// once it has gone, this reads what was seen of it last, and returns. The first line in an empty
/// box is read at once.
Task<> RegionOcr::awaitChange(Run run, std::chrono::milliseconds time) {
    using Clock = std::chrono::steady_clock;
    const auto due = Clock::now() + time;
    const auto step = 150ms;
    if (time > 0ms) co_await pause(*this, step);
    auto now = co_await captureAtRest(run);
    for (bool stands = capture_.stands(now); stands && Clock::now() < due;) {
        co_await pause(*this, step);
        const auto last = std::exchange(now, co_await captureAtRest(run));
        stands = capture_.stands(now);
        if (stands && capture_.hasAppeared(last, now)) break;
        if (stands) continue;
        capture_.take(last);
        const Scene past = co_await recognize(run);
        co_await recordPast(run, past.news, now);
    }
    capture_.take(now);
}

/// Records what can't be seen again in `now`, so that short texts count at once.
Task<> RegionOcr::recordPast(
    Run run, QMap<QString, LineFollower::News> news, QList<RegionPicture> now) {
    for (const CaptureRegion &region : profile_->regions) {
        if (!capture_.of(region.id).isUnconfirmed()) continue;
        const LineFollower::News late = capture_.of(region.id).lines.leave();
        if (late != LineFollower::News::None) news[region.id] = late;
    }
    giveToSpeakers(news, capture_.replacedIn(now));
    co_await record(run, news);
}

/// Recognizes the regions, also if one of them fails.
Task<RegionOcr::Scene> RegionOcr::recognize(Run run) {
    Scene scene;
    for (const CaptureRegion &region : inReadingOrder(profile_->regions)) {
        try {
            const LineFollower::News news = co_await recognizeRegion(run, region);
            if (news != LineFollower::News::None) scene.news[region.id] = news;
        } catch (const std::exception &) { scene.failure = std::current_exception(); }
    }
    co_return scene;
}

/// Recognizes a region on this device. The language model may answer meanwhile, and knows better.
Task<LineFollower::News> RegionOcr::recognizeRegion(Run, CaptureRegion region) {
    using enum LineFollower::News;
    RegionSnapshot &seen = capture_.of(region.id);
    const auto isAnswered = [&] { return seen.isAnswered && isReplaced(region); };
    const bool isStill = seen.text.has_value();
    if (!isStill && !isAnswered()) seen.text = co_await capture_.textIn(region.id);
    if (isAnswered()) co_return None;
    const LineFollower::News news =
        isStill ? seen.lines.wait() : seen.lines.see(*seen.text, seen.time);
    if (seen.lines.isSilence()) seen.heard.clear();  // the same line isn't back, but said again
    co_return mode_ == CaptureMode::once ? AnotherLine : news;
}

/// Somebody may answer the same as the speaker before, or begin alike: うん。 うん、そうだね。 Then
/// only the name tells, which is in another region. But where another text has already `replaced`
/// the line while the name still stands, it was fading, and belongs to the speaker before.
void RegionOcr::giveToSpeakers(
    QMap<QString, LineFollower::News> &news, const QSet<QString> &replaced) {
    if (mode_ != CaptureMode::live) return;
    QList<CaptureRegion> otherNames;
    for (const CaptureRegion &region : inReadingOrder(profile_->regions)) {
        RegionSnapshot &seen = capture_.of(region.id);
        const QString before = latest_.value(region.id).text;
        const auto speaker = std::ranges::find_if(
            otherNames, [&](const CaptureRegion &name) { return isNameOf(name, region); });
        const bool wasFading = speaker != otherNames.end() && replaced.contains(region.id) &&
            !replaced.contains(speaker->id);
        if (speaker != otherNames.end() && !before.isEmpty() && !wasFading &&
            !isUncovered(region, news.value(region.id)) && seen.lines.startAnotherLine()) {
            news[region.id] = LineFollower::News::AnotherLine;
            seen.at = std::ranges::max(seen.at, capture_.of(speaker->id).at, {}, &DateTime::moment);
        }
        const QString now = seen.lines.line();
        if (news.value(region.id) == LineFollower::News::AnotherLine && mayBeName(before) &&
            mayBeName(now) && !isSameText(before, now))
            otherNames += region;
    }
}

/// While the game's log covers the lines, they count as hidden.
void RegionOcr::hideBelowLog(QMap<QString, LineFollower::News> &news) {
    using enum LineFollower::News;
    const auto isCovering = [&](const QString &region) {
        const bool isReplaced =
            news[region] == AnotherLine || (news[region] == SameLine && !latest_.contains(region));
        return isReplaced && log_.history().isLog(capture_.of(region).lines.line());
    };
    if (mode_ != CaptureMode::live || std::ranges::none_of(news.keys(), isCovering)) return;
    for (auto &&[region, what] : news.asKeyValueRange()) {
        what = Hidden;
        capture_.of(region).lines.forget();
    }
}

/// Records what is new in the regions.
Task<> RegionOcr::record(Run run, QMap<QString, LineFollower::News> news) {
    hideBelowLog(news);
    // first, since the next speaker may already be there, who may say the same
    for (const auto &[region, what] : news.asKeyValueRange())
        if (what == LineFollower::News::Hidden) hide(region);
    for (const CaptureRegion &region : inReadingOrder(profile_->regions))
        if (news.contains(region.id)) co_await recordRegion(run, region, news[region.id]);
}

Task<> RegionOcr::recordRegion(Run, CaptureRegion region, LineFollower::News news) {
    using enum LineFollower::News;
    RegionSnapshot &seen = capture_.of(region.id);
    const auto isAnswered = [&] { return seen.isAnswered && isReplaced(region); };
    const bool wasAnswered = isAnswered();
    if (!seen.text && !wasAnswered) co_return;  // captured again since
    const QString line = wasAnswered ? latest_.value(region.id).text
        : mode_ == CaptureMode::live ? seen.lines.line()
                                     : seen.text->text();
    if (news == Hidden || gameOcrTextIdentity(line).isEmpty()) {
        hide(region.id);
        co_return;
    }
    const bool isBetterKnown = news == SameLine && seen.line.source == CaptureMode::ai &&
        line.size() <= seen.line.text.size();
    const OcrObservation *known =
        isUncovered(region, news) ? log_.history().lastLineWith(region.id, line) : nullptr;
    if (known) {
        seen.line = *known;
        co_await takeBackMenu(region);
    } else if (!isBetterKnown && !isBack(region.id, line)) {
        const bool isAgain = news == SameLine && latest_.contains(region.id);
        const OcrObservation saved = co_await saveLine(region, line, mode_, isAgain);
        if (isAnswered() && !wasAnswered) co_return;
        seen.line = saved;
        if (!seen.lines.isCovering()) seen.covering.clear();
        else seen.covering += saved;
    }
    seen.heard = line;
    latest_[region.id] = seen.line;
}

/// Removes what a menu has shown above a line, also in the place of the speaker's name. Notices and
/// questions that are sentences stay.
Task<> RegionOcr::takeBackMenu(CaptureRegion region) {
    static const QString ends = "。．.！!？?」』♪…";
    RegionSnapshot &seen = capture_.of(region.id);
    const auto above = std::ranges::find_if(seen.covering,
        [&](const OcrObservation &line) { return line.at.moment() > seen.line.at.moment(); });
    QList<OcrObservation> menu(above, seen.covering.end());
    seen.covering.erase(above, seen.covering.end());
    menu.removeIf([](const OcrObservation &line) { return ends.contains(line.text.right(1)); });
    if (menu.isEmpty()) co_return;
    const auto opened = menu.first().at.moment(), closed = seen.at.moment();
    QHash<QString, QString> names;  // before, by region
    for (const OcrObservation &line : log_.history().observations) {
        const auto place = std::ranges::find(profile_->regions, line.regionId, &CaptureRegion::id);
        if (line.runId != runId_ || place == profile_->regions.end() || place->id == region.id ||
            !isNameOf(*place, region))
            continue;
        if (line.at.moment() < opened) names[place->id] = line.text;
        else if (line.at.moment() < closed || isSameText(names[place->id], line.text)) menu += line;
    }
    for (const OcrObservation &line : menu) co_await log_.takeBack(line);
}

bool RegionOcr::hide(const QString &regionId) {
    if (!latest_.remove(regionId)) return false;
    capture_.of(regionId).hiddenAfter = log_.history().lastLineId();
    return true;
}

/// Whether a hidden line is visible again, and nothing was said meanwhile. Players hide the text to
/// see the picture behind it.
bool RegionOcr::isBack(const QString &regionId, const QString &line) const {
    const RegionSnapshot &seen = *capture_.find(regionId);
    return !latest_.contains(regionId) && isSameText(line, seen.heard) &&
        seen.hiddenAfter == log_.history().lastLineId();
}

/// Whether a menu was closed that has covered the line. A name is recorded again, since what was
/// read in the menu doesn't belong to it.
bool RegionOcr::isUncovered(const CaptureRegion &region, LineFollower::News news) const {
    const LineFollower &lines = capture_.find(region.id)->lines;
    const bool isName = mayBeName(lines.line()) &&
        std::ranges::any_of(profile_->regions, [&](const CaptureRegion &line) {
            return line.id != region.id && isNameOf(region, line);
        });
    return !isName && news == LineFollower::News::AnotherLine && lines.isUncovered();
}

Task<OcrObservation> RegionOcr::saveLine(
    const CaptureRegion &region, const QString &text, CaptureMode source, bool isAgain) {
    const RegionSnapshot &seen = capture_.of(region.id);
    return log_.save(
        {.id = newGameProfileId() + '-' + region.id,
            .runId = runId_,
            .regionId = region.id,
            .regionLabel = region.label,
            .text = text,
            .source = source,
            .frameKey = seen.key + seen.lines.place(),
            .at = isAgain ? seen.line.at : seen.at,
            .isNew = log_.history().isNew(region.id, text),
            .replacesLast = source == CaptureMode::live ? std::optional(isAgain) : std::nullopt},
        text.isEmpty() ? QByteArray() : seen.file);
}

/// Sends the image of a region to the language model once it has stopped changing, since games
/// often display text character by character. Doesn't delay the recognition: a response may take
/// minutes.
Task<> RegionOcr::askIfWorthIt(Run, CaptureRegion region) {
    RegionSnapshot &seen = capture_.of(region.id);
    if (!byAssistant_ && !assistant_.canReadAutomatically(region)) co_return;
    if (mode_ == CaptureMode::live && seen.isUnconfirmed()) co_return;
    const OcrObservation line = latest_.value(region.id);
    const bool isNew = seen.pictures.isNew(seen.picture) || mode_ == CaptureMode::once;
    if (!isNew && (isReplaced(region) || !assistant_.known(line))) co_return;
    if (isReplaced(region)) {
        const RegionSnapshot asked = seen;
        const OcrObservation anchor = co_await saveLine(region, {}, CaptureMode::ai);
        const QByteArray file = co_await imageOfLine(*this, asked.lines, asked.picture, asked.file);
        publishAfter(replace(questions_.running(), anchor, asked, file, true)).detach();
    } else if ((line.isNew || assistant_.known(line)) &&
        !log_.history().attempts.contains(line.id)) {
        improve(questions_.running(), line,
            co_await imageOfLine(*this, seen.lines, seen.picture, seen.file))
            .detach();
    }
}

/// Adds the text of the language model to a line.
Task<> RegionOcr::improve(Run, OcrObservation line, QByteArray file) {
    capture_.of(line.regionId).improved = line.id;
    const auto text = co_await assistant_.read(line, file, true);
    RegionSnapshot &seen = capture_.of(line.regionId);
    if (seen.improved == line.id) seen.improved.clear();
    const bool stands = shown_.value(line.regionId).id == line.id;
    publish(text && stands && !seen.isEdited);
}

/// Replaces the line of a region by the one that the language model finds in its image. A late
/// result only goes to the history. Returns whether the line is to be shown.
Task<bool> RegionOcr::replace(
    Run, OcrObservation line, RegionSnapshot asked, QByteArray file, bool automatic) {
    const QString region = line.regionId;
    bool isNews = false;
    try {
        // what was recorded for the same image
        const bool isRecorded = asked.isAnswered || (asked.text && !asked.isUnconfirmed());
        const OcrObservation read = isRecorded ? latest_.value(region) : OcrObservation();
        capture_.of(region).improved = read.id;
        const auto text = co_await assistant_.read(line, file, automatic);
        RegionSnapshot &seen = capture_.of(region);
        if (seen.improved == read.id) seen.improved.clear();
        const bool isSame = isNearlySame(asked.picture, seen.picture);
        const auto isCurrent = [&](const QMap<QString, OcrObservation> &lines) {
            return isSame || (!read.id.isEmpty() && lines.value(region).at == read.at);
        };
        const bool stands = isCurrent(shown_);
        if (text && isSame) seen.isAnswered = true;
        if (text && gameOcrTextIdentity(*text).isEmpty()) {
            isNews = isSame && hide(region);
            if (isNews) shown_.remove(region);
        } else if (text) {
            line.text = *text;
            line.isNew = log_.history().isNew(region, *text);
            if (!read.id.isEmpty()) line.at = read.at;
            if (isSameText(*text, read.text)) line = read;
            else if (isSame && isBack(region, *text)) line = seen.line;
            else line = co_await log_.save(line, asked.file);
            isNews = stands && !seen.isEdited;
            if (isCurrent(latest_)) latest_[region] = seen.line = line;
            if (stands) shown_[region] = line;
        }
    } catch (const std::exception &) { code_ = profileCodeOf(std::current_exception()); }
    co_return isNews;
}

/// The result replaces edits by the learner.
void RegionOcr::readWithAssistant(const QList<CaptureRegion> &regions) {
    vocabulary_.textFilter().yield();
    capture_.setEdited(false);
    readAllWithAssistant(questions_.running(), regions).detach();
}

/// Captures all regions at once, since the next line may be there before the first answer, and
/// publishes them together.
Task<> RegionOcr::readAllWithAssistant(Run run, QList<CaptureRegion> regions) {
    const bool alone = !running_;
    if (alone) runId_ = newGameProfileId(), code_.clear(), capture_.forgetWindow();
    const QString runId = runId_;
    try {
        if (alone) {
            co_await log_.begin(runId, CaptureMode::once, *profile_);
            capture_.take(co_await capture_.look(run, profile_->target, profile_->regions));
            for (const CaptureRegion &region : regions)
                capture_.of(region.id).lines = {};  // of the last run
        } else {  // so that the result replaces what this device reads in the current scene
            awaitsScene_ = true;
            co_await until(
                *this, &RegionOcr::changed, [this] { return !awaitsScene_ || !running_; });
        }
        QList<Task<bool>> answers;
        for (const CaptureRegion &region : regions) answers += askNow(run, region);
        bool isNews = false;
        for (const Task<bool> &answer : answers) isNews |= co_await answer;
        if (alone && isNews)  // the speaker of the last run may be gone
            shown_.removeIf([this](const auto &line) { return !isRead(line.key()); });
        const auto isEdited = [this](
                                  const auto &region) { return capture_.of(region.id).isEdited; };
        publish(isNews && std::ranges::none_of(regions, isEdited));
    } catch (const std::exception &) { code_ = profileCodeOf(std::current_exception()); }
    if (alone) co_await close(runId);
    emit changed();
}

Task<bool> RegionOcr::askNow(Run run, CaptureRegion region) {
    const RegionSnapshot asked = capture_.of(region.id);
    capture_.of(region.id).pictures.know(asked.picture);
    const OcrObservation anchor = co_await saveLine(region, {}, CaptureMode::ai);
    const QByteArray file = co_await imageOfLine(*this, asked.lines, asked.picture, asked.file);
    co_return co_await replace(run, anchor, asked, file, false);
}

/// Whether there is only the name of a speaker, whose line has no words: ……。
bool RegionOcr::isSilent() const {
    if (shown_.size() != 1 || !mayBeName(shown_.first().text)) return false;
    const auto name = std::ranges::find(profile_->regions, shown_.firstKey(), &CaptureRegion::id);
    return std::ranges::any_of(profile_->regions, [&](const CaptureRegion &region) {
        const RegionSnapshot *seen = capture_.find(region.id);
        return region.id != name->id && isNameOf(*name, region) && seen && seen->text &&
            !seen->text->rows.isEmpty();
    });
}

/// Joins the texts of all regions. Where the last row of one would seem to go on in the next one,
/// as in 日 本, there is an empty row between them.
static QString joined(const QStringList &texts) {
    QString scene = texts.first();
    for (const QString &text : texts.sliced(1)) {
        const QString apart = joinWrappedRows(scene) + '\n' + joinWrappedRows(text);
        scene += joinWrappedRows(scene + '\n' + text) == apart ? "\n" : "\n\n";
        scene += text;
    }
    return scene;
}

void RegionOcr::publish(bool isNews) {
    vocabulary_.translation().setTextAppearing(isTextIncomplete());
    emit changed();
    if (!isNews) return;
    QStringList texts;
    for (const CaptureRegion &region : profile_->regions) {
        const OcrObservation line = shown_.value(region.id);
        const QString aiText = log_.history().attempts.value(line.id).text;
        if (!line.id.isEmpty()) texts += aiText.isEmpty() ? line.text : aiText;
    }
    // keep the words while the game shows no text
    if (!texts.isEmpty() && !isSilent()) vocabulary_.textFilter().takeFromProfile(joined(texts));
}
