#include "ai_setup_texts.h"
#include "assistive_technology.h"
#include "core/http/fake_http.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/keys/byok_key_storage.h"
#include "features/ai/setup/ai_setup.h"
#include "learner.h"
#include "result_of.h"
#include <QClipboard>
#include <QDirIterator>

/// The setup of the assistant: enabling it, consent and API key.
class TestAiSetup : public QObject {
    Q_OBJECT
private slots:
    void init();
    void guidesToFirstQuestion();
    void explainsInvalidKeys_data();
    void explainsInvalidKeys();
    void closingSheetCancelsCheck();
    void eachModelNeedsConsent();
    void revokesAllConsents();
    void doesNotWaitForUnresponsiveKeychain();
    void earlierKeyDoesNotComeBack_data();
    void earlierKeyDoesNotComeBack();
    void lateReadKeepsNewKey();
    void hidesKey();
    void showsEndOfKeyAfterTyping();

private:
    AiSetup &setup() { return learner_->app->session->service<AiSetup>(); }
    AiChatSettings &settings() { return learner_->app->session->service<AiChatSettings>(); }
    const Texts &texts() const { return learner_->app->texts; }
    void agree() {
        settings().enableAi().detach();
        QTRY_COMPARE(setup().gate(), AssistantGate::ConsentMissing);
        settings().acceptModelConsent(settings().selectedModel()).detach();
        QTRY_COMPARE(setup().gate(), AssistantGate::KeyMissing);
    }
    void give(const QString &key) {
        learner_->type("openai-key-input", key);
        learner_->press("openai-key-submit");
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestAiSetup::init() {
    server_.clearFaults();
    server_.rows("delete from accounts where email like '%@b.c'");
    server_.addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->texts.setLocale(AppLocale::en);
}

void TestAiSetup::guidesToFirstQuestion() {
    QCOMPARE(learner_->app->session->service<AssistantAccess>().gate(), AssistantGate::Intro);
    learner_->app->router.go("/settings/ai-model");
    learner_->press("ai-chat-use-toggle");
    learner_->press("quelta-confirm-accept");
    learner_->press("openai-consent-agree");
    QTRY_COMPARE(setup().gate(), AssistantGate::KeyMissing);
    QVERIFY(learner_->sees("openai-key-input"));
    QGuiApplication::clipboard()->setText("sk-abcdefgh1234\n");  // as copied from a web page
    QTest::keySequence(&learner_->window, QKeySequence::Paste);
    learner_->press("openai-key-submit");
    QVERIFY(learner_->reads("notice", AiSetupTexts(texts()).openAiKeySaved()));
    QCOMPARE(learner_->app->session->service<AssistantAccess>().gate(), AssistantGate::Chat);

    learner_->start();
    QVERIFY(learner_->comesTo("/words"));
    QTRY_COMPARE(setup().gate(), AssistantGate::Chat);
}

void TestAiSetup::explainsInvalidKeys_data() {
    QTest::addColumn<QString>("key");
    QTest::addColumn<int>("status");
    QTest::addColumn<QString>("sentence");
    const auto row = [](const char *name, const char *key, int status, const char *sentence) {
        QTest::newRow(name) << key << status << sentence;
    };
    row("wrong", "sk-wrong-abcdefgh", 0,
        "OpenAI rejected this key. Check that you copied all of it and that it hasn't been deleted "
        "in OpenAI.");
    row("not here", "sk-abroad-abcdefgh", 0,
        "The OpenAI API isn't available in your current country or region.");
    row("of the other provider", "sk-ant-abcdefgh1234", 0,
        "This is a key for Claude. Paste one for OpenAI, or choose Claude as the answering model "
        "in Settings.");
    row("a line end inside", "sk-abcd efgh", 0,
        "The key contains a space or line break. Copy just the key and paste it again.");
    row("none at all", "password", 0,
        "This isn't an API key for OpenAI. Paste a key that starts with sk-.");
    row("the provider is down", "sk-abcdefgh1234", 503,
        "OpenAI can't take the request right now. Try saving again in a moment.");
    row("nobody answers", "sk-abcdefgh1234", -1,
        "Couldn't reach OpenAI. Check your connection and try saving again.");
}

void TestAiSetup::explainsInvalidKeys() {
    QFETCH(QString, key);
    QFETCH(int, status);
    QFETCH(QString, sentence);
    agree();
    if (status > 0) server_.injectFault({.path = "/openai/v1/responses", .status = status});
    if (status < 0)
        server_.injectFault({.path = "/openai/v1/responses", .drop = dev::Fault::BeforeWork});
    const Task<bool> ready = setup().run();
    give(key);
    QVERIFY(learner_->reads("openai-key-input-message", sentence));
    QCOMPARE(setup().gate(), AssistantGate::KeyMissing);
    server_.clearFaults();
    give("sk-good-abcdefgh");
    QTRY_COMPARE(setup().gate(), AssistantGate::Chat);
    QTRY_VERIFY(ready.settled());
}

void TestAiSetup::closingSheetCancelsCheck() {
    agree();
    server_.injectFault({.path = "/openai/v1/responses", .delay = std::chrono::milliseconds(300)});
    const Task<bool> ready = setup().run();
    const auto asked = server_.requests("POST", "/openai/v1/responses").size();
    give("sk-abcdefgh1234");
    QTRY_COMPARE(server_.requests("POST", "/openai/v1/responses").size(), asked + 1);
    learner_->press("openai-key-cancel");
    QTRY_VERIFY(ready.settled());
    QTest::qWait(500);
    QCOMPARE(setup().gate(), AssistantGate::KeyMissing);
}

void TestAiSetup::eachModelNeedsConsent() {
    agree();
    settings().openAiModel.set(AiModel::openaiSol).detach();
    QTRY_COMPARE(setup().gate(), AssistantGate::ConsentMissing);
    QVERIFY(settings().consentedToAny(AiProvider::openai));
    const QString kept = "ai_openai_consent_v1:" + learner_->app->auth.userId();
    for (const auto &[text, agreed] :
        {std::pair(R"({"version":3})", true), {R"({"version":2})", false},
            {R"({"version":"3"})", false}, {"3", false}, {"agreed", false}}) {
        learner_->app->platform.preferences->setText(kept, text).detach();
        QCOMPARE(settings().consentedTo(AiModel::openaiLuna), agreed);
    }
}

void TestAiSetup::revokesAllConsents() {
    agree();
    server_.injectFault({.method = "DELETE", .path = "/v1/ai/consent", .status = 503, .times = 1});
    learner_->app->router.go("/settings/ai-model");
    learner_->press("ai-chat-use-toggle");
    learner_->press("quelta-confirm-accept");
    QVERIFY(learner_->reads("notice", AiSetupTexts(texts()).networkError()));
    QCOMPARE(setup().gate(), AssistantGate::KeyMissing);
    learner_->press("ai-chat-use-toggle");
    QVERIFY(learner_->sees("quelta-confirm-accept"));
    learner_->press("quelta-confirm-accept");
    QTRY_COMPARE(setup().gate(), AssistantGate::Intro);
    QVERIFY(!settings().consentedToAny(AiProvider::openai));
}

/// A keychain that waits for its password forever.
struct SilentStore : SecureStore {
    Task<std::optional<QString>> read(QString) override { return nothing.wait(); }
    Task<> write(QString, QString) override { return never.wait(); }
    Task<> remove(QString) override { return never.wait(); }
    bool isPersistent() const override { return false; }
    Promise<std::optional<QString>> nothing;
    Promise<void> never;
};

void TestAiSetup::doesNotWaitForUnresponsiveKeychain() {
    const auto server = std::make_shared<FakeHttp>();
    server->answer = [](auto &) {
        return HttpResponse{200, {}, R"({"accepted": true, "currentVersion": 1})"};
    };
    const auto keychain = std::make_shared<SilentStore>();
    Platform platform = learner_->app->platform;
    platform.secrets = keychain;
    App &app = *learner_->app;
    Session session("somebody", platform, server, app.api, *app.settings, app.ui);
    session.service<AiChatSettings>().enableAi().detach();
    session.service<AiChatSettings>().acceptModelConsent(AiModel::openaiTerra).detach();
    AiSetup &setup = session.service<AiSetup>();
    QTRY_COMPARE(setup.gate(), AssistantGate::KeyChecking);
    QTRY_VERIFY(setup.state().keychainSilent);
    QCOMPARE(setup.gate(), AssistantGate::KeyMissing);
    const Task<bool> ready = setup.run();
    give("sk-abcdefgh1234");
    QVERIFY(learner_->reads("notice", AiSetupTexts(texts()).openAiKeyForNow()));
    QCOMPARE(setup.gate(), AssistantGate::Chat);
}

void TestAiSetup::earlierKeyDoesNotComeBack_data() {
    QTest::addColumn<bool>("replaced");
    QTest::newRow("deleted") << false;
    QTest::newRow("replaced") << true;
}

/// The keyring was locked when the key was deleted or replaced, so it still contains it.
void TestAiSetup::earlierKeyDoesNotComeBack() {
    QFETCH(bool, replaced);
    agree();
    const auto keys = [&]() -> ByokKeyStorage & {
        return learner_->app->session->service<ByokKeyStorage>();
    };
    const QString entry = "ok." + learner_->app->auth.userId();
    resultOf(keys().write(AiProvider::openai, "sk-abcdefgh-earlier"));
    learner_->locked = true;
    if (replaced) resultOf(keys().write(AiProvider::openai, "sk-abcdefgh-later"));
    else QVERIFY(!resultOf(keys().remove(AiProvider::openai)));
    QVERIFY(learner_->secrets.values.contains(entry));

    learner_->locked = false;
    learner_->start();
    QVERIFY(learner_->comesTo("/words"));
    QCOMPARE(resultOf(keys().known(AiProvider::openai)), StoredKey{StoredKey::Missing});
    QVERIFY(!learner_->secrets.values.contains(entry));

    resultOf(keys().write(AiProvider::openai, "sk-abcdefgh-later"));
    learner_->locked = true;
    learner_->start();
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    QTRY_VERIFY(setup().state().keychainSilent);
    learner_->locked = false;
    emit learner_->app->platform.secrets->unlocked();
    QTRY_COMPARE(setup().gate(), AssistantGate::Chat);
}

/// Returns what it contained at the time of the call.
struct SlowStore : MemoryStore {
    Task<std::optional<QString>> read(QString key) override {
        const auto found = co_await MemoryStore::read(key);
        co_await unlocked.wait();
        co_return found;
    }
    Promise<void> unlocked;
};

/// The learner enters a new key while the keyring asks for its password.
void TestAiSetup::lateReadKeepsNewKey() {
    const auto keychain = std::make_shared<SlowStore>();
    keychain->values["ok.somebody"] = "sk-abcdefgh-earlier";
    Platform platform = learner_->app->platform;
    platform.secrets = keychain;
    App &app = *learner_->app;
    Session session(
        "somebody", platform, std::make_shared<FakeHttp>(), app.api, *app.settings, app.ui);
    auto &keys = session.service<ByokKeyStorage>();
    const auto reading = keys.read(AiProvider::openai);
    resultOf(keys.write(AiProvider::openai, "sk-abcdefgh-later"));
    keychain->unlocked.set({});
    QCOMPARE(resultOf(reading), std::nullopt);
    QCOMPARE(keychain->values["ok.somebody"], "sk-abcdefgh-later");
}

void TestAiSetup::hidesKey() {
    agree();
    const Task<bool> ready = setup().run();
    give("sk-wrong-kotoba99");
    QVERIFY(learner_->reads("openai-key-input-message", "rejected"));
    give("sk-abcdefgh-kotoba99");
    QTRY_COMPARE(setup().gate(), AssistantGate::Chat);
    QCOMPARE(
        learner_->secrets.values["ok." + learner_->app->auth.userId()], "sk-abcdefgh-kotoba99");
    for (QDirIterator files(learner_->app->platform.folder, QDir::Files | QDir::Hidden,
             QDirIterator::Subdirectories);
        files.hasNext();) {
        QFile file(files.next());
        QVERIFY(file.open(QFile::ReadOnly));
        QVERIFY2(!file.readAll().contains("kotoba99"), qPrintable(file.fileName()));
    }
}

/// Screen readers say each change of the focused field.
void TestAiSetup::showsEndOfKeyAfterTyping() {
    agree();
    const Task<bool> ready = setup().run();
    const ScreenReader reader;
    const auto reads = [&](const char *end) { return reader.read(learner_->window).contains(end); };
    learner_->type("openai-key-input", "sk-abcdefgh1234");
    QVERIFY(!reads("1234"));
    learner_->pressKey(Qt::Key_Tab);
    QVERIFY(reads("Ends in 1234"));
}

QTEST_MAIN(TestAiSetup)
#include "test_ai_setup.moc"
