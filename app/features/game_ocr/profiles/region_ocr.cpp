#include "region_ocr.h"
#include "core/waiting.h"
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
      log_(log),
      assistant_(assistant),
      capture_(host) {
    connect(&answers_, &RegionAnswers::arrived, this, &RegionOcr::publish);
    connect(&answers_, &RegionAnswers::failed, this, [this](const QString &code) { code_ = code; });
    connect(&vocabulary_.textFilter(), &GameTextFilter::preferred, this,
        [this] { capture_.setEdited(true); });
}

RegionOcr::~RegionOcr() {
    if (running_) log_.end(run_.id).detach();
}

void RegionOcr::choose(const std::optional<CaptureProfile> &profile) {
    stop();
    run_.profile = profile.value_or(CaptureProfile());
    capture_.forget();
    lines_.clear();
    code_.clear();
}

void RegionOcr::start(CaptureMode mode) {
    answers_.cancel();
    running_ = true;
    run_.isByAssistant = vocabulary_.assistant().isOn();
    run_.id = newGameProfileId();
    run_.mode = mode;
    capture_.forget();
    code_.clear();
    lines_.clear();
    read(runs_.start()).detach();
    emit changed();
}

void RegionOcr::stop() {
    answers_.cancel();
    if (running_) end({});
    else vocabulary_.translation().setTextAppearing(false);
}

void RegionOcr::end(const QString &code) {
    runs_.cancel();
    if (run_.mode == CaptureMode::live) assistant_.stop();
    running_ = false;
    code_ = code;
    close(run_.id).detach();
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
    const bool isMissed = running_ && !run_.isByAssistant &&
        std::ranges::any_of(run_.profile.regions, [&](const CaptureRegion &region) {
            return region.usesAi() && !assistant_.canReadAutomatically(region);
        });
    return isMissed ? "aiUnavailable" : "";
}

/// Whether the current text is still appearing, perhaps after its speaker's name, or being
/// improved.
bool RegionOcr::isTextIncomplete() const {
    const bool isSeen = running_ && !capture_.isInterrupted();
    if (isSeen && isNamed_) return true;
    return std::ranges::any_of(run_.profile.regions, [&](const CaptureRegion &region) {
        const RegionSnapshot *seen = capture_.find(region.id);
        return seen && !seen->isAnswered &&
            ((isSeen && seen->lines.isAppearing()) ||
                (assistant_.isAsking() && !seen->improved.isEmpty() &&
                    seen->improved == lines_.shown.value(region.id).id));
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
        co_await log_.begin(run_.id, run_.mode, run_.profile);
    } catch (const std::exception &) { code = profileCodeOf(std::current_exception()); }
    const auto interval = run_.isByAssistant ? 500ms : 750ms;
    auto time = 0ms;  // until the next capture
    bool isLoaded = run_.mode == CaptureMode::once;
    while (mayPass(code)) {
        code.clear();
        try {
            if (std::exchange(isLoaded, true)) co_await awaitChange(run, time);
            else co_await readWhatStoodWhileLoading(run);
            time = interval;
            co_await readScene(run);
        } catch (const std::exception &) {
            code = profileCodeOf(std::current_exception());
            time = 0ms;
            awaitsScene_ = false;
            publish(false);
        }
        if (std::exchange(code_, code) != code) emit changed();
        if (run_.mode == CaptureMode::once) break;
        if (!code.isEmpty() && mayPass(code)) co_await pause(*this, interval);
    }
    end(code);
}

/// A short text needs a second recognition to count. This is done at once: it may soon be gone, and
/// is published together with its speaker, who would otherwise get the line before.
Task<> RegionOcr::readScene(Run run) {
    if (run_.isByAssistant &&
        !(vocabulary_.assistant().isOn() && assistant_.canReadAutomatically()))
        throw GameProfileFailure("aiUnavailable");
    Scene scene = co_await recognize(run);
    const int most = 5;
    for (int repeats = 0; repeats < (scene.news.isEmpty() ? 1 : most); ++repeats) {
        if (!capture_.isUnconfirmed() || capture_.isInterrupted()) break;
        co_await pause(*this, 100ms);
        scene = co_await lookAgain(run, scene);
    }
    if (capture_.isInterrupted()) countUnconfirmed(scene.news);
    const RegionLines::News news = co_await lines_.record(run, scene.news);
    for (const CaptureRegion &region : QList(run_.profile.regions))
        co_await answers_.askIfWorthIt(run, region);
    isNamed_ = std::ranges::any_of(
        news.keys(), [this](const QString &id) { return mayBeName(lines_.latest.value(id).text); });
    lines_.shown = lines_.latest;
    awaitsScene_ = false;
    publish(!news.isEmpty());
    if (scene.failure) std::rethrow_exception(scene.failure);
}

/// Captures and recognizes the regions again. What has gone meanwhile is recorded before.
Task<RegionOcr::Scene> RegionOcr::lookAgain(Run run, Scene scene) {
    try {
        auto now = co_await captureAtRest(run);
        if (run_.mode == CaptureMode::live && !capture_.stands(now))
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
    auto pictures = co_await capture_.look(run, run_.profile.target, run_.profile.regions);
    const int most = 8;
    for (int looks = 0; looks < most && capture_.isGliding(); ++looks) {
        co_await pause(*this, 100ms);
        pictures = co_await capture_.look(run, run_.profile.target, run_.profile.regions);
    }
    co_return pictures;
}

static bool isSame(const QList<RegionPicture> &a, const QList<RegionPicture> &b) {
    return std::ranges::equal(a, b, [](const RegionPicture &one, const RegionPicture &other) {
        return one.key == other.key || isNearlySame(one.picture, other.picture);
    });
}

/// Captures the regions for the first time. Loading the recognition may take longer than a line is
/// shown: reads afterwards what has stood there meanwhile.
Task<> RegionOcr::readWhatStoodWhileLoading(Run run) {
    const Task<> loading = capture_.prepare();
    QList<QList<RegionPicture>> scenes{co_await captureAtRest(run)};
    for (auto last = scenes[0]; !co_await waitWithTimeout(*this, 150ms, loading);) {
        const auto now = co_await captureAtRest(run);
        if (isSame(now, std::exchange(last, now)) && !isSame(now, scenes.last())) scenes += now;
    }
    for (qsizetype next = 1; next < scenes.size(); ++next) {
        capture_.take(scenes[next - 1]);
        const Scene past = co_await recognize(run);
        co_await recordPast(run, past.news, scenes[next]);
    }
    capture_.take(scenes.last());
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

/// Short texts count at once if they can't be seen again.
void RegionOcr::countUnconfirmed(RegionLines::News &news) {
    for (const CaptureRegion &region : run_.profile.regions) {
        if (!capture_.of(region.id).isUnconfirmed()) continue;
        const LineFollower::News late = capture_.of(region.id).lines.leave();
        if (late != LineFollower::News::None) news[region.id] = late;
    }
}

/// Records what has gone in `now`.
Task<> RegionOcr::recordPast(Run run, RegionLines::News news, QList<RegionPicture> now) {
    countUnconfirmed(news);
    co_await lines_.record(run, news, capture_.replacedIn(now));
}

/// Recognizes the regions, also if one of them fails.
Task<RegionOcr::Scene> RegionOcr::recognize(Run run) {
    Scene scene;
    for (const CaptureRegion &region : inReadingOrder(run_.profile.regions)) {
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
    const auto isAnswered = [&] { return seen.isAnswered && run_.isReplaced(region); };
    const bool isStill = seen.text.has_value();
    if (!isStill && !isAnswered()) seen.text = co_await capture_.textIn(region.id);
    if (isAnswered()) co_return None;
    const LineFollower::News news =
        isStill ? seen.lines.wait() : seen.lines.see(*seen.text, seen.time);
    if (seen.lines.isSilence()) seen.heard.clear();  // the same line isn't back, but said again
    co_return run_.mode == CaptureMode::once ? AnotherLine : news;
}

/// The result replaces edits by the learner.
void RegionOcr::readWithAssistant(const QList<CaptureRegion> &regions) {
    vocabulary_.textFilter().yield();
    capture_.setEdited(false);
    readAllWithAssistant(answers_.questions(), regions).detach();
}

/// Captures all regions at once, since the next line may be there before the first answer, and
/// publishes them together.
Task<> RegionOcr::readAllWithAssistant(Run run, QList<CaptureRegion> regions) {
    const bool alone = !running_;
    if (alone) run_.id = newGameProfileId(), code_.clear(), capture_.forgetWindow();
    const QString runId = run_.id;
    try {
        if (alone) {
            co_await log_.begin(runId, CaptureMode::once, run_.profile);
            capture_.take(co_await capture_.look(run, run_.profile.target, run_.profile.regions));
            for (const CaptureRegion &region : regions)
                capture_.of(region.id).lines = {};  // of the last run
        } else {  // so that the result replaces what this device reads in the current scene
            awaitsScene_ = true;
            co_await until(
                *this, &RegionOcr::changed, [this] { return !awaitsScene_ || !running_; });
        }
        QList<Task<bool>> answers;
        for (const CaptureRegion &region : regions) answers += answers_.askNow(run, region);
        bool isNews = false;
        for (const Task<bool> &answer : answers) isNews |= co_await answer;
        if (alone && isNews)  // the speaker of the last run may be gone
            lines_.shown.removeIf([this](const auto &line) { return !isRead(line.key()); });
        const auto isEdited = [this](
                                  const auto &region) { return capture_.of(region.id).isEdited; };
        publish(isNews && std::ranges::none_of(regions, isEdited));
    } catch (const std::exception &) { code_ = profileCodeOf(std::current_exception()); }
    if (alone) co_await close(runId);
    emit changed();
}

void RegionOcr::publish(bool isNews) {
    vocabulary_.translation().setTextAppearing(isTextIncomplete());
    emit changed();
    const QString scene = isNews ? lines_.scene() : QString();
    // keep the words while the game shows no text
    if (!scene.isEmpty()) vocabulary_.textFilter().takeFromProfile(scene);
}
