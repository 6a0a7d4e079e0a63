#include "game_translation.h"
#include "core/japanese.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/keys/byok_key_storage.h"
#include "features/game_ocr/words/game_terms.h"
#include "session.h"

GameTranslation::GameTranslation(Session &session) : session_(session), assistant_(session) {
    connect(&session.service<AiChatSettings>(), &AiChatSettings::changed, this,
        &GameTranslation::check);
    connect(&session.service<ByokKeyStorage>(), &ByokKeyStorage::changed, this,
        &GameTranslation::check);
}

/// Identifies the model and API key, or empty if unavailable.
QString GameTranslation::translator() const {
    auto &settings = session_.service<AiChatSettings>();
    const AiModel model = settings.selectedModel();
    if (!settings.useAi() || !settings.consentedTo(model)) return {};
    const StoredKey key = session_.service<ByokKeyStorage>().stored(settings.provider.value());
    return key.state == StoredKey::There ? wireName(model) + key.masked : QString();
}

/// Stops if the selected model or API key has changed, since the learner enabled it for the
/// previous one.
void GameTranslation::check() {
    if (on_ && translator_ != translator()) setOn(false);
}

void GameTranslation::setOn(bool on) {
    if (on == on_ || (on && !isPossible())) return;
    on_ = on;
    translator_ = translator();
    known_.clear();
    ask();
}

void GameTranslation::follow(const QString &text) {
    if (gameOcrTextIdentity(text) == gameOcrTextIdentity(text_)) return;
    text_ = text;
    ask();
}

void GameTranslation::setTextAppearing(bool appearing) {
    const bool isWhole = std::exchange(isTextAppearing_, appearing) && !appearing;
    if (isWhole && status_ == "loading" && !asked_) ask();
}

void GameTranslation::ask() {
    const Run question = questions_.start();
    asked_.reset();
    if (!on_ || text_.size() > 5000 || std::ranges::none_of(text_, isJapanese)) return show("");
    const auto known =
        std::ranges::find(known_, gameOcrTextIdentity(text_), &std::pair<QString, QString>::first);
    if (known != known_.end()) return show("ready", known->second);
    show("loading");
    if (isTextAppearing_) return;
    asked_ = std::make_unique<ScopedStopSource>();
    translate(question, text_, asked_->get_token()).detach();
}

Task<> GameTranslation::translate(Run, QString text, std::stop_token stop) {
    const qsizetype most = 32;
    co_await pause(*this, std::chrono::milliseconds(100));  // a better text may follow at once
    try {
        const QString korean = co_await assistant_.translate(text, stop);
        known_.prepend({gameOcrTextIdentity(text), korean});
        known_ = known_.mid(0, most);
        show("ready", korean);
    } catch (const std::exception &) { show("error"); }
}

void GameTranslation::show(const char *status, const QString &korean) {
    status_ = status;
    korean_ = korean;
    emit changed();
}
