#include "config/settings.h"
#include "config/platform.h"
#include "core/http/curl_client.h"
#include "core/http/fake_http.h"
#include "devserver/dev_server.h"
#include "full_disk.h"
#include "result_of.h"
#include "speech/packs/voice_packs.h"
#include <QDir>
#include <QTemporaryDir>
#include <QtTest>

/// Downloading placeholder voices from the development server.
class TestVoicePacks : public QObject {
    Q_OBJECT
private slots:
    void init();
    void speaksAfterInstallation_data();
    void speaksAfterInstallation();
    void resumesDownload_data();
    void resumesDownload();
    void resumesAfterLostConnection_data();
    void resumesAfterLostConnection();
    void repairsDamagedFiles();
    void cancelDeletesFiles();
    void rejectsWrongChecksum_data();
    void rejectsWrongChecksum();
    void voiceWithoutSoundFails();
    void retriesFailedVoice();
    void freesFullDisk();
    void followsOnlySafeRedirects_data();
    void followsOnlySafeRedirects();
    void cleanup() { packs_.reset(); }

private:
    void start() {
        packs_.reset();
        packs_ = std::make_unique<VoicePacks>(around_, voices_);
    }
    bool comesTo(VoicePack &pack, VoicePackStatus status) {
        return waitUntil([&] { return pack.status() == status; });
    }
    qint64 sizeOf(const QString &name) const { return QFileInfo(folder_->filePath(name)).size(); }

    DevServer server_{{.writingPause = std::chrono::milliseconds(5)}};
    std::unique_ptr<QTemporaryDir> folder_;
    std::unique_ptr<QTemporaryDir> kept_ = std::make_unique<QTemporaryDir>();
    Preferences preferences_{kept_->path()};
    VoiceSettings voices_{preferences_};
    Platform around_;
    std::unique_ptr<VoicePacks> packs_;
};

void TestVoicePacks::init() {
    folder_ = std::make_unique<QTemporaryDir>();
    around_ = {.web = std::make_shared<CurlClient>(),
        .server = QByteArray::fromStdString(server_.url()),
        .folder = folder_->path()};
    start();
}

void TestVoicePacks::speaksAfterInstallation_data() {
    QTest::addColumn<bool>("korean");
    QTest::newRow("characters") << false;
    QTest::newRow("Korean") << true;
}

void TestVoicePacks::speaksAfterInstallation() {
    QFETCH(bool, korean);
    const auto pack = [&]() -> VoicePack & { return korean ? packs_->korean : packs_->characters; };
    pack().install();
    QVERIFY(comesTo(pack(), VoicePackStatus::ready));
    const auto chosen = [&] {
        return korean ? voices_.korean.value() == "F1"
                      : voices_.word.value() == VoicevoxCharacter::zundamon;
    };
    QTRY_VERIFY(chosen());
    start();
    QCOMPARE(pack().status(), VoicePackStatus::ready);
    const QString text = korean ? "안녕하세요" : "こんにちは。", voice = korean ? "M1" : "8";
    const QByteArray wav = resultOf(pack().voice()->synthesize(text, voice));
    QVERIFY(wav.startsWith("RIFF") && wav.size() > 10000);
    // the result is random, so this must come from the cache
    QCOMPARE(resultOf(pack().voice()->synthesize(text, voice)), wav);
    resultOf(pack().remove());
    QVERIFY(!pack().voice());
    QTRY_VERIFY(!chosen());
    QVERIFY(QDir(folder_->path()).isEmpty());
}

void TestVoicePacks::resumesDownload_data() {
    QTest::addColumn<QString>("what");
    for (const char *what : {"paused", "the program ended", "a captive portal gave its page"})
        QTest::newRow(what) << what;
}

void TestVoicePacks::resumesDownload() {
    QFETCH(QString, what);
    const QString part = "voicevox/0.vvm.part";
    packs_->characters.install();
    QTRY_VERIFY(sizeOf(part) > 2 << 20);
    if (what == "paused") {
        packs_->characters.pause();
        QTest::qWait(100);
        const qint64 size = sizeOf(part);
        QTest::qWait(200);
        QCOMPARE(sizeOf(part), size);
        packs_->characters.resume();
    } else if (what == "a captive portal gave its page") {
        packs_->characters.pause();
        server_.injectFault(
            {.path = "/files/0.vvm", .status = 200, .body = "<html>Sign in</html>"});
        packs_->characters.resume();
        QVERIFY(comesTo(packs_->characters, VoicePackStatus::failed));
        server_.clearFaults();
        packs_->characters.install();
    } else {
        start();
        QCOMPARE(packs_->characters.status(), VoicePackStatus::absent);
        packs_->characters.install();
    }
    const qint64 before = sizeOf(part);
    QVERIFY(before > 2 << 20);
    QVERIFY(comesTo(packs_->characters, VoicePackStatus::ready));
    QCOMPARE(sizeOf("voicevox/0.vvm"), 20 << 20);
}

void TestVoicePacks::resumesAfterLostConnection_data() {
    QTest::addColumn<bool>("givesTheRest");
    QTest::newRow("the server gives the rest") << true;
    QTest::newRow("it gives all again") << false;
}

void TestVoicePacks::resumesAfterLostConnection() {
    QFETCH(bool, givesTheRest);
    const QByteArray whole = "0123456789";
    FakeHttp web;
    web.answer = [&](const HttpRequest &request) {
        const bool dropsConnection = web.requests.size() == 1,
                   rest = givesTheRest &&
            request.headers.contains(std::pair<QByteArray, QByteArray>("Range", "bytes=4-"));
        const QByteArray body = rest ? whole.mid(4) : whole;
        const HttpResponse head{
            rest ? 206 : 200, {{"Content-Length", QByteArray::number(body.size())}}};
        request.onResponse(head);
        request.onData(dropsConnection ? body.first(4) : body);
        if (dropsConnection) throw HttpFailure(HttpFailure::ConnectionError, "lost");
        return head;
    };
    Download download(web);
    resultOf(
        download.fetch("https://voices.example/0", folder_->filePath("0"), [](qint64, qint64) {}));
    QFile file(folder_->filePath("0"));
    QVERIFY(file.open(QIODevice::ReadOnly));
    QCOMPARE(file.readAll(), whole);
    QCOMPARE(web.requests.size(), 2);
}

void TestVoicePacks::repairsDamagedFiles() {
    packs_->korean.install();
    QVERIFY(comesTo(packs_->korean, VoicePackStatus::ready));
    QFile::remove(folder_->filePath("supertonic/.installed-3"));
    QFile style(folder_->filePath("supertonic/M1.json"));
    QVERIFY(style.resize(100));
    start();
    QCOMPARE(packs_->korean.status(), VoicePackStatus::absent);
    packs_->korean.install();
    QVERIFY(comesTo(packs_->korean, VoicePackStatus::ready));
    QVERIFY(style.size() > 100);
}

void TestVoicePacks::cancelDeletesFiles() {
    packs_->characters.install();
    QTRY_VERIFY(sizeOf("voicevox/0.vvm.part") > 0);
    packs_->characters.cancel();
    QCOMPARE(packs_->characters.status(), VoicePackStatus::cancelled);
    QTRY_VERIFY(QDir(folder_->path()).isEmpty());
    packs_->characters.install();
    QVERIFY(comesTo(packs_->characters, VoicePackStatus::ready));
}

void TestVoicePacks::rejectsWrongChecksum_data() {
    QTest::addColumn<int>("status");
    QTest::newRow("the server has none") << 404;
    QTest::newRow("damaged on its way") << 200;
}

void TestVoicePacks::rejectsWrongChecksum() {
    QFETCH(int, status);
    server_.injectFault({.path = "/files/0.vvm", .status = status, .body = "nonsense"});
    packs_->characters.install();
    QVERIFY(comesTo(packs_->characters, VoicePackStatus::failed));
    server_.clearFaults();
    packs_->characters.install();
    QVERIFY(comesTo(packs_->characters, VoicePackStatus::ready));
}

void TestVoicePacks::voiceWithoutSoundFails() {
    struct Mute : SpeechModel {
        QByteArray synthesize(const QString &, const QString &) override { return {}; }
    };
    NeuralVoice voice([] { return new Mute; });
    // falls back to the system's voice
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(voice.synthesize("話", "3")));
}

/// Also while somebody listens, so that the requests never pause.
void TestVoicePacks::retriesFailedVoice() {
    struct Hum : SpeechModel {
        QByteArray synthesize(const QString &, const QString &) override {
            return "RIFF" + QByteArray(100, 'w');
        }
    };
    int attempts = 0, requests = 0;
    NeuralVoice voice(
        [&]() -> SpeechModel * {
            if (++attempts == 1) throw std::runtime_error("There is too little memory");
            return new Hum;
        },
        std::chrono::milliseconds(300));
    const auto speaks = [&] {
        try {
            return !resultOf(voice.synthesize(QString::number(++requests), "3")).isEmpty();
        } catch (const std::runtime_error &) { return false; }
    };
    QVERIFY(waitUntil(speaks));
    QVERIFY(requests > 3);
    QCOMPARE(attempts, 2);
}

void TestVoicePacks::freesFullDisk() {
    const QString part = "voicevox/0.vvm.part";
    QSignalSpy refused(&packs_->characters, &VoicePack::refused);
    packs_->characters.install();
    QTRY_VERIFY(sizeOf(part) > 2 << 20);
    {
        const FullDisk full;
        QVERIFY(comesTo(packs_->characters, VoicePackStatus::failed));
    }
    QCOMPARE(refused.size(), 1);
    QTRY_VERIFY(!QFile::exists(folder_->filePath("voicevox")));
    packs_->characters.install();
    QVERIFY(comesTo(packs_->characters, VoicePackStatus::ready));
}

void TestVoicePacks::followsOnlySafeRedirects_data() {
    QTest::addColumn<QByteArray>("location");  // target of the redirect
    QTest::addColumn<int>("requests");
    QTest::newRow("not secure") << QByteArray("http://files.example/0") << 1;
    QTest::newRow("a file of this device") << QByteArray("file:///etc/passwd") << 1;
    QTest::newRow("without end") << QByteArray("https://files.example/") << 6;
}

void TestVoicePacks::followsOnlySafeRedirects() {
    QFETCH(QByteArray, location);
    const auto web = std::make_shared<FakeHttp>();
    web->answer = [&](const HttpRequest &) -> HttpResponse {
        throw HttpFailure(
            HttpResponse{302, {{"Location", location + QByteArray::number(web->requests.size())}}});
    };
    VoicePacks packs(
        {.web = web, .server = "https://voices.example", .folder = folder_->path()}, voices_);
    packs.characters.install();
    QVERIFY(comesTo(packs.characters, VoicePackStatus::failed));
    QTEST(int(web->requests.size()), "requests");
}

QTEST_MAIN(TestVoicePacks)
#include "test_voice_packs.moc"
