#include "native/sound/sound_library.h"
#include "native/sound/sound_server.h"
#include "native/sound/wav_sink.h"
#include "result_of.h"
#include <QtTest>

/// A sound of constant samples.
static QByteArray sound(int level, int milliseconds) {
    const qint16_le sample(level);
    QByteArray wav = "RIFF----WAVEfmt " +
        QByteArray::fromHex(
            "10000000"
            "0100"
            "0100"
            "401f0000"
            "803e0000"
            "0200"
            "1000") +
        "data----";
    for (int i = 0; i < 8 * milliseconds; ++i)
        wav.append(reinterpret_cast<const char *>(&sample), 2);
    return wav;
}

class TestDesktopSound : public QObject {
    Q_OBJECT
private slots:
    void init();
    void playsToEnd();
    void newSoundStopsPrevious();
    void tokenStopsOnlyItsSound();
    void reportsLostOutput();
    void reportsLostServer();
    void reportsInvalidSound();
};

void TestDesktopSound::init() {
    if (!SoundServer::installed()) QSKIP("pulseaudio is not installed");
}

void TestDesktopSound::playsToEnd() {
    SoundServer server;
    DesktopWavSink sink;
    const Task<> playing = resultOf(sink.play(sound(8000, 1500)));
    QVERIFY(!playing.settled());
    resultOf(playing);
    QTRY_VERIFY(server.heard()[8000] > 1450);  // the server drops the first moment
    QVERIFY(server.heard()[8000] <= 1500);
}

void TestDesktopSound::newSoundStopsPrevious() {
    SoundServer server;
    DesktopWavSink sink;
    const Task<> first = resultOf(sink.play(sound(4000, 60'000)));
    const Task<> second = resultOf(sink.play(sound(8000, 60'000)));
    resultOf(first);
    QTRY_VERIFY(server.heard()[8000] > 200);
    QVERIFY(!second.settled());
    sink.stop();
    resultOf(second);
    QCOMPARE(server.heard().keys(), (QList{4000, 8000}));  // never mixed
}

void TestDesktopSound::tokenStopsOnlyItsSound() {
    SoundServer server;
    DesktopWavSink sink;
    std::stop_source first, second;
    resultOf(resultOf(sink.play(sound(4000, 100), first.get_token())));
    const Task<> playing = resultOf(sink.play(sound(8000, 60'000), second.get_token()));
    first.request_stop();
    QTest::qWait(200);
    QVERIFY(!playing.settled());
    second.request_stop();
    QTRY_VERIFY(playing.settled());
}

void TestDesktopSound::reportsLostOutput() {
    SoundServer server;
    DesktopWavSink sink;
    const Task<> playing = resultOf(sink.play(sound(8000, 60'000)));
    server.loseOutput();
    QVERIFY_THROWS_EXCEPTION(NoSoundOutput, resultOf(playing));
    QVERIFY_THROWS_EXCEPTION(NoSoundOutput, resultOf(resultOf(sink.play(sound(8000, 100)))));
}

void TestDesktopSound::reportsLostServer() {
    DesktopWavSink sink;
    {
        SoundServer server;
        const Task<> playing = resultOf(sink.play(sound(8000, 60'000)));
        server.kill();
        QVERIFY_THROWS_EXCEPTION(NoSoundOutput, resultOf(playing));
    }
    QVERIFY_THROWS_EXCEPTION(NoSoundOutput, resultOf(resultOf(sink.play(sound(8000, 100)))));
    SoundServer next;
    resultOf(resultOf(sink.play(sound(8000, 100))));
}

void TestDesktopSound::reportsInvalidSound() {
    SoundServer server;
    DesktopWavSink sink;
    for (const QByteArray &wav : {QByteArray(), QByteArray("RIFF"), QByteArray(100, 'x'),
             QByteArray("RIFF") + QByteArray(100, '\0')})
        QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(resultOf(sink.play(wav))));
}

QTEST_GUILESS_MAIN(TestDesktopSound)
#include "test_desktop_sound.moc"
