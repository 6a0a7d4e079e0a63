#include "game_translation.h"
#include "ai_chat_settings.h"
#include "byok_key_storage.h"
#include "domain/text/japanese.h"
#include "game_terms.h"
#include "session.h"

GameTranslation::GameTranslation(Session &session) : session_(session), assistant_(session) {
    const auto check = [this] { if (on_ && !isPossible()) setOn(false); };
    connect(&session.the<AiChatSettings>(), &AiChatSettings::changed, this, check);
    connect(&session.the<ByokKeyStorage>(), &ByokKeyStorage::changed, this, check);
}

bool GameTranslation::isPossible() const {
    auto &settings = session_.the<AiChatSettings>();
    return settings.useAi() && settings.consentedTo(settings.selectedModel()) && session_.the<ByokKeyStorage>().stored(settings.provider.value()).state == StoredKey::There;
}

void GameTranslation::setOn(bool on) {
    if (on == on_ || (on && !isPossible())) return;
    on_ = on;
    known_.clear();
    ask();
}

void GameTranslation::follow(const QString &text) {
    if (gameOcrTextIdentity(text) == gameOcrTextIdentity(text_)) return;
    text_ = text;
    ask();
}

void GameTranslation::ask() {
    const Run question = questions_.start();
    asked_.reset();
    if (!on_ || text_.size() > 5000 || std::ranges::none_of(text_, isJapanese)) return show("");
    const auto known = std::ranges::find(known_, gameOcrTextIdentity(text_), &std::pair<QString, QString>::first);
    if (known != known_.end()) return show("ready", known->second);
    asked_ = std::make_unique<StopAtEnd>();
    show("loading");
    translate(question, text_, asked_->get_token()).start();
}

Task<> GameTranslation::translate(Run, QString text, std::stop_token stop) {
    const qsizetype most = 32;
    try {
        const QString korean = co_await assistant_.translate(text, stop);
        known_.prepend({gameOcrTextIdentity(text), korean});
        known_ = known_.mid(0, most);
        show("ready", korean);
    } catch (const std::exception &) {
        show("error");
    }
}

void GameTranslation::show(const char *status, const QString &korean) {
    status_ = status;
    korean_ = korean;
    emit changed();
}
