// Random actions while the assistant replies. ROUNDS=5000 SEED=7 runs longer.
#include "config/settings.h"
#include "features/assistant/archive/ai_chat_sync_controller.h"
#include "features/assistant/assistant_view_model.h"
#include "ready_to_ask.h"
#include "ui/assistant/assistant_access.h"
#include <QDesktopServices>

class TestAssistantAnyOrder : public QObject {
    Q_OBJECT
public slots:
    void browse(const QUrl &) {}
private slots:
    void initTestCase() {
        for (const char *scheme : {"https", "mailto"})
            QDesktopServices::setUrlHandler(scheme, this, "browse");
    }
    void cleanupTestCase() {
        for (const char *scheme : {"https", "mailto"}) QDesktopServices::unsetUrlHandler(scheme);
    }
    void randomActions();
};

static const QStringList questions{
    "/slow\n/say A reply that takes its time, with 漢字 and **marks**, and is hardly ever finished "
    "before something else happens.",
    "/say Short.",
    "/silent",
    "/cut\n/say Never whole.",
    "/broken\n/say Never whole.",
    "/busy",
    "/declined",
    "/long\n/say Too long.",
    "/call search_words {\"query\": \"猫\"}\n/then\n/say Found.",
    "What is the て-form?",
    "How is 市場 read, しじば or いちば?",
    "Make me a wordbook of what I keep getting wrong",
    "When is next year's JLPT? Search the web",
    "/play openai-web-search",
};

/// Failures are displayed elsewhere.
static Task<> attempt(QObject &, Task<> work) {
    try {
        co_await work;
    } catch (const std::exception &) {}
}

/// Completes the setup, however long that takes.
static Task<> becomeReady(QObject &, Session &session, AiProvider provider) {
    auto &settings = session.service<AiChatSettings>();
    if (!settings.useAi()) co_await settings.enableAi();
    co_await settings.provider.set(provider);
    co_await settings.acceptModelConsent(settings.selectedModel());
    co_await session.service<ByokKeyStorage>().write(
        provider, provider == AiProvider::claude ? "sk-ant-0123456789" : "sk-0123456789");
}

void TestAssistantAnyOrder::randomActions() {
    failOnWarnings();
    const int rounds = std::max(300, qEnvironmentVariableIntValue("ROUNDS"));
    DevServer server({.writingPause = std::chrono::milliseconds(3)});
    server.addAccount("a@b.c", "kotoba42", 3);
    Learner learner(server);
    QRandomGenerator dice(quint32(qEnvironmentVariableIntValue("SEED")));
    const auto oneOf = [&](const auto &all) { return all[dice.bounded(int(all.size()))]; };
    const auto askReadily = [&] {
        Session &session = *learner.app->session;
        attempt(session,
            becomeReady(session, session, oneOf(QList{AiProvider::openai, AiProvider::claude})))
            .detach();
    };
    const auto comeBack = [&] {
        server.clearFaults();
        // the account was deleted
        if (server.rows("select * from accounts").empty())
            server.addAccount("a@b.c", "kotoba42", 3);
        QTRY_VERIFY(!learner.app->auth.isSigningOut() || learner.find("quelta-confirm-cancel"));
        if (learner.app->auth.isSigningOut()) learner.press("quelta-confirm-cancel");
        QTRY_VERIFY(!learner.app->auth.isSigningOut());
        if (!learner.app->session) Learner::tryToSignIn(*learner.app, "a@b.c", "kotoba42").detach();
        QTRY_VERIFY(learner.app->session);
        askReadily();
    };
    comeBack();
    const QStringList places{"/assistant", "/assistant", "/quiz", "/words", "/settings",
        "/settings/ai-model", "/settings/ai-stats", "/settings/profile", "/wordbooks"};
    for (int round = 0; round < rounds; ++round) {
        App &app = *learner.app;
        if (!app.session && dice.bounded(4) == 0) comeBack();
        const auto assistant = [&]() -> AssistantViewModel & {
            return app.session->service<AssistantViewModel>();
        };
        const int what = dice.bounded(40);
        switch (app.session || what >= 20 ? what : 39) {
        case 0:
        case 1:
        case 2:
        case 3:
        case 4: assistant().send(oneOf(questions)); break;
        case 5: assistant().stop(); break;
        case 6: assistant().resend(); break;
        case 7: assistant().openNew(); break;
        case 8:
            if (const auto all = app.session->service<ChatSessionStore>().sessionIndex();
                !all.isEmpty())
                assistant().open(oneOf(all).key);
            break;
        case 9: assistant().confirmChanges(); break;
        case 10: assistant().discardChanges(); break;
        case 11:
            app.session->service<AssistantAccess>()
                .showAssistantSheet({.question = "Why?", .scope = GeneralScope()}, dice.bounded(2))
                .detach();
            break;
        case 12:
            app.session->service<AiChatSettings>()
                .provider.set(oneOf(QList{AiProvider::openai, AiProvider::claude}))
                .detach();
            break;
        case 13:
            if (!dice.bounded(3))
                attempt(*app.session, app.session->service<AiChatSettings>().disableAi()).detach();
            break;
        case 14: askReadily(); break;
        case 15:
            attempt(*app.session, app.session->service<AiChatSyncController>().switchOn()).detach();
            break;
        case 16:
            if (!dice.bounded(3))
                attempt(*app.session, app.session->service<AiChatSyncController>().switchOff())
                    .detach();
            break;
        case 17:
            if (!dice.bounded(4)) app.auth.signOut().detach();
            break;
        case 18:
            if (!dice.bounded(4))
                server.rows("delete from sessions"), app.auth.loadSession().detach();
            break;
        case 20:
            app.kit.appearance.setMode(oneOf(QList{Appearance::Dark, Appearance::Light}));
            break;
        case 21:
            app.settings->language.set(oneOf(QList{AppLocale::ko, AppLocale::en})).detach();
            break;
        case 22:
            server.injectFault(
                {.status = oneOf(QList<int>{401, 429, 500}), .times = 1 + dice.bounded(3)});
            break;
        case 23:
            server.injectFault(
                {.drop = oneOf(QList{dev::Fault::BeforeWork, dev::Fault::AfterWork}), .times = 1});
            break;
        case 24: server.clearFaults(); break;
        case 25: learner.resize({400 + dice.bounded(1500), 300 + dice.bounded(900)}); break;
        case 26:
            if (!dice.bounded(6)) learner.start();
            break;
        case 27:
        case 28:
        case 29: app.router.go(oneOf(places)); break;
        case 30: app.router.pop(); break;
        default:
            if (const auto controls = learner.controls(); !controls.isEmpty())
                learner.press(*oneOf(controls));
        }
        if (dice.bounded(3)) QTest::qWait(dice.bounded(30));
        if (QTest::currentTestFailed()) return qInfo("Step %d: %d", round, what);
    }
    for (int i = 0; i < 3; ++i) {  // pending requests may end the session again
        comeBack();
        QTest::qWait(100);
    }
    learner.app->router.go("/assistant");
    QTest::qWait(100);  // closing sheets still use their conversation
    auto &assistant = learner.app->session->service<AssistantViewModel>();
    QTRY_COMPARE(learner.app->session->service<AssistantAccess>().gate(), AssistantGate::Chat);
    QTRY_VERIFY((assistant.stop(), !assistant.isBusy()));
    assistant.openNew();
    assistant.send("/say The end.");
    QTRY_VERIFY(assistant.rows()->rowCount() == 2 && !assistant.isBusy());
    qInfo("%d steps, %zu requests", rounds, server.requests().size());
}

QTEST_MAIN(TestAssistantAnyOrder)
#include "test_assistant_any_order.moc"
