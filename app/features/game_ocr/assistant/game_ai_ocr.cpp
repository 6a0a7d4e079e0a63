#include "game_ai_ocr.h"
#include "core/background.h"
#include "core/japanese.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/keys/byok_key_storage.h"
#include "session.h"

using namespace std::chrono_literals;

GameAiOcr::GameAiOcr(Session &session)
    : session_(session), bridge_(session.service<GameOcrBridge>()), assistant_(session) {
    connect(&session.service<AiChatSettings>(), &AiChatSettings::changed, this, &GameAiOcr::check);
    connect(&session.service<ByokKeyStorage>(), &ByokKeyStorage::changed, this, &GameAiOcr::check);
    connect(&bridge_, &GameOcrBridge::stateChanged, this, [this](const GameOcrState &state) {
        if (!state.running && hasAnswer_) asked_.reset();
    });
}

QString GameAiOcr::reader() const {
    auto &settings = session_.service<AiChatSettings>();
    const AiProvider provider = settings.provider.value();
    if (!settings.useAi() || !settings.consentedToAny(provider)) return {};
    const StoredKey key = session_.service<ByokKeyStorage>().stored(provider);
    return key.state == StoredKey::There ? wireName(smallModel(provider)) + key.masked : QString();
}

/// Stops if the selected model or API key has changed, since the learner enabled it for the
/// previous one.
void GameAiOcr::check() {
    if ((!on_ && !isRecognizing()) || reader_ == reader()) return;
    stop();
    setOn(false);
}

void GameAiOcr::setOn(bool on) {
    if (on == on_ || (on && !isPossible())) return;
    stop();
    on_ = on;
    reader_ = reader();
    answers_.clear();
    publishState();
}

void GameAiOcr::start() {
    if (!on_ || running_) return;
    running_ = true;
    code_.clear();
    news_ = {};
    lines_ = {};
    publishState();
    watch(runs_.start()).detach();
}

void GameAiOcr::stop() {
    runs_.cancel();
    asked_.reset();
    running_ = false;
    code_.clear();
    publishState();
}

void GameAiOcr::hold(bool holding) {
    holding_ = holding;
    if (holding && hasAnswer_) asked_.reset();
}

bool GameAiOcr::isToRead(const GameOcrResult &result) const {
    return on_ && !running_ && bridge_.state.running && result.source == "screen" &&
        std::ranges::any_of(result.text, isJapanese);
}

static QString codeOf(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const ChannelFailure &refusal) {
        return refusal.what();
    } catch (const GameAiOcrFailure &refusal) {
        return QString("ai:") + refusal.what();
    } catch (const std::exception &) { return "ai:unavailable"; }
}

static Task<QImage> decoded(QByteArray png) {
    return inBackground(
        [png] { return QImage::fromData(png).convertToFormat(QImage::Format_RGB32); });
}

/// Sends each image once, and only when it has stopped changing. If it never does, or if the
/// request fails, the host recognizes the text, which is free.
Task<> GameAiOcr::watch(Run) {
    QStringList passing{"ocr_busy", "game_missing"};  // the host reports these itself
    bool isFirst = true;
    bool isUnread = false;  // the last image that was sent
    for (;;) {
        const auto next = pause(*this, 500ms);
        try {
            const QByteArray now = co_await picture(true);
            const QImage seen = co_await decoded(now);
            passing += "region_required";  // until the screen has its previous size again
            QString text;
            if (std::exchange(isFirst, false) && !holding_) text = co_await lastText(seen);
            if (!holding_ && news_.isNew(seen)) {
                isUnread = true;
                text = co_await readNew(now);
                isUnread = false;
            } else if (!holding_ && (isUnread || news_.isAnimated())) {
                text = co_await readLocally();
                isUnread = isUnread && (lines_.isAppearing() || lines_.isUnconfirmed());
            }
            if (std::ranges::any_of(text, isJapanese)) emit read(text);
        } catch (const ChannelFailure &refusal) {
            if (!passing.contains(refusal.what())) co_return fail(std::current_exception());
        } catch (const std::exception &failure) {
            if (isPermanent(failure)) co_return fail(std::current_exception());
            code_ = codeOf(std::current_exception());  // the next line is recognized again
            emit changed();
        }
        co_await next;
    }
}

/// Returns the last text if the game still shows it after a restart, though an icon may blink.
Task<QString> GameAiOcr::lastText(QImage seen) {
    const QString *answer = answers_.object(known_);
    if (!answer) co_return QString();
    const QString text = *answer;
    const QImage last = co_await decoded(known_);
    if (!isNearlySame(last, seen)) co_return QString();
    news_.know(last);
    co_return text;
}

/// Asks only once about the same image.
Task<QString> GameAiOcr::readNew(QByteArray picture) {
    const QString *answer = answers_.object(picture);
    if (!answer) co_return co_await ask(picture);
    known_ = picture;
    co_return *answer;
}

/// Returns a line once it is complete.
Task<QString> GameAiOcr::readLocally() {
    const QString text = (co_await bridge_.ask("captureOnce")).toMap()["text"].toString();
    if (lines_.isNew(text)) hasNews_ = true;
    co_return lines_.isAppearing() || !std::exchange(hasNews_, false) ? QString() : text;
}

void GameAiOcr::readOnce(bool fresh) {
    reader_ = reader();
    readOne(runs_.start(), fresh).detach();
}

Task<> GameAiOcr::readOne(Run, bool fresh) {
    const bool goesOn = running_;
    try {
        const QByteArray now = co_await picture(fresh);
        news_.know(co_await decoded(now));
        emit read(co_await ask(now));
    } catch (const std::exception &) { fail(std::current_exception()); }
    if (goesOn && running_) watch(runs_.start()).detach();
}

Task<QString> GameAiOcr::readBetter(Run, GameOcrResult result) {
    try {
        const QString text = co_await ask(co_await picture(false), true);
        if (std::ranges::any_of(text, isJapanese)) co_return text;
    } catch (const std::exception &failure) {
        const QString code = codeOf(std::current_exception());
        if (isPermanent(failure)) setOn(false);
        if (code != "ai:cancelled") code_ = code;
        emit changed();
    }
    co_return result.text;
}

Task<bool> GameAiOcr::hasRead(int sequence) {
    try {
        co_return known_ ==
            (co_await bridge_.ask("imageForSequence", {{"sequence", sequence}})).toByteArray();
    } catch (const ChannelFailure &) { co_return false; }
}

Task<QString> GameAiOcr::ask(QByteArray picture, bool hasAnswer) {
    hasAnswer_ = hasAnswer;
    asked_ = std::make_unique<ScopedStopSource>();
    const ScopedStopSource *asked = asked_.get();
    code_.clear();
    emit changed();
    std::exception_ptr failure;
    QString text;
    try {
        text = co_await assistant_.recognize(picture, asked->get_token());
        known_ = picture;
        answers_.insert(picture, new QString(text));
    } catch (const std::exception &) { failure = std::current_exception(); }
    if (asked_.get() == asked) asked_.reset();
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
    running_ = false;
    code_ = codeOf(failure);
    publishState();
}

void GameAiOcr::publishState() {
    bridge_.configureLiveAi(on_, running_);
    emit changed();
}
