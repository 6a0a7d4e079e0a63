#include "assistive_technology.h"
#include "config/settings.h"
#include "features/settings/read_aloud/read_aloud_settings.h"
#include "learner.h"
#include "result_of.h"

/// Records what stops the playback.
struct FakeVoice : ReadAloudPlayer {
    Task<Task<>> speak(
        QString, QString, VoiceSurface, QString, std::stop_token stop, double) override {
        left = stop;
        co_return Promise<void>().wait();
    }
    Task<> playSample(
        std::shared_ptr<NeuralVoice>, QString, QString, std::stop_token stop) override {
        left = stop;
        co_return;
    }
    void stop() override {}
    std::stop_token left;
};

class TestReadAloudSettings : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init() { learner_->app->router.go("/settings"); }
    void choicesApplyAtOnceAndPersist();
    void selectionSurvivesFailedSample();
    void namesUninstalledVoices();
    void koreanMeaningsUseSystemVoice();
    void downloadsAndSelectsCharacters();
    void samplesEndWithPage();
    void cleanupTestCase() { learner_.reset(); }

private:
    void speak(AppLocale language) {
        resultOf(learner_->app->settings->language.set(language));
        learner_->app->router.push("/settings/read-aloud");
    }
    QString value(const char *key) const {
        return learner_->sees(key) ? learner_->find(key)->property("value").toString() : QString();
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestReadAloudSettings::initTestCase() {
    server_.addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

void TestReadAloudSettings::choicesApplyAtOnceAndPersist() {
    speak(AppLocale::en);
    const struct {
        const char *row, *option, *value;
    } cases[] = {{"listen-session-word-count", "listen-session-50", "50"},
        {"listen-word-repeats", "listen-word-repeats-2", "2×"},
        {"listen-meaning-repeats", "listen-meaning-repeats-3", "3×"},
        {"listen-example-repeats", "listen-example-repeats-2", "2×"},
        {"listen-speech-rate", "listen-rate-0.35", "0.35"},
        {"listen-gap-seconds", "listen-gap-2.0", "2.0s"}};
    for (const auto &[row, option, shown] : cases) {
        learner_->press(row);
        learner_->press(option);
        QTRY_COMPARE(value(row), shown);
    }
    learner_->start("/settings/read-aloud");
    QVERIFY(learner_->comesTo("/settings/read-aloud"));
    for (const auto &[row, option, shown] : cases) QCOMPARE(value(row), shown);
}

void TestReadAloudSettings::selectionSurvivesFailedSample() {
    speak(AppLocale::en);
    QCOMPARE(value("read-aloud-meaning-voice"), "Automatic (most natural voice)");
    learner_->press("read-aloud-meaning-voice");
    learner_->press("meaning-voice-gmw/en-US");
    QVERIFY(learner_->reads("notice", "Couldn't play the audio"));
    QCOMPARE(learner_->app->settings->voices.english.value()->identifier, "gmw/en-US");
    QCOMPARE(
        value("read-aloud-meaning-voice"), learner_->app->settings->voices.english.value()->name);
}

void TestReadAloudSettings::namesUninstalledVoices() {
    resultOf(learner_->app->settings->voices.english.set(
        TtsVoice{.name = "Grandmother", .locale = "en-us", .identifier = "mb/gone"}));
    speak(AppLocale::en);
    QCOMPARE(value("read-aloud-meaning-voice"), "Grandmother");
    learner_->press("read-aloud-meaning-voice");
    QVERIFY(learner_->sees("meaning-voice-mb/gone"));
    learner_->press("meaning-voice-auto");
    QTRY_VERIFY(!learner_->app->settings->voices.english.value());
}

void TestReadAloudSettings::koreanMeaningsUseSystemVoice() {
    speak(AppLocale::ko);
    QCOMPARE(value("read-aloud-meaning-voice"), "기본 음성");
    QVERIFY(!learner_->find("read-aloud-meaning-voice")->isEnabled());
}

void TestReadAloudSettings::downloadsAndSelectsCharacters() {
    speak(AppLocale::en);
    learner_->press("read-aloud-preview-zundamon");
    QVERIFY(learner_->app->kit.notices.text().startsWith("Download the voice pack first"));
    server_.injectFault({.path = "/voices/{pack}/{file}", .delay = std::chrono::seconds(2)});
    learner_->press("read-aloud-pack-download");
    learner_->press("read-aloud-pack-pause-resume");
    QVERIFY(learner_->reads("read-aloud-pack-state", "Paused"));
    server_.clearFaults();
    const ScreenReader reader;
    learner_->press("read-aloud-pack-pause-resume");
    const QPointF place = learner_->find("read-aloud-pack-state")->mapToScene({});
    QVERIFY(learner_->sees("read-aloud-pack-delete"));
    learner_->window.grabWindow();
    QVERIFY(learner_->find("read-aloud-voice-word"));  // appeared above it
    QCOMPARE(learner_->find("read-aloud-pack-state")->mapToScene({}).y(), place.y());
    QTRY_VERIFY(reader.announced.contains("Character voices · Downloaded and ready"));

    learner_->app->router.pop();
    speak(AppLocale::en);
    QTRY_COMPARE(value("read-aloud-voice-word"), "Zundamon");
    learner_->press("read-aloud-voice-word");
    learner_->press("read-aloud-option-amehareHau");
    QTRY_COMPARE(value("read-aloud-voice-word"), "Amehare Hau");
    QCOMPARE(value("read-aloud-voice-example"), "Zundamon");
    learner_->press("read-aloud-pack-delete");
    learner_->press("read-aloud-pack-delete-confirm");
    QVERIFY(learner_->sees("read-aloud-pack-download"));
    QTRY_VERIFY(!learner_->app->settings->voices.word.value());
}

void TestReadAloudSettings::samplesEndWithPage() {
    speak(AppLocale::en);
    learner_->press("read-aloud-pack-download");
    QVERIFY(learner_->sees("read-aloud-pack-delete"));
    App &app = *learner_->app;
    const std::function<void(ReadAloudSettings &)> samples[] = {
        [](ReadAloudSettings &page) { page.chooseVoice(""); },
        [](ReadAloudSettings &page) { page.characters()->preview("3"); }};
    for (const auto &play : samples) {
        FakeVoice voice;
        auto page =
            std::make_unique<ReadAloudSettings>(*app.settings, app.voicePacks, voice, app.ui);
        play(*page);
        QTRY_VERIFY(voice.left.stop_possible());
        QVERIFY(!voice.left.stop_requested());
        page.reset();
        QVERIFY(voice.left.stop_requested());
    }
}

QTEST_MAIN(TestReadAloudSettings)
#include "test_read_aloud_settings.moc"
