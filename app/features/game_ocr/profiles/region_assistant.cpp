/*
 * Sends pictures of game text to a language model one at a time and hands each result to the
 * caller that waits for it. read() reuses a logged answer if it may, else makes a Question with a
 * promise, which enqueue() sorts into waiting_ and sendNext() passes to ask(). While asked_ is
 * set, sendNext() does nothing, so ask() must call it again at its end, or the queue would stand
 * still.
 */
#include "region_assistant.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/setup/ai_setup.h"
#include "game_profile_bridge.h"
#include "session.h"

static const QString paused = "paused";

RegionAssistant::RegionAssistant(Session &session, CaptureLog &log)
    : session_(session), log_(log), setup_(session.service<AiSetup>()), assistant_(session) {
    connect(&setup_, &AiSetup::changed, this, &RegionAssistant::check);
    connect(&assistant_, &GameAiOcrRecognizer::resumed, this, [this] {
        // Only the pause is over, so other error codes stay.
        if (code_ == paused) code_.clear();
        sendNext();
        emit changed();
    });
}

bool RegionAssistant::canReadAutomatically() const {
    const QString reader = setup_.usablePictureModel();
    // A rejected model stays barred until another one is usable or reset() is called.
    return !reader.isEmpty() && reader != rejectedBy_;
}

bool RegionAssistant::canReadAutomatically(const CaptureRegion &region) const {
    return region.usesAi() &&
        region.aiProvider == wireName(session_.service<AiChatSettings>().provider.value()) &&
        canReadAutomatically();
}

GameProfileAiAttempt RegionAssistant::attemptFor(const OcrObservation &line, bool automatic) const {
    const AiProvider provider = session_.service<AiChatSettings>().provider.value();
    return {.observationId = line.id,
        .provider = wireName(provider),
        .model = wireName(smallModel(provider)),
        .status = "requested",
        .automatic = automatic};
}

std::optional<GameProfileAiAttempt> RegionAssistant::known(const OcrObservation &line) const {
    return log_.history().cachedAnswer(line.frameKey, line.regionId, attemptFor(line, true).model);
}

Task<std::optional<QString>> RegionAssistant::read(
    OcrObservation line, QByteArray picture, bool automatic) {
    if (const auto answer = automatic ? known(line) : std::nullopt)
        co_return co_await reuse(line, *answer);
    Question question{attemptFor(line, automatic), line, rankOf(line, automatic), picture};
    // destroyed with the question, which must not be stored elsewhere
    const auto answer = question.answer->wait();
    // May settle the question at once, so its answer is awaited through a handle taken before the
    // move.
    enqueue(std::move(question));
    sendNext();
    co_return co_await answer;
}

Task<std::optional<QString>> RegionAssistant::reuse(
    OcrObservation line, GameProfileAiAttempt answer) {
    answer.observationId = line.id;
    co_await note(line.runId, answer, true);
    co_return answer.said();
}

/// Images in which this device has found no text are probably only scenery.
RegionAssistant::Rank RegionAssistant::rankOf(const OcrObservation &line, bool automatic) const {
    // A text cached for these pixels wins over that of the line: if it is empty, the rank is
    // Scenery even if the line has text.
    const auto text = log_.history().cachedText(line.frameKey, line.regionId);
    return !automatic ? Manual : text.value_or(line.text).isEmpty() ? Scenery : Text;
}

auto RegionAssistant::waitingFor(const Question &question) -> QList<Question>::iterator {
    return std::ranges::find_if(waiting_,
        [&](const Question &other) { return other.line.regionId == question.line.regionId; });
}

void RegionAssistant::enqueue(Question question) {
    // Keeps at most one waiting question per region. The one that gives way gets an empty answer,
    // or its caller would wait on.
    if (const auto skipped = waitingFor(question); skipped != waiting_.end()) {
        if (skipped->rank == Manual && question.rank != Manual) return question.answer->set({});
        skipped->attempt.status = "skipped";
        if (skipped->attempt.automatic) note(skipped->line.runId, skipped->attempt).detach();
        skipped->answer->set({});
        waiting_.erase(skipped);
    }
    // Goes behind its equals, since sendNext() takes from the end: with Scenery, Text, Text
    // waiting, a new Text goes to index 3 and is sent first, a new Scenery to index 1.
    waiting_.insert(std::ranges::upper_bound(waiting_, question.rank, {}, &Question::rank),
        std::move(question));
}

void RegionAssistant::sendNext() {
    if (isAsking() || waiting_.isEmpty()) return;
    // Manual ranks highest, so if the last question is automatic, no manual one is waiting.
    if (waiting_.last().attempt.automatic && assistant_.isPaused()) return;
    const Question next = waiting_.takeLast();
    if (!next.attempt.automatic || canReadAutomatically()) return ask(runs_.start(), next).detach();
    next.answer->set({});
    sendNext();
}

Task<> RegionAssistant::ask(Run, Question question) {
    // A copy, so that the question still has the status "requested" if it is queued again below.
    GameProfileAiAttempt attempt = question.attempt;
    asked_ = std::make_unique<ScopedStopSource>();
    reader_ = setup_.usablePictureModel();
    emit changed();
    co_await note(question.line.runId, attempt);
    try {
        attempt.text = co_await assistant_.recognize(question.picture, asked_->get_token());
        attempt.status = attempt.text.isEmpty() ? "empty" : "ok";
        code_.clear();
    } catch (const std::exception &failure) {
        code_ = attempt.status = profileCodeOf(std::current_exception());
        if (isPermanent(failure)) rejectedBy_ = reader_;
    }
    const bool isRepeated = attempt.automatic && assistant_.isPaused() && !attempt.isAnswer();
    if (isRepeated) code_ = paused;
    co_await note(question.line.runId, attempt);
    // The same pixels may have been queued during the request. They share this answer instead of
    // costing another one.
    if (const auto next = waitingFor(question); attempt.isAnswer() && next != waiting_.end() &&
        next->line.frameKey == question.line.frameKey) {
        const Question same = waiting_.takeAt(next - waiting_.begin());
        same.answer->set(co_await reuse(same.line, attempt));
    }
    // Not before the awaits above, during which sendNext() could otherwise start a second request.
    asked_.reset();
    // The queued copy shares the promise, so the caller of read() goes on waiting for the next
    // try. A newer image of the region takes precedence.
    if (isRepeated && waitingFor(question) == waiting_.end()) enqueue(question);
    else question.answer->set(attempt.said());
    sendNext();
    emit changed();
}

Task<> RegionAssistant::note(QString runId, GameProfileAiAttempt attempt, bool reused) {
    try {
        // A failed write only sets the error code, so that ask() goes on.
        co_await log_.append(runId, recordOf(attempt, reused));
    } catch (const std::exception &) { code_ = profileCodeOf(std::current_exception()); }
}

/// Cancels the request if the model or API key has changed, since the learner agreed to the
/// previous one.
void RegionAssistant::check() {
    if (isAsking() && reader_ != setup_.usablePictureModel()) stop();
}

void RegionAssistant::stop() {
    runs_.cancel();
    asked_.reset();
    waiting_.clear();
    emit changed();
}

void RegionAssistant::reset() {
    // Cleared before stop() emits changed().
    code_.clear();
    rejectedBy_.clear();
    stop();
}
