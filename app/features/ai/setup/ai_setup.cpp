/*
 * Works out what still keeps the learner from using the AI and leads them through the missing
 * steps. `gateOf` derives the current stage from the settings, the consent and the stored key, and
 * `read` publishes it again whenever the settings or keys change. `run` asks for the same things
 * in the same order, with a sheet for the consent and one for the key. Settings can change while a
 * sheet is open, so the flow looks at them again before it reports success.
 */
#include "ai_setup.h"
#include "ai_gate_texts.h"
#include "ai_setup_texts.h"
#include "core/router.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/keys/byok_key_storage.h"
#include "features/ai/keys/key_form.h"
#include "native/secure_store.h"
#include "session.h"
#include "ui.h"

AiSetup::AiSetup(Session &session)
    : ViewModel(Ready),
      session_(session),
      settings_(session.service<AiChatSettings>()),
      keys_(session.service<ByokKeyStorage>()) {
    connect(&settings_, &AiChatSettings::changed, this, &AiSetup::read);
    connect(&keys_, &ByokKeyStorage::changed, this, &AiSetup::read);
    read();
}

/// The key is only read if there is a consent.
static AssistantGate gateOf(
    const AiChatSettings &settings, bool agreed, ByokKeyStorage &keys, AiProvider provider) {
    // The first unmet condition decides. With AI turned on but neither consent nor key, the result
    // is `ConsentMissing`, not `KeyMissing`.
    if (!settings.useAi()) return AssistantGate::Intro;
    if (!agreed) return AssistantGate::ConsentMissing;
    switch (keys.stored(provider).state) {
    case StoredKey::Unread:
    case StoredKey::Reading: return AssistantGate::KeyChecking;
    // A silent keychain looks like a missing key here; `read` publishes `keychainSilent` to tell
    // them apart.
    case StoredKey::Silent:
    case StoredKey::Missing: return AssistantGate::KeyMissing;
    case StoredKey::There: return AssistantGate::Chat;
    }
}

AssistantGate AiSetup::gateFor(AiModel model) const {
    return gateOf(settings_, settings_.consentedTo(model), keys_, providerOf(model));
}

// Unlike a chat, which needs consent to the selected model, pictures need only some consent for
// the provider.
AssistantGate AiSetup::pictureGate() const {
    const AiProvider provider = settings_.provider.value();
    return gateOf(settings_, settings_.consentedToAny(provider), keys_, provider);
}

// Gives a string that changes with the model or the masked key, and is empty unless everything is
// ready. Two keys with the same masked form can't be told apart.
static QString identify(AiModel model, AssistantGate gate, ByokKeyStorage &keys) {
    if (gate != AssistantGate::Chat) return {};
    return wireName(model) + keys.stored(providerOf(model)).masked;
}

QString AiSetup::usableModel() const {
    const AiModel model = settings_.selectedModel();
    return identify(model, gateFor(model), keys_);
}

QString AiSetup::usablePictureModel() const {
    return identify(smallModel(settings_.provider.value()), pictureGate(), keys_);
}

void AiSetup::read() {
    const AiProvider provider = settings_.provider.value();
    const AssistantGate gate = gateFor(settings_.selectedModel());
    // The stored key is looked up for `keychainSilent` only behind the gate `KeyMissing`, which
    // implies consent. The order of the two conditions thus keeps the key unread without one.
    publish({.gate = int(gate),
        .provider = int(provider),
        .model = wireName(settings_.selectedModel()),
        .keyRefused = keys_.isRefused(provider),
        .label = labelOf(provider),
        .vendor = vendorOf(provider),
        .keychainSilent = gate == AssistantGate::KeyMissing &&
            keys_.stored(provider).state == StoredKey::Silent});
}

Task<bool> AiSetup::agree(AiModel model) {
    const AiProvider provider = providerOf(model);
    if (!settings_.useAi()) co_return false;
    // Consent that was already given isn't asked for again.
    if (settings_.consentedTo(model)) co_return true;
    const QVariant agreed = co_await session_.ui.router.ask("Ai/ConsentSheet",
        {{"claude", provider == AiProvider::claude}, {"model", labelOf(model)},
            {"scanModel", labelOf(smallModel(provider))}});
    // AI may have been turned off while the sheet was open, in which case the answer no longer
    // counts.
    if (!agreed.toBool() || !settings_.useAi()) co_return false;
    // Must be finished before `prepare` goes on, because its last step checks the gate, which
    // needs the consent.
    co_await settings_.acceptModelConsent(model);
    co_return true;
}

Task<bool> AiSetup::run(bool replaceKey) {
    const AiModel model = settings_.selectedModel();
    const bool ready = co_await prepare(model, replaceKey);
    if (!ready) co_return false;
    co_return settings_.selectedModel() == model;  // may have changed meanwhile
}

Task<bool> AiSetup::prepare(AiModel model, bool replaceKey) {
    const bool agreed = co_await agree(model);
    if (!agreed) co_return false;
    const AiProvider provider = providerOf(model);
    // Waits for a definite state, whereas `stored` may still return `Unread` or `Reading`.
    const StoredKey stored = co_await keys_.known(provider);
    // With `replaceKey` the sheet opens even though there is a key, and the form shows that key in
    // masked form.
    if (stored.state == StoredKey::There && !replaceKey) co_return true;
    // The form checks and writes the key itself; the answer of the sheet only tells whether that
    // happened.
    const QVariant saved = co_await session_.ui.router.ask(
        "Ai/KeySheet", {}, std::make_unique<KeyForm>(session_, provider, stored));
    if (!saved.toBool()) co_return false;
    const AiSetupTexts texts(session_.ui.texts);
    // Without persistent storage the key won't last, so the learner gets a different message.
    session_.ui.say(session_.platform.secrets->isPersistent() ? texts.openAiKeySaved()
                                                              : texts.openAiKeyForNow());
    // A saved key alone isn't enough: consent may have been withdrawn or AI turned off meanwhile,
    // so the gate is worked out anew.
    co_return gateFor(model) == AssistantGate::Chat;
}

void offerAiSetup(Session &session) {
    auto &access = session.service<AssistantAccess>();
    // Both functions look up `AiSetup` when they are called, not here. They hold a reference to
    // the session, which must outlive them.
    access.gate = [&session] { return session.service<AiSetup>().gate(); };
    access.runAiSetupFlow = [&session] { return session.service<AiSetup>().run(); };
}

QString sendBlockedText(const Texts &texts, AssistantGate gate, AiProvider provider) {
    const AiGateTexts gates(texts);
    switch (gate) {
    case AssistantGate::Intro: return gates.sendBlockedIntro();
    case AssistantGate::ConsentMissing: return gates.sendBlockedConsent(labelOf(provider));
    case AssistantGate::KeyChecking: return gates.sendBlockedKeyChecking();
    case AssistantGate::KeyMissing: return gates.sendBlockedKeyMissing(labelOf(provider));
    // Nothing blocks sending at this stage, so the text is empty.
    case AssistantGate::Chat: return {};
    }
}
