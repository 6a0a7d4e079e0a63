#include "ui/cards/cards.h"
#include "session.h"
#include "viewer.h"

struct FakeVoice : ReadAloudPlayer {
    Task<Task<>> speak(QString text, QString language, VoiceSurface surface, QString reading,
        std::stop_token stop, double) override {
        asked += {text, reading, language, surface};
        left = stop;
        ended.emplace();
        const Task<> speech = ended->wait();
        heard.emplace();
        co_await heard->wait();
        co_return speech;
    }
    void stop() override {}

    struct Asked {
        QString text, reading, language;
        VoiceSurface surface;
        bool operator==(const Asked &) const = default;
    };
    QList<Asked> asked;
    std::optional<Promise<void>> heard, ended;
    std::stop_token left;
};

class TestVoiceAndAssistant : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void readsAloud();
    void stopsReadingWhenTextIsLeft();
    void opensAssistant_data();
    void opensAssistant();
    void showsNoticeWhileLoading();
    void rejectsBlankQuestion();
    void cleanupTestCase() { viewer.reset(); }

private:
    App &app() { return *viewer->app; }
    DevServer server;
    std::unique_ptr<Viewer> viewer;
    FakeVoice voice;
    std::optional<ReadAloud> readAloud;
};

void TestVoiceAndAssistant::initTestCase() {
    viewer = std::make_unique<Viewer>(server);
    readAloud.emplace(voice, app().ui);
    AppEngine::of(app().view()).provide(*readAloud);
}

void TestVoiceAndAssistant::init() {
    failOnWarnings();
    app().router.go("/words");
    app().kit.notices.dismiss();
}

void TestVoiceAndAssistant::readsAloud() {
    const auto breaks = [this] {
        voice.ended->fail(std::make_exception_ptr(std::runtime_error("The headphones are gone")));
    };
    viewer->show(
        "ReadAloudButton { objectName: 'voice'; spoken: '約束する。'; reading: 'やくそくする。'; "
        "sentence: true }");
    viewer->press("voice");
    viewer->press("voice");  // still synthesizing
    QCOMPARE(voice.asked,
        (QList<FakeVoice::Asked>{
            {"約束する。", "やくそくする。", "ja-JP", VoiceSurface::Example}}));
    voice.heard->set({});
    QTRY_VERIFY(!viewer->shown->property("busy").toBool());
    QCOMPARE(app().kit.notices.text(), "");
    breaks();
    QTRY_COMPARE(app().kit.notices.text(), "Couldn't play the audio");

    app().kit.notices.dismiss();
    viewer->press("voice");
    viewer->shown.reset();  // the button is destroyed
    voice.heard->set({});
    breaks();
    QTRY_COMPARE(app().kit.notices.text(), "Couldn't play the audio");
}

void TestVoiceAndAssistant::stopsReadingWhenTextIsLeft() {
    viewer->show("ReadAloudButton { objectName: 'voice'; spoken: '枝豆' }");
    const auto listen = [this] {
        viewer->press("voice");
        voice.heard->set({});
        return waitUntil([this] { return !viewer->shown->property("busy").toBool(); }) &&
            !voice.left.stop_requested();
    };
    QVERIFY(listen());
    viewer->shown->setProperty("spoken", "刺身");
    QVERIFY(voice.left.stop_requested());
    QVERIFY(listen());
    viewer->shown.reset();
    QVERIFY(voice.left.stop_requested());
}

void TestVoiceAndAssistant::opensAssistant_data() {
    QTest::addColumn<AssistantGate>("gate");
    QTest::addColumn<bool>("agrees");
    QTest::addColumn<QString>("location");
    QTest::newRow("ready") << AssistantGate::Chat << false << "/assistant";
    QTest::newRow("key is being read") << AssistantGate::KeyChecking << false << "/assistant";
    QTest::newRow("key given") << AssistantGate::KeyMissing << true << "/assistant";
    QTest::newRow("no key") << AssistantGate::KeyMissing << false << "/words";
    QTest::newRow("consent refused") << AssistantGate::ConsentMissing << false << "/words";
    QTest::newRow("switched off, to be changed")
        << AssistantGate::Intro << true << "/settings/ai-model";
    QTest::newRow("switched off") << AssistantGate::Intro << false << "/words";
}

void TestVoiceAndAssistant::opensAssistant() {
    QFETCH(AssistantGate, gate);
    QFETCH(bool, agrees);
    QFETCH(QString, location);
    Promise<bool> setUp;
    setUp.set(agrees);
    app().session->service<AssistantAccess>() = {
        .gate = [gate] { return gate; }, .runAiSetupFlow = [&] { return setUp.wait(); }};
    viewer->show("AskAiButton { objectName: 'word-detail-ask-ai' }");
    const AssistantHandoff handoff{.question = "What is 約束?", .scope = WordScope{"7"}};
    viewer->shown->setProperty("handoff", QVariant::fromValue(handoff));
    viewer->press("word-detail-ask-ai");
    if (gate == AssistantGate::Intro)
        viewer->press(agrees ? "quelta-confirm-accept" : "quelta-confirm-cancel");
    QTRY_COMPARE(viewer->location(), location);
    // taken by the assistant, or never offered
    QCOMPARE(app().session->service<AssistantPrefill>().take(), std::nullopt);
}

void TestVoiceAndAssistant::showsNoticeWhileLoading() {
    viewer->show("AskAiButton { objectName: 'word-detail-ask-ai'; notReadyText: 'Still loading' }");
    viewer->press("word-detail-ask-ai");
    QCOMPARE(app().kit.notices.text(), "Still loading");
    QCOMPARE(viewer->location(), "/words");
}

void TestVoiceAndAssistant::rejectsBlankQuestion() {
    AssistantPrefill prefill;
    prefill.offer({.question = "  ", .scope = WordbookScope{"3"}});
    QCOMPARE(prefill.take(), (AssistantHandoff{.scope = WordbookScope{"3"}}));
    QCOMPARE(prefill.take(), std::nullopt);
}

QTEST_MAIN(TestVoiceAndAssistant)
#include "test_voice_and_assistant.moc"
