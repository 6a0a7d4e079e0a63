#include "assistant_settings.h"
#include "ai_chat_texts.h"
#include "ai_setup_texts.h"
#include "data/http/api_failure.h"
#include "dialogs.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/choices/ai_preferences.h"
#include "features/ai/keys/byok_key_storage.h"
#include "features/ai/setup/ai_setup.h"
#include "ui.h"

AssistantSettings::AssistantSettings(Session &session, bool leadsToBackup)
    : ViewModel(Ready),
      session_(session),
      settings_(session.service<AiChatSettings>()),
      preferences_(session.service<AiPreferences>()),
      keys_(session.service<ByokKeyStorage>()),
      backup_(session.service<ConversationBackup>()),
      leadsToBackup_(leadsToBackup) {
    backup_.refresh();
    publish({.kept = savedReplySettings(), .wishes = savedReplySettings()});
    read();
    connect(&settings_, &AiChatSettings::changed, this, &AssistantSettings::read);
    connect(&keys_, &ByokKeyStorage::changed, this, &AssistantSettings::read);
}

static QVariantList optionsOf(AiProvider provider) {
    constexpr const char *keys[] = {
        "openaiLuna", "openaiTerra", "openaiSol", "claudeHaiku", "claudeSonnet", "claudeOpus"};
    QVariantList options;
    for (const AiModel model : chatModels(provider))
        options += QVariantMap{{"value", wireName(model)}, {"label", labelOf(model)},
            {"key", QString("ai-chat-model-") + keys[int(model)]}};
    return options;
}

void AssistantSettings::read() {
    const AiProvider provider = settings_.provider.value();
    const AiModel model = settings_.selectedModel();
    const StoredKey &key = keys_.stored(provider);
    change([&](auto &s) {
        s.useAi = settings_.useAi();
        s.provider = int(provider);
        s.providerLabel = labelOf(provider);
        s.models = optionsOf(provider);
        s.model = wireName(model);
        s.modelConsented = settings_.consentedTo(model);
        s.keyKnown = key.state == StoredKey::There || key.state == StoredKey::Missing;
        s.key = key.masked.section("…", -1);
    });
}

ReplySettings AssistantSettings::savedReplySettings() const {
    const auto language = preferences_.language.value();
    return {.language = language ? wireName(*language) : QString(),
        .style = wireName(preferences_.style.value()),
        .furigana = preferences_.furigana.value()};
}

bool assistantIsBusy(Session &session) {
    const bool busy = session.service<AssistantAccess>().busy();
    if (busy) session.ui.say(AiSetupTexts(session.ui.texts).busyChat());
    return busy;
}

void AssistantSettings::use(bool on) {
    if (!busy() && !assistantIsBusy()) setEnabled(on).detach();
}

Task<> AssistantSettings::setEnabled(bool on) {
    const AiSetupTexts texts(session_.ui.texts);
    const QString message = on ? texts.consentBody() : co_await disableMessage();
    const bool agreed = co_await confirm(session_.ui.router,
        {.title = on ? AiChatTexts(session_.ui.texts).useToggleLabel() : texts.disable(),
            .message = message,
            .confirmLabel = on ? texts.agree() : texts.disable(),
            .iconName = "sparkles",
            .calm = on});
    if (!agreed) co_return;
    const auto failure = co_await failureOf(on ? settings_.enableAi() : settings_.disableAi());
    if (failure)
        co_return session_.ui.warn(
            answered(failure, 429) ? texts.rateLimited() : texts.networkError());
    if (on) session_.service<AiSetup>().run().detach();
}

Task<QString> AssistantSettings::disableMessage() {
    const AiSetupTexts texts(session_.ui.texts);
    QStringList parts{texts.disableBody()};
    if (settings_.autoSync()) parts += texts.disableBodySync();
    if (settings_.consentedToAny(AiProvider::openai) ||
        settings_.consentedToAny(AiProvider::claude))
        parts += texts.disableBodyOpenAiConsent();
    const StoredKey openAi = co_await keys_.known(AiProvider::openai),
                    claude = co_await keys_.known(AiProvider::claude);
    if (openAi.state == StoredKey::There || claude.state == StoredKey::There)
        parts += texts.disableBodyOpenAiKey();
    co_return parts.join(' ');
}

AnySetting *AssistantSettings::telemetryConsent() { return &preferences_.telemetryConsent; }

/// Asks for the missing consent and API key. Without them, the previous choice stays, so that the
/// conversations with it don't become inaccessible. Continues when the page is closed.
template <class T>
static Task<> choose(Session &session, AiModel model, Setting<T> &setting, T choice) {
    const bool usable = co_await session.service<AiSetup>().prepare(model);
    if (usable) co_await setting.set(choice);
}

void AssistantSettings::chooseProvider(int provider) {
    const AiModel model = settings_.modelOf(AiProvider(provider)).value();
    if (!busy() && !assistantIsBusy())
        choose(session_, model, settings_.provider, AiProvider(provider)).detach();
}

void AssistantSettings::chooseModel(const QString &name) {
    const AiProvider provider = settings_.provider.value();
    const AiModel model = modelNamed(provider, name);
    if (!busy() && !assistantIsBusy())
        choose(session_, model, settings_.modelOf(provider), model).detach();
}

void AssistantSettings::replaceKey() {
    if (!assistantIsBusy()) session_.service<AiSetup>().run(true).detach();
}

void AssistantSettings::deleteKey() {
    if (!busy() && !assistantIsBusy()) forgetKey().detach();
}

Task<> AssistantSettings::forgetKey() {
    const AiSetupTexts texts(session_.ui.texts);
    const AiProvider provider = settings_.provider.value();
    const bool agreed = co_await confirm(session_.ui.router,
        {.title = texts.openAiKeyDeleteTitle(),
            .message = texts.openAiKeyDeleteBody(vendorOf(provider)),
            .confirmLabel = texts.openAiKeyDelete(),
            .iconName = "key-round",
            .destructive = true});
    if (!agreed) co_return;
    const bool deleted = co_await keys_.remove(provider);
    session_.ui.say(deleted ? texts.openAiKeyDeleted() : texts.openAiKeyDeletedLater());
}

void AssistantSettings::save() {
    if (!busy() && state_.dirty() && !assistantIsBusy()) saveReplySettings(state_.wishes).detach();
}

template <class T>
static Task<> keepIfNew(Setting<T> &setting, T wish) {
    if (setting.value() != wish) co_await setting.set(wish);
}

Task<> AssistantSettings::saveReplySettings(ReplySettings wishes) {
    std::optional<AiResponseLanguage> language;
    for (const auto each : {AiResponseLanguage::ko, AiResponseLanguage::en, AiResponseLanguage::ja})
        if (wireName(each) == wishes.language) language = each;
    co_await keepIfNew(preferences_.language, language);
    co_await keepIfNew(preferences_.style,
        wishes.style == "detailed" ? AiResponseStyle::detailed : AiResponseStyle::concise);
    co_await keepIfNew(preferences_.furigana, wishes.furigana);
    change([&](auto &s) { s.kept = wishes; });
    session_.ui.say(AiSetupTexts(session_.ui.texts).saved());
}
