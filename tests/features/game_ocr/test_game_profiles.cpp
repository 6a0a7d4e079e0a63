#include "assistive_technology.h"
#include "config/settings.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/keys/byok_key_storage.h"
#include "features/game_ocr/profiles/game_profile_controller.h"
#include "features/game_ocr/profiles/game_profile_editor.h"
#include "features/game_ocr/profiles/game_profile_lines.h"
#include "features/game_ocr/words/game_vocabulary_controller.h"
#include "game/played_game.h"
#include "game_ocr_texts.h"
#include "host/pictures_of_text.h"
#include "host/screen/game_ocr_host_bridge.h"
#include "learner.h"
#include "result_of.h"

/// Creating a game profile and recording its text.
class TestGameProfiles : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void createsProfile();
    void tabPassesPicture();
    void confirmsBeforeLosingEdits_data();
    void confirmsBeforeLosingEdits();
    void findsGameThatStartsLater();
    void readsRegions();
    void findsGameAgain();
    void readsCoveredWindow();
    void showsRegionsOfResizedWindow();
    void showsHistory();
    void readsRegionWithAssistant();
    void readsAutomaticallyWithAssistant();
    void pagesThroughLongHistory();
    void isPrivateToLearner();
    void cleanupTestCase() {
        const Platform platform = learner_->app->platform;  // the host needs them until its end
        learner_->app.reset();
        host_.reset();
        reader_.reset();
    }

private:
    GameProfileController &profiles() {
        return learner_->app->session->service<GameProfileController>();
    }
    QString sourceText() {
        return learner_->app->session->service<GameVocabularyController>().state().sourceText;
    }
    bool reads(const QString &text) {
        return waitUntil(
            [&] { return wrongLetters(lettersOf(sourceText()), lettersOf(text)) <= 2; });
    }
    void drag(QRectF frame) {
        learner_->window.grabWindow();  // the layout is complete
        const QQuickItem &canvas = *learner_->find("game-profile-region-draw");
        const auto at = [&](QPointF place) {
            return canvas.mapToScene({place.x() * canvas.width(), place.y() * canvas.height()})
                .toPoint();
        };
        QTest::mousePress(&learner_->window, Qt::LeftButton, {}, at(frame.topLeft()));
        QTest::mouseMove(&learner_->window, at(frame.center()));
        QTest::mouseMove(&learner_->window, at(frame.bottomRight()));
        QTest::mouseRelease(&learner_->window, Qt::LeftButton, {}, at(frame.bottomRight()));
    }
    void see(const char *name) {
        if (const QString folder = qEnvironmentVariable("SEEN"); !folder.isEmpty())
            QTest::qWait(600), learner_->window.grabWindow().save(folder + '/' + name + ".png");
    }

    DevServer server_{{.gameText = gameLine}};
    std::unique_ptr<Learner> learner_;
    std::unique_ptr<OcrService> reader_;
    std::unique_ptr<GameOcrHostBridge> host_;
    std::unique_ptr<PlayedGame> game_;
};

void TestGameProfiles::initTestCase() {
    for (const char *address : {"a@b.c", "d@e.f"}) server_.addAccount(address, "kotoba42");
    learner_ = std::make_unique<Learner>(server_);
    HostChannels &channels = *learner_->app->platform.host;
    reader_ = std::make_unique<OcrService>(channels);
    host_ = std::make_unique<GameOcrHostBridge>(
        channels, *reader_, *learner_->app->platform.preferences);
    game_ = std::make_unique<PlayedGame>();
    game_->say("駅前の喫茶店で待っていた。");
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->router.go("/game-ocr");
}

void TestGameProfiles::createsProfile() {
    learner_->press("game-profile-settings-create");
    learner_->type("game-profile-name-input", "Game");
    QVERIFY(waitUntil([&] {
        return learner_->find("game-profile-target-open") &&
            learner_->find("game-profile-target-open")->isEnabled();
    }));
    learner_->press("game-profile-target-open");
    learner_->press("game-profile-target-select-0");
    QVERIFY(learner_->sees("game-profile-region-draw"));
    see("drawing");
    drag({0.04, 0.7, 0.92, 0.27});
    drag({0.2, 0.1, 0.6, 0.5});
    see("editor");
    learner_->type("game-profile-region-name-1", "Menu");
    learner_->press("game-profile-region-up-1");
    QVERIFY(learner_->reads("game-profile-region-name-0", "Menu"));
    learner_->pressKey(Qt::Key_Return);  // the focus has gone along
    QVERIFY(learner_->reads("game-profile-region-name-1", "Menu"));
    learner_->press("game-profile-settings-save");
    QTRY_VERIFY(!learner_->find("game-profile-name-input"));
    QVERIFY(waitUntil([&] { return profiles().isActive() && !profiles().state().loading; }));
    QCOMPARE(profiles().active()->regions.size(), 2);
    QCOMPARE(profiles().active()->target.title, "小さなゲーム");
}

/// Without drawing on it, and also past an area that is being drawn.
void TestGameProfiles::tabPassesPicture() {
    learner_->press("game-profile-settings-select");
    learner_->press("game-profile-select-edit-0");
    QVERIFY(learner_->sees("game-profile-region-draw"));
    QQuickItem *canvas = learner_->find("game-profile-region-draw");
    const auto isDrawn = [&] { return !canvas->property("drawn").toRectF().isEmpty(); };
    canvas->forceActiveFocus();
    for (const bool drawn : {false, true}) {
        if (drawn) learner_->pressKey(Qt::Key_Up);
        for (const auto key : {Qt::Key_Tab, Qt::Key_Backtab}) {
            learner_->pressKey(Qt::Key_Shift);
            learner_->pressKey(key);
            QVERIFY(!canvas->hasActiveFocus());
            QCOMPARE(isDrawn(), drawn);
            canvas->forceActiveFocus();
        }
    }
    learner_->pressKey(Qt::Key_Escape);  // only removes the area
    QVERIFY(!isDrawn());
    learner_->pressKey(Qt::Key_Escape);
    QTRY_VERIFY(!learner_->find("game-profile-name-input"));
}

void TestGameProfiles::confirmsBeforeLosingEdits_data() {
    QTest::addColumn<std::function<void(Learner &)>>("turnAway");
    const auto row = [](const char *name, std::function<void(Learner &)> turnAway) {
        QTest::newRow(name) << turnAway;
    };
    row("Escape", [](auto &learner) { learner.pressKey(Qt::Key_Escape); });
    row("a press beside it",
        [](auto &learner) { QTest::mouseClick(&learner.window, Qt::LeftButton, {}, {600, 30}); });
    row("the way back", [](auto &learner) { learner.app->router.back(); });
}

void TestGameProfiles::confirmsBeforeLosingEdits() {
    QFETCH(std::function<void(Learner &)>, turnAway);
    const auto edit = [&] {
        learner_->press("game-profile-settings-select");
        learner_->press("game-profile-select-edit-0");
        QVERIFY(learner_->sees("game-profile-region-draw"));
    };
    edit();
    turnAway(*learner_);
    QTRY_VERIFY(!learner_->find("game-profile-name-input"));  // no unsaved changes
    edit();
    learner_->find("game-profile-region-draw")->forceActiveFocus();
    const ScreenReader reader;
    learner_->pressKey(Qt::Key_Up);  // shows a region
    QTRY_COMPARE(
        reader.announced.value(0), GameOcrTexts(learner_->app->texts).areaPlace(10, 70, 90, 95));
    learner_->pressKey(Qt::Key_Return);
    turnAway(*learner_);
    learner_->press("quelta-confirm-cancel");
    QTRY_VERIFY(!learner_->find("quelta-confirm-cancel"));
    QVERIFY(learner_->sees("game-profile-region-name-2"));
    turnAway(*learner_);
    learner_->press("quelta-confirm-accept");
    QTRY_VERIFY(!learner_->find("game-profile-name-input"));
    QVERIFY(!learner_->find("quelta-confirm-accept"));
    QCOMPARE(learner_->location(), "/game-ocr");
    QCOMPARE(profiles().active()->regions.size(), 2);
}

void TestGameProfiles::findsGameThatStartsLater() {
    game_.reset();
    learner_->press("game-profile-settings-select");
    learner_->press("game-profile-select-edit-0");
    QVERIFY(waitUntil([&] {
        return learner_->find("game-profile-target-open") &&
            learner_->find("game-profile-target-open")->isEnabled();
    }));
    QVERIFY(!learner_->find("game-profile-region-draw"));
    game_ = std::make_unique<PlayedGame>();
    game_->say("駅前の喫茶店で待っていた。");
    learner_->press("game-profile-target-refresh");
    QVERIFY(learner_->sees("game-profile-region-draw"));
    learner_->app->router.back();  // the game may have the keyboard focus
    QTRY_VERIFY(!learner_->find("game-profile-name-input"));
}

void TestGameProfiles::readsRegions() {
    learner_->press("game-profile-capture-toggle");
    QVERIFY2(
        reads("駅前の喫茶店で待っていた。"), qPrintable(sourceText() + profiles().state().code));
    game_->say("約束の時間まで、あと少し。|もう少し待つ|先に帰る");
    QVERIFY2(reads("約束の時間まで、あと少し。もう少し待つ先に帰る"), qPrintable(sourceText()));
    learner_->press("game-profile-results-toggle");
    see("results");
    learner_->press("game-profile-results-toggle");
}

/// The recognition waits for the window meanwhile, even beside another game of the same program.
void TestGameProfiles::findsGameAgain() {
    PlayedGame other({"-qwindowtitle", "別の物語"});
    other.say("誰にも言わないでね、秘密だよ。");
    game_->say("次の町まで、まだ遠い。");
    QVERIFY2(reads("次の町まで、まだ遠い。"), qPrintable(sourceText()));
    game_.reset();
    QTRY_COMPARE(profiles().state().code, "targetMissing");
    see("missing");
    QVERIFY(profiles().state().running);
    game_ = std::make_unique<PlayedGame>(QStringList{"-qwindowtitle", "小さなゲーム 第二章"});
    game_->say("また会えて、うれしいよ。");
    QVERIFY2(reads("また会えて、うれしいよ。"), qPrintable(sourceText()));
    QCOMPARE(profiles().state().code, "");
    for (const OcrObservation &line : profiles().history().observations)
        QVERIFY2(!line.text.contains("秘密"), qPrintable(line.text));
}

void TestGameProfiles::readsCoveredWindow() {
    const PlayedGame above({"full-screen"});
    game_->say("窓の下にも、言葉がある。");
    QVERIFY2(reads("窓の下にも、言葉がある。"), qPrintable(sourceText()));
}

/// The editor shows them where they are read, so that nobody draws them again.
void TestGameProfiles::showsRegionsOfResizedWindow() {
    const QString line = "窓の下にも、言葉がある。";
    const CaptureRegion region = profiles().active()->regions[0];
    game_ = std::make_unique<PlayedGame>(
        QStringList{"full-screen", "-qwindowtitle", "小さなゲーム 第二章"});
    game_->say(line);
    learner_->press("game-profile-capture-toggle");
    learner_->press("game-profile-settings-select");
    learner_->press("game-profile-select-edit-0");
    QVERIFY(learner_->sees("game-profile-region-draw"));
    const auto *editor =
        learner_->find("game-profile-region-draw")->property("model").value<GameProfileEditor *>();
    // its text box keeps its distance from the lower edge
    const auto place = editor->places()[region.id].value<GameProfileRegion>();
    QCOMPARE(qRound((1 - place.y) * 1000), qRound((1 - region.y) * 720));
    see("resized");
    learner_->app->router.back();
    QTRY_VERIFY(!learner_->find("game-profile-name-input"));
}

void TestGameProfiles::showsHistory() {
    QVERIFY(!profiles().state().running);
    learner_->press("game-profile-history-open");
    const QString newest = profiles().history().observations.last().id;
    learner_->press("game-profile-history-item-" + newest);
    QVERIFY(learner_->sees("game-profile-history-image"));
    see("history");
    learner_->press("game-profile-history-image");
    QVERIFY(learner_->sees("game-profile-history-picture"));
    see("picture");
    learner_->pressKey(Qt::Key_Escape);
    QVERIFY(waitUntil([&] { return !learner_->find("game-profile-history-picture"); }));
    learner_->press("game-profile-history-dictionary");
    QVERIFY2(reads("窓の下にも、言葉がある。"), qPrintable(sourceText()));
}

/// The texts of other regions stay, also after a failure.
void TestGameProfiles::readsRegionWithAssistant() {
    Session &session = *learner_->app->session;
    resultOf(session.service<AiChatSettings>().enableAi());
    resultOf(session.service<AiChatSettings>().acceptModelConsent(
        session.service<AiChatSettings>().selectedModel()));
    const AiProvider provider = session.service<AiChatSettings>().provider.value();
    const auto ask = [&](const QString &key) {
        resultOf(session.service<ByokKeyStorage>().write(provider, key));
        resultOf(session.service<ByokKeyStorage>().known(provider));
        const QString region = "game-profile-ai-region-" + profiles().active()->regions[0].id;
        learner_->press("game-ocr-ai-read");
        learner_->press(region);
        learner_->press("game-ocr-ai-confirm");
    };
    const QString start = provider == AiProvider::openai ? "sk-" : "sk-ant-";
    const qsizetype before = profiles().history().observations.size();
    ask(start + "wrong-abcdefgh");
    QTRY_COMPARE(profiles().state().code, "authFailed");
    QVERIFY(!profiles().state().results.isEmpty());
    QCOMPARE(profiles().history().observations.size(), before);
    ask(start + "abcdefgh1234");
    QTRY_COMPARE(profiles().history().observations.size(), before + 1);
    QCOMPARE(profiles().state().code, "");

    learner_->app->session->service<GameVocabularyController>().assistant().setOn(true);
    learner_->press("game-profile-capture-toggle");
    QTRY_COMPARE(profiles().state().results.size(), 2);  // both regions, each image once
    QTRY_VERIFY(!profiles().state().results[1].text.isEmpty());
    QTest::qWait(3000);
    const size_t questions = server_.requests("POST", "/openai/v1/responses").size() +
        server_.requests("POST", "/claude/v1/messages").size();
    // two manual requests and one per region, despite a blinking icon
    QVERIFY2(questions <= 4, qPrintable(QString::number(questions)));
    see("asked");
    // as after selecting another provider
    learner_->app->session->service<GameVocabularyController>().assistant().setOn(false);
    QTRY_COMPARE(profiles().state().code, "aiUnavailable");
    QVERIFY(!profiles().state().running);

    learner_->press("game-profile-history-open");
    learner_->press("game-profile-history-item-" + profiles().history().observations.last().id);
    learner_->press("game-profile-history-context");
    QVERIFY(learner_->sees("assistant-sheet-close"));
    see("discussed");
    for (const char *close : {"assistant-sheet-close", "game-profile-history-close"}) {
        learner_->press(close);
        QTRY_VERIFY(!learner_->find(close));
    }
}

/// With the mode selected for this region, after consent.
void TestGameProfiles::readsAutomaticallyWithAssistant() {
    learner_->press("game-profile-settings-select");
    learner_->press("game-profile-select-edit-0");
    learner_->press("game-profile-region-ai-0");
    learner_->press("game-profile-ai-mode-assistNew");
    see("consent");
    learner_->press("game-profile-ai-enable");
    QTRY_VERIFY(
        learner_->find("game-profile-region-ai-0")->property("value").toString().contains("AI"));
    see("modes");
    learner_->press("game-profile-settings-save");
    QVERIFY(waitUntil(
        [&] { return !profiles().state().loading && profiles().active()->regions[0].aiProvider; }));
    QVERIFY(!profiles().active()->regions[1].aiProvider);
    const int completed = profiles().state().completed;
    learner_->press("game-profile-capture-toggle");
    game_->say("約束の時間まで、もう少しだけ。");
    QTRY_COMPARE(profiles().state().completed, completed + 1);
    QVERIFY(reads("約束の時間まで、あと少し。"));
    learner_->press("game-profile-results-toggle");
    see("improved");
    learner_->press("game-profile-results-toggle");
    learner_->press("game-profile-capture-toggle");
}

/// New lines arrive meanwhile, without causing duplicates.
void TestGameProfiles::pagesThroughLongHistory() {
    const QString id = profiles().active()->id, region = profiles().active()->regions[1].id;
    QByteArray records;
    for (int i = 0; i < 2000; ++i) {
        Json record = recordOf(OcrObservation{.id = QString::number(i),
            .runId = "old",
            .regionId = region,
            .regionLabel = "Old",
            .text = QString("%1人の旅人").arg(i),
            .source = CaptureMode::live,
            .at = DateTime(Moment(std::chrono::seconds(i)))});
        records += jsonBytes(record) + '\n';
    }
    QFile run(QDir(learner_->folder())
            .filePath("game-ocr/local/" +
                learner_->app->session->userId.toUtf8().toBase64(QByteArray::Base64UrlEncoding) +
                "/history/" + id + "/runs/old.jsonl"));
    QVERIFY(run.open(QIODevice::WriteOnly) && run.write(records) == records.size());
    run.close();
    profiles().select(id);
    QVERIFY(waitUntil([&] { return !profiles().state().loading; }));

    learner_->app->texts.setLocale(AppLocale::en);
    resultOf(learner_->app->settings->themeMode.set(ThemeMode::Dark));
    learner_->resize({960, 680});
    learner_->press("game-profile-history-open");
    see("thousands");
    learner_->press("game-profile-history-close");
    GameProfileLines lines(profiles(), *learner_->app->session);
    lines.loadIfStale();
    QVERIFY(waitUntil([&] { return lines.status() == ViewModel::Ready; }));
    profiles().start();
    while (lines.rows()->rowCount() < lines.total()) {
        const int before = lines.rows()->rowCount();
        lines.fetchMore();
        QVERIFY(waitUntil([&] { return lines.rows()->rowCount() > before; }));
    }
    QTRY_VERIFY(profiles().state().results.size() == 2);
    profiles().stop();
    QSet<QString> ids;
    for (int i = 0; i < lines.rows()->rowCount(); ++i)
        ids += lines.rows()->data(lines.rows()->index(i), Qt::UserRole).value<CapturedLine>().id;
    QVERIFY(ids.size() >= 2000);
    QCOMPARE(ids.size(), lines.rows()->rowCount());
    lines.showRegion(profiles().active()->regions[0].id);
    lines.loadIfStale();
    QVERIFY(waitUntil([&] { return !lines.isBeingReplaced() && lines.total() < 100; }));
    learner_->press("game-profile-settings-select");
    learner_->press("game-profile-select-edit-0");
    QVERIFY(learner_->sees("game-profile-region-draw"));
    see("editing");
    learner_->pressKey(Qt::Key_Escape);
}

void TestGameProfiles::isPrivateToLearner() {
    resultOf(learner_->app->auth.signOut());
    QVERIFY(learner_->comeIn("d@e.f", "kotoba42"));
    QVERIFY(waitUntil([&] { return !profiles().state().loading; }));
    QVERIFY(profiles().state().profiles.isEmpty());
    resultOf(learner_->app->auth.signOut());
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    QVERIFY(waitUntil([&] { return !profiles().state().loading; }));
    QCOMPARE(profiles().state().name, "Game");
    QVERIFY(profiles().history().observations.size() >= 4);
}

int main(int count, char **arguments) {
    VirtualScreen screen;
    QGuiApplication program(count, arguments);
    TestGameProfiles test;
    return QTest::qExec(&test, count, arguments);
}
#include "test_game_profiles.moc"
