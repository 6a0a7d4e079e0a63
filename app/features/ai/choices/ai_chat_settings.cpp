#include "ai_chat_settings.h"
#include "data/api/ai_archive_api.h"
#include "data/api/quelta_api_client.h"
#include "data/repositories/retry_unanswered.h"
#include "session.h"

static constexpr auto useConsent = "ai_use_consent_v3:", syncChoice = "ai_chat_auto_sync_v2:";

static Setting<AiModel>::Names modelsOf(AiProvider provider) {
    Setting<AiModel>::Names names;
    for (const AiModel model : chatModels(provider)) names += {model, wireName(model)};
    names.swapItemsAt(0, 1);  // the second one is the default
    return names;
}

/// Version of the consent text. A new version requires a new consent.
static int consentVersion(AiProvider provider) { return provider == AiProvider::openai ? 3 : 1; }
/// The consent for the small model predates the choice of models, so it is stored as that for the
/// provider.
static bool countsForProvider(AiModel model) { return model == smallModel(providerOf(model)); }

AiChatSettings::AiChatSettings(Session &session)
    : provider(*session.platform.preferences, "ai_provider_v1:" + session.userId,
          {{AiProvider::openai, "openai"}, {AiProvider::claude, "claude"}}),
      openAiModel(*session.platform.preferences, "ai_chat_model_v1:openai:" + session.userId,
          modelsOf(AiProvider::openai)),
      claudeModel(*session.platform.preferences, "ai_chat_model_v1:claude:" + session.userId,
          modelsOf(AiProvider::claude)),
      session_(session) {
    for (const AnySetting *setting :
        std::initializer_list<const AnySetting *>{&provider, &openAiModel, &claudeModel})
        connect(setting, &AnySetting::changed, this, &AiChatSettings::changed);
}

QString AiChatSettings::keyOf(const char *name) const { return name + session_.userId; }

QString AiChatSettings::consentKeyOf(AiModel model) const {
    if (countsForProvider(model))
        return "ai_" + wireName(providerOf(model)) + "_consent_v1:" + session_.userId;
    return "ai_chat_model_consent_v1:" + wireName(model) + ":" + session_.userId;
}

bool AiChatSettings::useAi() const {
    return session_.platform.preferences->text(keyOf(useConsent)) == "1";
}

Task<> AiChatSettings::enableAi() {
    const AiConsentResponse answer = co_await retryUnanswered(
        *this, [this] { return session_.api.aiBackupController().acceptAiUseConsent(); });
    if (!answer.accepted || answer.currentVersion != 1)
        throw std::runtime_error("AI consent was not accepted");
    if (beforeUse) co_await beforeUse();
    co_await session_.platform.preferences->setText(keyOf(useConsent), "1");
    emit changed();
}

Task<> AiChatSettings::disableAi() {
    co_await retryUnanswered(
        *this, [this] { return session_.api.aiBackupController().revokeAiUseConsent(); });
    Preferences::Changes changes{{keyOf(useConsent), {}}, {keyOf(syncChoice), {}}};
    for (const AiProvider each : {AiProvider::openai, AiProvider::claude})
        for (const AiModel model : chatModels(each)) changes[consentKeyOf(model)] = std::nullopt;
    co_await session_.platform.preferences->change(changes);
    emit changed();
}

bool AiChatSettings::autoSync() const {
    return session_.platform.preferences->flag(keyOf(syncChoice));
}

Task<> AiChatSettings::setAutoSync(bool on) {
    if (on && !useAi()) throw std::runtime_error("AI consent required");
    if (!co_await session_.platform.preferences->setFlag(keyOf(syncChoice), on))
        throw PreferencesFailure("Could not save sync preference");
    emit changed();
}

bool AiChatSettings::consentedTo(AiModel model) const {
    const auto kept = session_.platform.preferences->text(consentKeyOf(model));
    if (!kept || !useAi()) return false;
    try {
        const Json consent = parseJson(*kept);
        return consent.is_object() &&
            consent.value("version", Json()) == consentVersion(providerOf(model)) &&
            (countsForProvider(model) ||
                consent.value("model", Json()) == wireName(model).toStdString());
    } catch (const JsonError &) { return false; }
}

bool AiChatSettings::consentedToAny(AiProvider provider) const {
    return std::ranges::any_of(
        chatModels(provider), [this](AiModel model) { return consentedTo(model); });
}

Task<> AiChatSettings::acceptModelConsent(AiModel model) {
    Json consent{
        {"version", consentVersion(providerOf(model))}, {"acceptedAt", DateTime::now().text()}};
    if (!countsForProvider(model)) consent["model"] = wireName(model).toStdString();
    co_await session_.platform.preferences->setText(consentKeyOf(model), jsonText(consent));
    emit changed();
}
