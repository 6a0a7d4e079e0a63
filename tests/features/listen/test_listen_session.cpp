#include "config/settings.h"
#include "features/listen/listen_session.h"
#include "native/sound/sound_library.h"
#include "result_of.h"
#include <QTemporaryDir>
#include <QtTest>

using namespace std::chrono_literals;

/// Records what is spoken. Playback ends at once, or when the test says so.
struct FakeVoice : ReadAloudPlayer {
    Task<Task<>> speak(QString text, QString language, VoiceSurface surface, QString reading,
        std::stop_token, double wanted) override {
        rate = wanted;
        if (silent) throw NoSoundOutput("There is no sound output");
        if (failures-- > 0) throw std::runtime_error("The voice fails");
        stop();
        said +=
            text + reading + " " + language + (surface == VoiceSurface::Example ? " example" : "");
        speech.emplace();
        const Task<> end = speech->wait();
        if (preparing) co_await preparing->wait();
        if (!slow) stop();
        co_return end;
    }
    void stop() override {
        if (speech) speech->set({});
    }

    QStringList said;
    std::optional<Promise<void>> speech, preparing;
    bool slow = true, silent = false;
    int failures = 0;  // of the next texts
    double rate = 0;
};

static Task<QList<ListenCard>> given(QObject &, QList<ListenCard> cards) { co_return cards; }

class TestListenSession : public QObject {
    Q_OBJECT
private slots:
    void init();
    void appliesSettings();
    void pausesAndResumes();
    void repeatsUnheardPart();
    void gapElapsesWhilePaused();
    void skipsCards();
    void pausesForOtherSpeech();
    void skipsUnreadableText();
    void pausesWithoutOutput();
    void reportsFailureOnlyOnItsCard();
    void readsCorrectedWords();
    void skipsDeletedWords();
    void stopsWhenPageCloses();

private:
    /// Reads cards with these terms, the meaning "meaning", and sentences that end in a full stop.
    ListenSession &listen(const QStringList &terms, double gap = 0);

    QTemporaryDir folder_;
    Preferences preferences_{folder_.path()};
    std::unique_ptr<Settings> settings_;
    std::unique_ptr<FakeVoice> voice_;
    std::unique_ptr<ListenSession> session_;
};

void TestListenSession::init() {
    session_.reset();
    settings_ = std::make_unique<Settings>(preferences_);
    resultOf(settings_->language.set(AppLocale::en));
    voice_ = std::make_unique<FakeVoice>();
}

ListenSession &TestListenSession::listen(const QStringList &terms, double gap) {
    resultOf(settings_->listen.gapSeconds.set(gap));
    QList<ListenCard> cards;
    for (const QString &term : terms)
        cards += {{.id = term, .meaning = "meaning", .term = term},
            ExampleSentence{.sentence = term + "。"}};
    session_ = std::make_unique<ListenSession>(
        *voice_, *settings_, [cards](QObject &owner) { return given(owner, cards); });
    session_->loadIfStale();
    return *session_;
}

void TestListenSession::appliesSettings() {
    resultOf(settings_->listen.wordRepeats.set(2));
    resultOf(settings_->listen.speechRate.set(0.65));
    voice_->slow = false;
    const ListenCard bare{{.meaning = " ", .term = "空"}, {}},
        full{{.meaning = "cat", .reading = "ねこ", .term = "猫"},
            ExampleSentence{.sentence = "猫だ。", .reading = "ねこだ。"}};
    session_ = std::make_unique<ListenSession>(
        *voice_, *settings_, [=](QObject &owner) { return given(owner, {bare, full}); });
    resultOf(settings_->listen.gapSeconds.set(0.02));
    session_->loadIfStale();
    QTRY_VERIFY(session_->state().completed);
    QCOMPARE(voice_->said,
        QStringList({"空 ja-JP", "空 ja-JP", "猫ねこ ja-JP", "猫ねこ ja-JP", "cat en-US",
            "猫だ。ねこだ。 ja-JP example"}));
    QCOMPARE(voice_->rate, 0.65);
    QCOMPARE(session_->state().position(), 2);
    resultOf(settings_->listen.wordRepeats.set(1));
}

void TestListenSession::pausesAndResumes() {
    ListenSession &session = listen({"一", "二"});
    QTRY_COMPARE(voice_->said, QStringList("一 ja-JP"));
    QCOMPARE(session.state().phase, ListenPhase::Word);
    session.pause();
    session.pause();
    QTest::qWait(50);
    QCOMPARE(voice_->said.size(), 1);
    QVERIFY(!session.state().playing);

    session.play();  // continues after the interrupted part
    session.play();
    QTRY_COMPARE(voice_->said.size(), 2);
    QCOMPARE(voice_->said.last(), "meaning en-US");
    QCOMPARE(session.state().phase, ListenPhase::Meaning);
    QTest::qWait(50);
    QCOMPARE(voice_->said.size(), 2);
}

void TestListenSession::repeatsUnheardPart() {
    voice_->preparing.emplace();
    ListenSession &session = listen({"一"}, 60);
    QTRY_COMPARE(voice_->said, QStringList("一 ja-JP"));
    session.pause();
    session.play();
    QTRY_COMPARE(voice_->said, QStringList({"一 ja-JP", "一 ja-JP"}));
}

void TestListenSession::gapElapsesWhilePaused() {
    ListenSession &session = listen({"一"}, 2);
    QTRY_COMPARE(voice_->said.size(), 1);
    session.pause();
    session.play();
    QTest::qWait(100);
    QCOMPARE(voice_->said.size(), 1);
    session.pause();
    QTest::qWait(2000);
    QCOMPARE(voice_->said.size(), 1);
    session.play();
    QTRY_COMPARE(voice_->said.size(), 2);
}

void TestListenSession::skipsCards() {
    ListenSession &session = listen({"一", "二"});
    QTRY_COMPARE(voice_->said.size(), 1);
    const auto says = [&](const char *text) {
        return waitUntil([&] { return voice_->said.last() == text; });
    };
    session.pause();
    session.skipNext();  // starts the playback
    QVERIFY(says("二 ja-JP"));
    QVERIFY(session.state().playing);
    resultOf(settings_->language.set(AppLocale::ko));  // the meanings of these cards are in English
    session.skipPrevious();
    QVERIFY(says("一 ja-JP"));
    voice_->stop();
    QVERIFY(says("meaning en-US"));
    session.skipPrevious();  // restarts the first card
    QVERIFY(says("一 ja-JP"));

    session.skipNext();
    session.skipNext();
    QVERIFY(session.state().completed);
    const auto end = session.state();
    QTest::qWait(50);
    const QStringList said = voice_->said;
    for (const auto press : {&ListenSession::play, &ListenSession::pause, &ListenSession::skipNext,
             &ListenSession::skipPrevious})
        (session.*press)();
    QTest::qWait(50);
    QCOMPARE(voice_->said, said);
    QCOMPARE(session.state(), end);
}

void TestListenSession::pausesForOtherSpeech() {
    ListenSession &session = listen({"一", "二"});
    QTRY_COMPARE(voice_->said.size(), 1);
    emit voice_->needed();
    voice_->speakUntilDone("猫", "ja-JP", VoiceSurface::Word).detach();
    QTest::qWait(50);
    QCOMPARE(voice_->said.last(), "猫 ja-JP");
    QVERIFY(!voice_->speech->wait().settled());
    QVERIFY(!session.state().playing);
}

void TestListenSession::skipsUnreadableText() {
    voice_->failures = 6;
    ListenSession &session = listen({"一", "二"});
    QTRY_VERIFY(session.state().completed);
    QVERIFY(session.state().speakFailed);
}

void TestListenSession::pausesWithoutOutput() {
    voice_->silent = true;
    ListenSession &session = listen({"一", "二"});
    QTRY_VERIFY(session.state().outputMissing);
    QVERIFY(!session.state().playing);
    session.play();
    QTest::qWait(50);
    QVERIFY(!session.state().playing);

    voice_->silent = false;
    session.play();
    QTRY_COMPARE(voice_->said, QStringList("一 ja-JP"));
    QVERIFY(!session.state().outputMissing);
}

void TestListenSession::reportsFailureOnlyOnItsCard() {
    voice_->failures = 1;
    ListenSession &session = listen({"一", "二"});
    for (const char *text : {"meaning en-US", "一。 ja-JP example"}) {
        QTRY_VERIFY(voice_->said.contains(text));
        QVERIFY(session.state().speakFailed);
        voice_->stop();
    }
    QTRY_COMPARE(voice_->said.last(), "二 ja-JP");
    QVERIFY(!session.state().speakFailed);
}

void TestListenSession::readsCorrectedWords() {
    ListenSession &session = listen({"海", "山"});
    QTRY_COMPARE(session.state().total(), 2);
    WordResponse word = session.state().cards[1].word;
    word.meaning = "hill";
    session.update(word.id, word);
    session.skipNext();
    QTRY_COMPARE(voice_->said.last(), "山 ja-JP");
    voice_->stop();
    QTRY_COMPARE(voice_->said.last(), "hill en-US");
}

void TestListenSession::skipsDeletedWords() {
    ListenSession &session = listen({"一", "二", "三", "四"});
    QTRY_COMPARE(session.state().total(), 4);
    session.skipNext();
    QTRY_COMPARE(voice_->said.last(), "二 ja-JP");
    for (const char *deleted : {"一", "二", "三"}) session.remove(deleted);
    QCOMPARE(session.state().position(), 1);
    session.skipNext();
    QTRY_COMPARE(voice_->said.last(), "四 ja-JP");
}

void TestListenSession::stopsWhenPageCloses() {
    Promise<QList<ListenCard>> cards;
    session_ = std::make_unique<ListenSession>(
        *voice_, *settings_, [&](QObject &) { return cards.wait(); });
    session_->loadIfStale();
    QTest::qWait(10);
    session_->stopSession();
    cards.set({{{.term = "一"}, {}}});
    QTRY_COMPARE(session_->state().total(), 1);
    QTest::qWait(50);
    QCOMPARE(voice_->said, QStringList());

    listen({"一"});
    QTRY_COMPARE(voice_->said.size(), 1);
    session_.reset();
    QTest::qWait(50);
    QCOMPARE(voice_->said.size(), 1);
    QVERIFY(voice_->speech->wait().settled());
}

QTEST_GUILESS_MAIN(TestListenSession)
#include "test_listen_session.moc"
