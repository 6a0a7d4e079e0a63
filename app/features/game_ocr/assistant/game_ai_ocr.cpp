/*
 * Reads the text of a game's screen with the learner's language model, once or in a loop. watch()
 * captures pictures, and look() gives each to the host's recognition and, once it has come to
 * rest, to readNew(), which asks the model. seen_, readHere_ and answered_ are the pictures that
 * the screen shows, that the host has read and that the shown answer belongs to. asked_ exists
 * while a request is under way, and resetting it gives the request up.
 */
#include "game_ai_ocr.h"
#include "core/background.h"
#include "core/japanese.h"
#include "core/waiting.h"
#include "features/ai/setup/ai_setup.h"
#include "session.h"

using namespace std::chrono_literals;

static const QString paused = "ai:paused";

GameAiOcr::GameAiOcr(Session &session)
    : setup_(session.service<AiSetup>()),
      bridge_(session.service<GameOcrBridge>()),
      assistant_(session) {
    connect(&setup_, &AiSetup::changed, this, &GameAiOcr::check);
    connect(&bridge_, &GameOcrBridge::stateChanged, this, [this](const GameOcrState &state) {
        // Only a request that would improve an existing text is given up; one without any text yet
        // goes on.
        if (!state.running && !running_ && hasAnswer_) asked_.reset();
    });
    connect(&assistant_, &GameAiOcrRecognizer::resumed, this, [this] {
        readAnew();
        if (code_ == paused) code_.clear();
        emit changed();
    });
}

/// Stops if the selected model or API key has changed, since the learner enabled it for the
/// previous one.
void GameAiOcr::check() {
    if ((!on_ && !isRecognizing()) || reader_ == setup_.usablePictureModel()) return;
    // Needed before setOn(), which returns early if only a single reading was under way.
    stop();
    setOn(false);
}

void GameAiOcr::setOn(bool on) {
    const QString reader = setup_.usablePictureModel();
    if (on == on_ || (on && reader.isEmpty())) return;
    stop();
    on_ = on;
    reader_ = reader;
    // Another model may read the same pictures differently.
    answers_.clear();
    answered_ = {};
    publishState();
}

void GameAiOcr::start() {
    if (!on_ || running_) return;
    running_ = true;
    code_.clear();
    readAnew();
    lines_ = {};
    heard_.clear();
    readHere_ = {};
    publishState();
    watch(runs_.start()).detach();
}

/// The current picture counts as new, unless its answer is known.
void GameAiOcr::readAnew() {
    news_ = {};
    news_.know(answered_);
}

void GameAiOcr::stop() {
    runs_.cancel();
    asked_.reset();
    if (std::exchange(running_, false)) emit textAppearing(false);
    code_.clear();
    publishState();
}

void GameAiOcr::hold(bool holding) {
    holding_ = holding;
    // A late answer would interfere with the editing. A request without any text yet goes on.
    if (holding && hasAnswer_) asked_.reset();
}

bool GameAiOcr::isToRead(const GameOcrResult &result) const {
    return on_ && !running_ && !assistant_.isPaused() && bridge_.state.running &&
        result.source == "screen" && std::ranges::any_of(result.text, isJapanese);
}

static QString codeOf(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const ChannelFailure &refusal) {
        // Codes of the host stay as they are, while those of the model get a prefix: "cancelled"
        // becomes "ai:cancelled", which report() recognizes.
        return refusal.what();
    } catch (const GameAiOcrFailure &refusal) {
        return QString("ai:") + refusal.what();
    } catch (const std::exception &) { return "ai:unavailable"; }
}

static Task<QImage> decoded(QByteArray png) {
    return inBackground(
        [png] { return QImage::fromData(png).convertToFormat(QImage::Format_RGB32); });
}

Task<> GameAiOcr::watch(Run run) {
    // A missing region joins these only after the first picture, so at the start it still ends the
    // loop.
    QStringList passing{"ocr_busy", "game_missing"};  // the host reports these itself
    for (bool isFirst = true;; isFirst = false) {
        // Created before the work and awaited after it, so that the work counts towards the
        // interval.
        const auto next = pause(*this, 500ms);
        try {
            const QByteArray now = co_await picture(true);
            seen_ = co_await decoded(now);
            passing += "region_required";  // until the screen has its previous size again
            if (!holding_) co_await look(run, now, isFirst);
        } catch (const ChannelFailure &refusal) {
            if (!passing.contains(refusal.what())) co_return fail(std::current_exception());
            emit textAppearing(isRecognizing());
        }
        co_await next;
    }
}

/// The host reads each image, which is free and fast, so that the text belongs to what the game
/// shows. The language model gets those that have stopped changing.
Task<> GameAiOcr::look(Run run, QByteArray now, bool isFirst) {
    // While the answered picture stands, the host isn't asked. After a start, the known answer is
    // sent again.
    if (!isNearlySame(seen_, answered_)) co_await readLocally(run, now);
    else if (isFirst) emit read(answer_);
    // Detached, so that the loop keeps watching during the request.
    if (news_.isNew(seen_)) readNew(run, now, seen_).detach();
    const int looksUntilAsked = 3;  // since the picture must rest
    // New text sets the count to 0 in readLocally(). The looks then count 1 and 2, which are
    // awaited, and at 3 only a running request keeps the text awaited. The count rests while a
    // line is appearing.
    const bool isAwaited = lines_.isAppearing() || ++looks_ < looksUntilAsked || isRecognizing();
    emit textAppearing(isAwaited && !isNearlySame(seen_, answered_));
}

/// Keeps the better text of the language model while its line stands before a moving background.
Task<> GameAiOcr::readLocally(Run, QByteArray now) {
    using enum LineFollower::News;
    LineFollower::News news = None;
    const auto at = std::chrono::steady_clock::now();  // the recognition may take long
    // The host would read an identical picture the same way, so only the time is passed on.
    if (seen_ == readHere_) {
        news = lines_.wait(at);
    } else {
        const QImage picture = seen_;
        try {
            SeenText text = co_await host_.textIn(now);
            // Set only after a success, so a failed picture is tried again.
            text.picture = readHere_ = picture;
            news = lines_.see(text, at);
        } catch (const std::exception &) { co_return; }  // the language model reads it
    }
    if (news == None || news == Hidden) co_return;
    heard_ = lines_.line();
    if (std::ranges::none_of(heard_, isJapanese)) co_return;
    // If the model's answer has 12 characters, the same line with 10 from the host keeps it, but
    // one with 14 has grown and replaces it.
    const bool isBetterKnown =
        !answered_.isNull() && news == SameLine && heard_.size() <= answer_.size();
    if (isBetterKnown) co_return;
    answered_ = {};
    looks_ = 0;
    emit textAppearing(true);  // not to be translated before the language model has answered
    emit read(heard_);
}

/// Asks only once about the same image, and never about lines that are gone, nor shows them.
Task<> GameAiOcr::readNew(Run, QByteArray picture, QImage asked) {
    // Copied before any waiting, since heard_ moves on with the screen.
    const QString heard = heard_;
    const auto stands = [&] {
        return isNearlySame(asked, seen_) || (!heard.isEmpty() && heard == heard_);
    };
    try {
        const auto isKnown = [&] { return answers_.contains(picture); };
        // Waits for a running request, because ask() would replace it. That request may also bring
        // the answer for this very picture.
        co_await until(*this, &GameAiOcr::changed, [&] { return isKnown() || !isRecognizing(); });
        // Checked after the wait, during which the line may have gone.
        if (!isKnown() && stands() && !assistant_.isPaused())
            co_await ask(
                picture, co_await imageOfLine(*this, lines_, asked, picture), !heard.isEmpty());
        // Null if nothing was asked or the cache has dropped it. The cache owns the text, so it is
        // copied below before any signal is sent.
        const QString *answer = answers_.object(picture);
        const bool isShown = asked == answered_;  // its image came back before the answer
        if (!answer || !stands() || isShown) co_return;
        known_ = picture;
        answered_ = asked;
        answer_ = *answer;
        emit textAppearing(false);
        if (std::ranges::any_of(answer_, isJapanese)) emit read(answer_);
    } catch (const std::exception &failure) { report(failure); }
}

/// The next line is sent again, unless that would fail too.
void GameAiOcr::report(const std::exception &failure) {
    if (isPermanent(failure)) return fail(std::current_exception());
    // Takes the exception being handled, not the parameter, so this must be called from a catch
    // block.
    const QString code = codeOf(std::current_exception());
    if (code != "ai:cancelled") code_ = assistant_.isPaused() ? paused : code;
    emit changed();
}

void GameAiOcr::readOnce(bool fresh) {
    // Remembered even when turned off, so that check() notices a change of model during the
    // request.
    reader_ = setup_.usablePictureModel();
    readOne(runs_.start(), fresh).detach();
}

Task<> GameAiOcr::readOne(Run, bool fresh) {
    // This run has taken the place of the loop, which is started again at the end.
    const bool goesOn = running_;
    try {
        const QByteArray now = co_await picture(fresh);
        const QImage asked = co_await decoded(now);
        // Keeps the loop from asking about the same picture again.
        news_.know(asked);
        const QString text = co_await ask(now,
            goesOn && isNearlySame(asked, seen_) ? co_await imageOfLine(*this, lines_, asked, now)
                                                 : now);
        answer_ = text;
        answered_ = asked;
        emit read(answer_);
    } catch (const std::exception &failure) {
        // Without the loop any failure is shown. With it, a refusal by the host is left to the
        // loop, which captures again anyway.
        if (!goesOn) fail(std::current_exception());
        else if (!dynamic_cast<const ChannelFailure *>(&failure)) report(failure);
    }
    // The loop may have been stopped while this was waiting.
    if (goesOn && running_) watch(runs_.start()).detach();
}

Task<QString> GameAiOcr::readBetter(Run, GameOcrResult result) {
    try {
        const QByteArray now = co_await picture(false);
        const QString text = co_await ask(now, now, true);
        if (std::ranges::any_of(text, isJapanese)) co_return text;
    } catch (const std::exception &failure) {
        // Comes before report(), since turning off clears the code that report() sets.
        if (isPermanent(failure)) setOn(false);
        report(failure);
    }
    co_return result.text;
}

Task<bool> GameAiOcr::hasRead(int sequence) {
    try {
        co_return known_ ==
            (co_await bridge_.ask("imageForSequence", {{"sequence", sequence}})).toByteArray();
    } catch (const ChannelFailure &) { co_return false; }
}

Task<QString> GameAiOcr::ask(QByteArray picture, QByteArray line, bool hasAnswer) {
    hasAnswer_ = hasAnswer;
    asked_ = std::make_unique<ScopedStopSource>();
    // Serves only to compare: after the wait, asked_ may be gone or belong to a newer request,
    // which must not be reset.
    const ScopedStopSource *asked = asked_.get();
    code_.clear();
    emit changed();
    std::exception_ptr failure;
    QString text;
    try {
        text = co_await assistant_.recognize(line, asked->get_token());
        known_ = picture;
        // Stored under the whole picture even if only its line was sent, since readNew() looks it
        // up by picture.
        answers_.insert(picture, new QString(text));
    } catch (const std::exception &) { failure = std::current_exception(); }
    if (asked_.get() == asked) asked_.reset();
    // Sent after a failure too, since readNew() waits for this signal.
    emit changed();
    if (failure) std::rethrow_exception(failure);
    co_return text;
}

Task<QByteArray> GameAiOcr::picture(bool fresh) {
    const QVariant file = fresh
        ? co_await bridge_.ask("captureImage")
        : co_await bridge_.ask("imageForSequence", {{"sequence", bridge_.result.sequence}});
    if (file.toByteArray().isEmpty()) throw ChannelFailure("ocr_image_unavailable");
    co_return file.toByteArray();
}

void GameAiOcr::fail(std::exception_ptr failure) {
    // Comes first, since it clears the code.
    stop();
    code_ = codeOf(failure);
    emit changed();
}

void GameAiOcr::publishState() {
    bridge_.configureLiveAi(on_, running_);
    emit changed();
}
