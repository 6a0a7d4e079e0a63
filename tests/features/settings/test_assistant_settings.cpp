#include "ai_setup_texts.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/keys/byok_key_storage.h"
#include "features/ai/setup/ai_setup.h"
#include "learner.h"
#include "result_of.h"

/// Settings of the assistant, which already uses OpenAI.
class TestAssistantSettings : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void savesReplySettingsOnDemand();
    void otherProviderNeedsConsentAndKey();
    void providerChangesOnceItCanAnswer();
    void consentLeadsToNextStep();
    void deletesKey();
    void keepsRunningReply();
    void describesEffectsOfDisabling();
    void cleanupTestCase() { learner_.reset(); }

private:
    template <class Part> Part &service() { return learner_->app->session->service<Part>(); }
    std::optional<QString> kept(const QString &key) const {
        return learner_->app->platform.preferences->text(key);
    }
    void deleteKeys() {
        for (const AiProvider whose : {AiProvider::openai, AiProvider::claude})
            resultOf(service<ByokKeyStorage>().remove(whose));
    }
    AiSetupTexts texts() const { return AiSetupTexts(learner_->app->texts); }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestAssistantSettings::initTestCase() {
    server_.addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->texts.setLocale(AppLocale::en);
}

void TestAssistantSettings::init() {
    service<AssistantAccess>().busy = [] { return false; };
    resultOf(service<AiChatSettings>().disableAi());
    resultOf(service<AiChatSettings>().enableAi());
    resultOf(service<AiChatSettings>().provider.set(AiProvider::openai));
    resultOf(service<AiChatSettings>().acceptModelConsent(AiModel::openaiTerra));
    deleteKeys();
    resultOf(service<ByokKeyStorage>().write(AiProvider::openai, "sk-abcdefgh1234"));
    learner_->app->kit.notices.dismiss();
    learner_->app->router.go("/settings");
    learner_->app->router.push("/settings/ai-model");
}

void TestAssistantSettings::savesReplySettingsOnDemand() {
    learner_->press("ai-style-row");
    learner_->press("ai-style-detailed");
    QTRY_VERIFY(learner_->find("ai-settings-save-button")->isEnabled());
    learner_->app->router.back();
    learner_->press("quelta-confirm-cancel");
    QCOMPARE(learner_->location(), "/settings/ai-model");
    QCOMPARE(kept("ai_response_style"), std::nullopt);
    learner_->press("ai-settings-save-button");
    QVERIFY(learner_->reads("notice", texts().saved()));
    QCOMPARE(kept("ai_response_style"), "detailed");
    QCOMPARE(kept("ai_furigana"), std::nullopt);
    learner_->app->router.back();
    QTRY_COMPARE(learner_->location(), "/settings");
}

void TestAssistantSettings::otherProviderNeedsConsentAndKey() {
    learner_->press("ai-provider-row");
    learner_->press("ai-provider-claude");
    learner_->press("openai-consent-agree");
    learner_->type("openai-key-input", "sk-ant-abcdefgh5678");
    learner_->press("openai-key-submit");
    QVERIFY(learner_->reads("notice", texts().openAiKeySaved()));
    QCOMPARE(service<AiSetup>().gate(), AssistantGate::Chat);
    resultOf(service<AiChatSettings>().provider.set(AiProvider::openai));
    QTRY_COMPARE(service<AiSetup>().gate(), AssistantGate::Chat);  // consent and API key are kept
}

/// The program may end at every step. Without consent or key, no conversation would open.
void TestAssistantSettings::providerChangesOnceItCanAnswer() {
    for (const char *step : {"openai-consent-agree", "openai-key-input"}) {
        learner_->press("ai-provider-row");
        learner_->press("ai-provider-claude");
        QVERIFY(learner_->sees("openai-consent-agree"));
        if (step == QString("openai-key-input")) learner_->press("openai-consent-agree");
        QVERIFY(learner_->sees(step));
        QCOMPARE(service<AiSetup>().gate(), AssistantGate::Chat);
        learner_->pressKey(Qt::Key_Escape);
        QTRY_VERIFY(!learner_->find(step));
        QCOMPARE(service<AiSetup>().gate(), AssistantGate::Chat);
        QCOMPARE(service<AiChatSettings>().provider.value(), AiProvider::openai);
    }
}

/// The steps of the setup follow each other, and the field for the API key has the focus, also
/// after an error.
void TestAssistantSettings::consentLeadsToNextStep() {
    deleteKeys();
    resultOf(service<AiChatSettings>().disableAi());
    learner_->press("ai-chat-use-toggle");
    learner_->press("quelta-confirm-accept");
    learner_->press("openai-consent-agree");
    QVERIFY(learner_->sees("openai-key-input"));
    for (const QString key : {"sk-wrong-abcdefgh", "no key", "sk-abcdefgh5678"}) {
        learner_->type(key);
        QCOMPARE(learner_->textOf("openai-key-input"), key);
        learner_->press("openai-key-submit");
        if (key != "sk-abcdefgh5678")
            QTRY_VERIFY(learner_->find("openai-key-input")->hasActiveFocus());
    }
    QVERIFY(learner_->reads("notice", texts().openAiKeySaved()));
}

void TestAssistantSettings::deletesKey() {
    learner_->press("ai-openai-key-delete");
    learner_->press("quelta-confirm-accept");
    QVERIFY(learner_->reads("notice", texts().openAiKeyDeleted()));
    QCOMPARE(service<AiSetup>().gate(), AssistantGate::KeyMissing);
    QVERIFY(!learner_->find("ai-openai-key-delete"));
}

void TestAssistantSettings::keepsRunningReply() {
    service<AssistantAccess>().busy = [] { return true; };
    for (const char *control :
        {"ai-chat-use-toggle", "ai-provider-row", "ai-openai-key-row", "ai-openai-key-delete"}) {
        learner_->press(control);
        QVERIFY(learner_->reads("notice", texts().busyChat()));
        learner_->app->kit.notices.dismiss();
    }
    QVERIFY(!learner_->find("quelta-confirm-accept"));
}

void TestAssistantSettings::describesEffectsOfDisabling() {
    resultOf(service<AiChatSettings>().setAutoSync(true));
    learner_->press("ai-chat-use-toggle");
    QVERIFY(learner_->sees("quelta-confirm-accept"));
    const QString message =
        learner_->app->router.root()->top()->item()->property("message").toString();
    QCOMPARE(message,
        QStringList({texts().disableBody(), texts().disableBodySync(),
                        texts().disableBodyOpenAiConsent(), texts().disableBodyOpenAiKey()})
            .join(' '));
    learner_->press("quelta-confirm-accept");
    QTRY_COMPARE(service<AiSetup>().gate(), AssistantGate::Intro);
    QVERIFY(learner_->find("ai-openai-key-delete")->isEnabled());
}

QTEST_MAIN(TestAssistantSettings)
#include "test_assistant_settings.moc"
