#include "config/platform.h"
#include "config/voice_settings.h"
#include "core/http/fake_http.h"
#include "native/sound/system_speech.h"
#include "result_of.h"
#include "speech/packs/voice_packs.h"
#include "speech/routing_read_aloud_player.h"
#include <QTemporaryDir>
#include <QtTest>

/// Records what is played. Playback ends at once, or when it is stopped.
struct FakeSink : WavSink {
    Task<Task<>> play(QByteArray wav, std::stop_token) override {
        stop();
        sounds += wav;
        playing.emplace();
        const Task<> sound = playing->wait();
        if (!lasting) stop();
        co_return sound;
    }
    void stop() override {
        if (playing) playing->set({});
    }
    bool lasting = false;
    QList<QByteArray> sounds;
    std::optional<Promise<void>> playing;
};

class TestReadAloudPlayer : public QObject {
    Q_OBJECT
    QTemporaryDir folder_;
    Preferences preferences_{folder_.path()};
    VoiceSettings voices_{preferences_};
    VoicePacks packs_{{.web = std::make_shared<FakeHttp>(), .folder = folder_.path()}, voices_};

private slots:
    void speaksEachLanguage_data();
    void speaksEachLanguage();
    void speaksReadingAsShown_data();
    void speaksReadingAsShown();
    void appliesSpeechRate();
    void onlyLatestTextIsPlayed();
    void ignoresEmptyText();
    void omitsSignsOfMeanings();
    void usesSelectedVoice();
    void reportsFailure();
    void fallsBackToSystemVoice();
    void charactersReadSingleKana();
};

/// Creates an installed pack of characters. Its placeholder needs no model.
static void installCharacters(const QTemporaryDir &folder) {
    QDir(folder.path()).mkpath("voicevox/open_jtalk_dic_utf_8-1.11");
    for (const char *file : {"open_jtalk_dic_utf_8-1.11/sys.dic", "0.vvm"})
        QVERIFY(QFile(folder.filePath("voicevox/") + file).open(QIODevice::WriteOnly));
}

/// In seconds, without leading and trailing silence.
static double lengthOf(const QByteArray &wav) {
    const auto rate = qFromLittleEndian<quint32>(wav.constData() + 24);
    const auto *samples = reinterpret_cast<const qint16 *>(wav.constData() + 44);
    const std::span<const qint16> all(samples, (wav.size() - 44) / 2);
    const auto loud = [](qint16 sample) { return std::abs(sample) > 1000; };
    return double(std::find_if(all.rbegin(), all.rend(), loud).base() -
               std::ranges::find_if(all, loud)) /
        rate;
}

void TestReadAloudPlayer::speaksEachLanguage_data() {
    QTest::addColumn<QString>("language");
    QTest::addColumn<QString>("text");
    QTest::addColumn<double>("seconds");
    QTest::newRow("Japanese") << "ja-JP" << "約束を守るのは大切だ。" << 2.0;
    QTest::newRow("Japanese on two lines") << "JA-jp" << "約束を\n守るのは大切だ。" << 2.0;
    QTest::newRow("Korean") << "ko-KR" << "약속을 지키는 것은 중요하다" << 2.0;
    QTest::newRow("English") << "en-US" << "Keeping a promise matters" << 1.5;
    QTest::newRow("no command") << "ja-JP" << "$(ls); 'rm' --help" << 2.5;
}

void TestReadAloudPlayer::speaksEachLanguage() {
    QFETCH(QString, language);
    QFETCH(QString, text);
    FakeSink sink;
    RoutingReadAloudPlayer player(sink, voices_, packs_);
    resultOf(player.speakUntilDone(text, language, VoiceSurface::Example));
    QCOMPARE(sink.sounds.size(), 1);
    QFETCH(double, seconds);
    const double length = lengthOf(sink.sounds[0]);
    QVERIFY2(length > seconds * 0.7 && length < seconds * 1.5, qPrintable(QString::number(length)));
}

void TestReadAloudPlayer::speaksReadingAsShown_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("reading");
    QTest::addColumn<QString>("asIf");  // spelling with the same pronunciation
    QTest::newRow("the first, not one day") << "一日" << "ついたち" << "ついたち";
    QTest::newRow("one day") << "一日" << "いちにち" << "一日";
    QTest::newRow("a syllable too many") << "静か" << "しずか" << "しずか";
    QTest::newRow("a word of a sentence")
        << "このボタンを押すと、ドアが開きます。" << "このボタンをおすと、ドアがあきます。"
        << "このボタンを押すと、ドアがあきます。";
    QTest::newRow("two words") << "米と味噌は、日本の食事に必要だ。"
                               << "こめとみそは、にほんのしょくじにひつようだ。"
                               << "こめとみそは、にほんの食事に必要だ。";
    QTest::newRow("a kanji that is read otherwise beside kana")
        << "何遍" << "なんべん" << "なんべん";
    QTest::newRow("the same with okurigana") << "其れ共" << "それとも" << "それとも";
    QTest::newRow("a kanji with too few syllables") << "背" << "せい" << "せい";
    QTest::newRow("a word of several kanji beside kana")
        << "医者に運動不足だと注意された。" << "いしゃにうんどうぶそくだとちゅういされた。"
        << "医者に運動ぶそくだと注意された。";
    QTest::newRow("は that is no particle") << "半年" << "はんねん" << "ハンネン";
    QTest::newRow("numbers") << "父は七時に三千円を払う。" << "ちちはしちじにさんぜんえんをはらう。"
                             << "父は七時に三千円を払う。";
    QTest::newRow("not kana") << "一日" << "tsuitachi" << "一日";
    QTest::newRow("no particle") << "は" << "は" << "ハ";
}

void TestReadAloudPlayer::speaksReadingAsShown() {
    FakeSink sink;
    RoutingReadAloudPlayer player(sink, voices_, packs_);
    QFETCH(QString, text);
    QFETCH(QString, reading);
    QFETCH(QString, asIf);
    resultOf(player.speakUntilDone(text, "ja-JP", VoiceSurface::Word, reading));
    resultOf(player.speakUntilDone(asIf, "ja-JP", VoiceSurface::Word));
    QCOMPARE(sink.sounds[0], sink.sounds[1]);
}

void TestReadAloudPlayer::appliesSpeechRate() {
    for (const char *language : {"ja-JP", "ko-KR"}) {
        FakeSink sink;
        RoutingReadAloudPlayer player(sink, voices_, packs_);
        const QString text = language[0] == 'j' ? "大切なことは何ですか" : "중요한 것은 무엇입니까";
        for (const double rate : {0.25, 0.5, 1.0})
            resultOf(resultOf(player.speak(text, language, VoiceSurface::Word, {}, {}, rate)));
        QVERIFY(lengthOf(sink.sounds[0]) > 1.4 * lengthOf(sink.sounds[1]));
        QVERIFY(lengthOf(sink.sounds[1]) > 1.4 * lengthOf(sink.sounds[2]));
    }
}

void TestReadAloudPlayer::onlyLatestTextIsPlayed() {
    FakeSink sink;
    sink.lasting = true;
    RoutingReadAloudPlayer player(sink, voices_, packs_);
    const auto first =
        player.speakUntilDone("一番目の長い文を読みます。", "ja-JP", VoiceSurface::Example);
    const auto second = player.speakUntilDone("二", "ja-JP", VoiceSurface::Word);
    resultOf(first);
    QTRY_COMPARE(sink.sounds.size(), 1);
    QVERIFY(lengthOf(sink.sounds[0]) < 1);
    QVERIFY(!second.settled());

    const auto third = player.speakUntilDone("三", "ja-JP", VoiceSurface::Word);
    player.stop();  // before the playback starts
    resultOf(second);
    resultOf(third);
    QCOMPARE(sink.sounds.size(), 1);

    std::stop_source left;
    const auto fourth =
        player.speakUntilDone("四", "ja-JP", VoiceSurface::Word, {}, left.get_token());
    left.request_stop();
    QTRY_VERIFY(fourth.settled());
    QCOMPARE(sink.sounds.size(), 1);
}

void TestReadAloudPlayer::ignoresEmptyText() {
    FakeSink sink;
    sink.lasting = true;
    RoutingReadAloudPlayer player(sink, voices_, packs_);
    const Task<> speech = resultOf(player.speak("話", "ja-JP", VoiceSurface::Word));
    resultOf(player.speakUntilDone("", "ja-JP", VoiceSurface::Word));
    QVERIFY(!speech.settled());
}

void TestReadAloudPlayer::omitsSignsOfMeanings() {
    const std::pair<const char *, const char *> cases[] = {
        {"~하는 편이다", "하는 편이다"}, {"가다/오다", "가다, 오다"}};
    FakeSink sink;
    RoutingReadAloudPlayer player(sink, voices_, packs_);
    for (const auto &[meaning, asIf] : cases) {
        sink.sounds.clear();
        for (const char *text : {meaning, asIf})
            resultOf(player.speakUntilDone(text, "ko-KR", VoiceSurface::Word));
        QCOMPARE(sink.sounds[0], sink.sounds[1]);
    }
}

void TestReadAloudPlayer::usesSelectedVoice() {
    const auto voices = resultOf(SystemSpeech::voices("en-US"));
    const auto other = std::ranges::find(voices, "gmw/en-US-nyc", &TtsVoice::identifier);
    QVERIFY(other != voices.end());
    FakeSink sink;
    RoutingReadAloudPlayer player(sink, voices_, packs_);
    const auto speak = [&] {
        resultOf(player.speakUntilDone("I thought of more water", "en-US", VoiceSurface::Word));
    };
    speak();
    speak();
    resultOf(voices_.english.set(*other));
    speak();
    QCOMPARE(sink.sounds[0], sink.sounds[1]);
    QVERIFY(sink.sounds[1] != sink.sounds[2]);
    QCOMPARE(VoiceSettings(preferences_).english.value(), std::optional(*other));
}

void TestReadAloudPlayer::reportsFailure() {
    FakeSink sink;
    RoutingReadAloudPlayer player(sink, voices_, packs_);
    QVERIFY_THROWS_EXCEPTION(
        std::runtime_error, resultOf(player.speakUntilDone("…", "ja-JP", VoiceSurface::Word)));
    const QByteArray path = qgetenv("PATH");
    qputenv("PATH", "/nowhere");  // without the speech programs
    const auto restore = qScopeGuard([path] { qputenv("PATH", path); });
    for (const char *language : {"ja-JP", "ko-KR"})
        QVERIFY_THROWS_EXCEPTION(std::runtime_error,
            resultOf(player.speakUntilDone("話", language, VoiceSurface::Word)));
    QCOMPARE(sink.sounds.size(), 0);
}

void TestReadAloudPlayer::fallsBackToSystemVoice() {
    QTemporaryDir folder;
    QDir(folder.path()).mkdir("supertonic");
    QFile marker(folder.filePath("supertonic/.installed-3"));  // without a model
    QVERIFY(marker.open(QIODevice::WriteOnly));
    marker.close();
    installCharacters(folder);
    const VoicePacks packs({.web = std::make_shared<FakeHttp>(), .folder = folder.path()}, voices_);
    resultOf(voices_.korean.set("F1"));
    resultOf(voices_.word.set(VoicevoxCharacter::zundamon));
    FakeSink sink;
    RoutingReadAloudPlayer player(sink, voices_, packs);
    QSignalSpy told(&player, &RoutingReadAloudPlayer::fellBack);
    for (const char *text : {"하나", "둘"}) {  // the other voice works between them
        resultOf(player.speakUntilDone(text, "ko-KR", VoiceSurface::Word));
        resultOf(player.speakUntilDone("話", "ja-JP", VoiceSurface::Word));
    }
    QCOMPARE(sink.sounds.size(), 4);
    QCOMPARE(told.size(), 1);
}

void TestReadAloudPlayer::charactersReadSingleKana() {
    QTemporaryDir folder;
    installCharacters(folder);
    const VoicePacks packs({.web = std::make_shared<FakeHttp>(), .folder = folder.path()}, voices_);
    resultOf(voices_.word.set(VoicevoxCharacter::zundamon));
    FakeSink sink;
    RoutingReadAloudPlayer player(sink, voices_, packs);
    QSignalSpy told(&player, &RoutingReadAloudPlayer::fellBack);
    for (const char *text : {"は", "ハ", "わ"})
        resultOf(player.speakUntilDone(text, "ja-JP", VoiceSurface::Word));
    QCOMPARE(sink.sounds[0], sink.sounds[1]);
    QVERIFY(sink.sounds[0] != sink.sounds[2]);
    QCOMPARE(told.size(), 0);
}

QTEST_GUILESS_MAIN(TestReadAloudPlayer)
#include "test_read_aloud_player.moc"
