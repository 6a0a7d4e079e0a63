#include "assistive_technology.h"
#include "core/message.h"
#include "data/api/word.h"
#include "data/api/words_api.h"
#include "data/repositories/word_repository.h"
#include "domain/game_ocr/game_messages.h"
#include "features/game_ocr/overlay/game_overlay_app.h"
#include "game_ocr_texts.h"
#include "learner.h"
#include "result_of.h"
#include "words_texts.h"

/// Words of game text, with a fake host.
class TestGameWords : public QObject {
    Q_OBJECT
private slots:
    void init();
    void showsWordsOfEachLine();
    void marksGuesses();
    void showsWordsWithLargeText_data();
    void showsWordsWithLargeText();
    void showsCachedWordsFirst();
    void savesWordOnceFromAnyWindow();
    void savesNoWordThatJustMoved();
    void savesExistingWord();
    void marksWordsOfEarlierDays();
    void keepsFocus();
    void tellsWhetherItReadsAndWhatIsFound();
    void reusesWordOfOtherEntry();
    void explainsRejectedWords_data();
    void explainsRejectedWords();
    void failedSaveMovesNothing();
    void savesWordsWhenServerIsBack_data();
    void savesWordsWhenServerIsBack();
    void clearsOverlay();
    void wordbookStaysSelected();
    void leadsKeyboardToWordsOfEditedText();
    void keepsEditedText();
    void readsPictureOnce();
    void reportsUnresponsiveServer();
    void reportsPartialResults_data();
    void reportsPartialResults();
    void savesWordsWhileSigningOut();
    void validatesMessages_data();
    void validatesMessages();

private:
    void say(const char *text, const char *source = "screen") {
        const bool any = *text;
        tell(GameOcrResult{.status = any ? "ok" : "empty",
            .text = text,
            .code = any ? "recognized" : "no_text",
            .sequence = ++sequence_,
            .source = source});
    }
    template <class T> void tell(const T &event) {
        learner_->app->platform.host->publish("quelta/game-ocr/events", toEvent(event));
    }
    QString words(const char *state = nullptr) const {
        QStringList terms;
        for (const GameVocabularyRow &row : vocabulary_.rows)
            if (!state || row.state == state) terms += row.term;
        return terms.join(' ');
    }
    QString idOf(const char *term) const {
        return std::ranges::find(vocabulary_.rows, term, &GameVocabularyRow::term)->id;
    }
    bool shows(const char *code) {
        return waitUntil([&] { return vocabulary_.code == code; });
    }
    size_t requests(const char *method, const char *path) const {
        return server_->requests(method, path).size();
    }

    std::unique_ptr<DevServer> server_;
    std::unique_ptr<Learner> learner_;
    GameVocabularySnapshot vocabulary_;  // the latest snapshot for the other windows
    int sequence_ = 0, resets_ = 0;
};

void TestGameWords::init() {
    learner_.reset();
    server_ = std::make_unique<DevServer>();
    server_->addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(*server_);
    HostChannels &host = *learner_->app->platform.host;
    host.registerMethod("quelta/game-ocr", "publishVocabulary", [&, this](const QVariantMap &told) {
        vocabulary_ = fromEvent<GameVocabularySnapshot>(told).value();
        return QVariant();
    });
    host.registerMethod("quelta/game-ocr", "resetSession", [&, this](const QVariantMap &) {
        ++resets_;
        return QVariant();
    });
    vocabulary_ = {};
    resets_ = 0;
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->router.go("/game-ocr");
}

void TestGameWords::showsWordsOfEachLine() {
    say("コーヒーを飲みながら、修学旅\n行の写真を見た。");
    QVERIFY(shows("found"));
    QCOMPARE(words(), "コーヒー 飲む 修学旅行 写真 見る");
    QVERIFY(learner_->reads("game-ocr-text-input", "コーヒーを飲みながら"));
    say("コーヒーを飲みながら、修学旅行の写真を見た。");
    say("");
    QTest::qWait(200);
    QCOMPARE(words(), "コーヒー 飲む 修学旅行 写真 見る");
    QCOMPARE(requests("POST", "/v1/dictionary/segment"), 1u);
    say("ミナ\n「ネコが見た写真だ。」");  // the speaker isn't 皆
    QTRY_COMPARE(words(), "猫 見る 写真");
    say("上田\n「次の写真だ。」");  // no rice field
    QTRY_COMPARE(words(), "次 写真");
    for (const char *line : {"森\n写真だ。", "写真だ。\n森", "ゆき\n「写真だ。」", "桃香\n写真"}) {
        say(line);
        QTRY_COMPARE(words(), "写真");
        say("次");
        QTRY_COMPARE(words(), "次");
    }
    say("店員\n約束の時間だ。");
    QTRY_COMPARE(words(), "店員 約束 時間");
    say("写真だ。\n健太");  // their region may come last
    QTRY_COMPARE(words(), "写真");
    say("鹿の角だ。角を曲がる。");  // つの and かど
    QTRY_COMPARE(words(), "鹿 角 角 曲がる");
    server_->injectFault({.path = "/v1/dictionary/segment",
        .status = 200,
        .body = R"({
        "spans": [{"end": 9, "line": 7, "start": 8, "term": "写真"}],
        "terms": [{"base": "写真", "pos": "名詞", "reading": "しゃしん"}]})",
        .times = 1});
    say("写真だ。");  // the server places it outside of the text
    QTRY_COMPARE(words(), "写真");
    say("", "image");
    QVERIFY(shows("empty"));
    QCOMPARE(words(), "");
    // more than the dictionary accepts at once
    say(qPrintable(QString("約束の時間だ。\n").repeated(700)), "image");
    QVERIFY(shows("found"));
    QCOMPARE(words(), "約束 時間");
}

/// The learner must not take them for certain.
void TestGameWords::marksGuesses() {
    const auto guesses = [this] {
        const QString mark = GameOcrTexts(learner_->app->texts).guess("");
        QStringList terms;
        for (const GameVocabularyRow &row : vocabulary_.rows)
            if (row.meaning.startsWith(mark)) terms += row.term + row.reading;
        return terms.join(' ');
    };
    server_->injectFault({.path = "/v1/dictionary/segment",
        .status = 200,
        .body = R"({
        "spans": [{"end": 3, "line": 0, "reading": "", "start": 0, "term": "機能"},
            {"end": 8, "line": 0, "reading": "しゃしん", "start": 4, "term": "写真"}],
        "terms": [{"base": "機能", "pos": "名詞", "reading": "きのう"},
            {"base": "写真", "pos": "名詞", "reading": "しゃしん"}]})",
        .times = 1});
    say("きのう しゃしん");
    QTRY_COMPARE(words(), "機能 写真");
    QCOMPARE(guesses(), "機能きのう");
    say("金を見た。");  // gold or money
    QTRY_COMPARE(words(), "金 金 見る");
    QCOMPARE(guesses(), "金きん 金かね");
    say("金が足りない。");
    QTRY_COMPARE(words(), "金 足りる");
    QCOMPARE(guesses(), "");
}

void TestGameWords::showsWordsWithLargeText_data() {
    QTest::addColumn<QSize>("window");
    QTest::addColumn<double>("textScale");
    QTest::newRow("very large text") << QSize(960, 680) << 2.0;
    QTest::newRow("a small window") << QSize(768, 400) << 1.5;
}

void TestGameWords::showsWordsWithLargeText() {
    QFETCH(const QSize, window);
    QFETCH(const double, textScale);
    learner_->resize(window);
    learner_->app->kit.appearance.setSystem({.reducedMotion = true, .textScale = textScale});
    say("約束の時間だ。");
    QVERIFY(shows("found"));
    learner_->window.grabWindow();
    QVERIFY(learner_->find("game-ocr-vocabulary-scroll")->height() > 100);
}

void TestGameWords::showsCachedWordsFirst() {
    const char *sword =
        R"({"found": {"剣": [{"id": "11111111-2222-4333-8444-555555555555", "japanese": [{"reading": "けん", "word": "剣"}], "jlpt": [], "senses": [], "slug": "剣"}]}, "missing": ["磨く"]})";
    server_->injectFault(
        {.path = "/v1/dictionary/cached-batch", .status = 200, .body = sword, .times = 1});
    server_->injectFault(
        {.path = "/v1/dictionary/resolve-batch", .delay = std::chrono::seconds(20), .times = 1});
    say("剣を磨いていた。");
    QVERIFY(waitUntil([&] { return words() == "剣"; }));
    QCOMPARE(vocabulary_.phase, "ready");
    say("約束の時間だ。");
    QVERIFY(shows("found"));
    QCOMPARE(words(), "約束 時間");
}

void TestGameWords::savesWordOnceFromAnyWindow() {
    server_->rows("delete from words where term = '喫茶店'");
    say("駅前の喫茶店で雨宿りをした。");
    QVERIFY(shows("found"));
    const QString id = idOf("喫茶店");
    const GameVocabularySnapshot seen = vocabulary_;
    for (int line = 0; line < 30; ++line) say(qPrintable(QString("%1人目だ。").arg(line)));
    say("約束の時間だ。");
    QVERIFY(waitUntil([&] { return words() == "約束 時間"; }));
    // in a window with an outdated snapshot
    for (int press = 0; press < 2; ++press)
        tell(GameWordAction{
            .sequence = seen.sequence, .revision = seen.revision, .action = "add", .id = id});
    QVERIFY(shows("saved"));
    QCOMPARE(requests("POST", "/v1/words"), 1u);

    say("駅前の喫茶店で雨宿りをした。");
    QVERIFY(waitUntil([&] { return words("saved") == "喫茶店"; }));
    learner_->press("game-ocr-word-add-to-book-" + id);
    QVERIFY(waitUntil([&] { return vocabulary_.bookStatus == "ready"; }));
    learner_->press("game-ocr-wordbook-option-" + vocabulary_.books[0].id);
    const auto filed = [&] {
        return server_
            ->rows(
                "select * from wordbookWords join words w on w.id = wordId where term = '喫茶店' "
                "and userId = (select id from accounts where email = 'a@b.c')")
            .size();
    };
    QVERIFY(waitUntil([&] { return filed() == 1; }));
    QCOMPARE(requests("POST", "/v1/words"), 1u);
}

/// While the game is still typing its line, another word may take the place under the pointer.
void TestGameWords::savesNoWordThatJustMoved() {
    server_->rows("delete from words");
    say("約束の時間");
    QVERIFY(shows("found"));
    const QString time = "game-ocr-word-add-" + idOf("時間");
    QVERIFY(learner_->sees(time));
    say("約束の時間に駅");
    QVERIFY(waitUntil([&] { return words() == "約束 時間 駅"; }));
    learner_->press(*learner_->find("game-ocr-word-add-" + idOf("駅")));  // where 時間 was
    learner_->press(time);
    QVERIFY(waitUntil([&] { return !words("saved").isEmpty(); }));
    QCOMPARE(words("saved"), "時間");
}

void TestGameWords::savesExistingWord() {
    server_->rows("delete from words where term = '喫茶店'");
    say("駅前の喫茶店で雨宿りをした。");
    QVERIFY(shows("found"));
    server_->injectFault(
        {.method = "POST", .path = "/v1/words", .drop = dev::Fault::AfterWork, .times = 1});
    learner_->press("game-ocr-word-add-" + idOf("喫茶店"));
    QVERIFY(waitUntil([&] { return words("saved") == "喫茶店"; }));
    const auto kept = server_->rows(
        "select id from words where term = '喫茶店' and userId = (select id from accounts where "
        "email = 'a@b.c')");
    QCOMPARE(kept.size(), 1u);
    learner_->app->session->service<WordRepository>()
        .remove(QString::fromStdString(kept[0]["id"]))
        .detach();
    QVERIFY(waitUntil([&] { return words("saved") == ""; }));
}

void TestGameWords::marksWordsOfEarlierDays() {
    server_->rows("delete from words where term = '喫茶店'");
    auto &repository = learner_->app->session->service<WordRepository>();
    const WordResponse kept = resultOf(repository.create({.dictionaryEntryId = "other",
        .meaning = "cafe",
        .reading = "きっさてん",
        .term = "喫茶店"}));
    say("駅前の喫茶店で雨宿りをした。");
    QVERIFY(waitUntil([&] { return words("saved") == "喫茶店"; }));
    repository.remove(kept.id).detach();
    QVERIFY(waitUntil([&] { return words("saved") == ""; }));
}

/// A pressed button may become useless: then the keyboard goes on with the next one.
void TestGameWords::keepsFocus() {
    const auto focused = [&] { return learner_->window.activeFocusItem()->objectName(); };
    const auto pressByKey = [&](const QString &key) {
        QVERIFY(learner_->sees(key));
        learner_->find(key)->forceActiveFocus(Qt::TabFocusReason);
        learner_->pressKey(Qt::Key_Return);
    };
    GameOcrState state{.screenPermissionGranted = true};
    tell(state);
    learner_->app->platform.host->registerMethod(
        "quelta/game-ocr", "selectRegion", [&](const QVariantMap &) {
            state.region = GameOcrRegion{.width = 400, .height = 100};
            tell(state);
            return toEvent(state);
        });
    pressByKey("game-ocr-region-choose");
    QTRY_COMPARE(focused(), "game-ocr-scan-toggle");

    server_->rows("delete from words where term = '喫茶店'");
    say("駅前の喫茶店で雨宿りをした。");
    QVERIFY(shows("found"));
    const QString id = idOf("喫茶店");
    pressByKey("game-ocr-word-add-" + id);
    QVERIFY(waitUntil([&] { return words("saved") == "喫茶店"; }));
    QTRY_COMPARE(focused(), "game-ocr-word-add-to-book-" + id);
}

/// The server accepts each word once, even if the dictionary has several entries for it.
/// The button is disabled while the host works, and has its new name when it gets the focus back.
void TestGameWords::tellsWhetherItReadsAndWhatIsFound() {
    const GameOcrTexts texts(learner_->app->texts);
    GameOcrState state{
        .screenPermissionGranted = true, .region = GameOcrRegion{.width = 400, .height = 100}};
    tell(state);
    for (const char *method : {"start", "stop"})
        learner_->app->platform.host->registerMethod(
            "quelta/game-ocr", method, [&](const QVariantMap &) {
                state.running = !state.running;
                tell(state);
                return toEvent(state);
            });
    QVERIFY(learner_->sees("game-ocr-scan-toggle"));
    learner_->find("game-ocr-scan-toggle")->forceActiveFocus(Qt::TabFocusReason);
    const ScreenReader reader;
    for (const QString &name : {texts.stop(), texts.start()}) {
        reader.announced.clear();
        learner_->pressKey(Qt::Key_Return);
        QTRY_COMPARE(reader.announced.count(name), 1);
    }
    for (const char *line : {"約束の時間だ。", "喫茶店の写真だ。"}) {
        reader.announced.clear();
        say(line);
        QTRY_COMPARE(reader.announced.count(texts.wordCount(2)), 1);
    }
}

void TestGameWords::reusesWordOfOtherEntry() {
    server_->rows("delete from words where term = '喫茶店'");
    const auto other =
        learner_->app->session->service<WordRepository>().create({.dictionaryEntryId = "other",
            .meaning = "another meaning",
            .reading = "きっさてん",
            .term = "喫茶店"});
    QTRY_VERIFY(other.settled());
    say("駅前の喫茶店で雨宿りをした。");
    QVERIFY(shows("found"));
    const QString id = idOf("喫茶店");
    tell(GameWordAction{.sequence = vocabulary_.sequence,
        .revision = vocabulary_.revision,
        .action = "add",
        .id = id});
    QVERIFY(shows("otherEntrySaved"));
    QVERIFY(learner_->reads(
        "game-ocr-words-note", GameOcrTexts(learner_->app->texts).otherEntrySaved()));
    learner_->press("game-ocr-word-add-to-book-" + id);
    QVERIFY(waitUntil([&] { return vocabulary_.bookStatus == "ready"; }));
    learner_->press("game-ocr-wordbook-option-" + vocabulary_.books[0].id);
    QVERIFY(waitUntil([&] {
        return !server_
                    ->rows(
                        "select * from wordbookWords join words w on w.id = wordId where "
                        "dictionaryEntryId = 'other'")
                    .empty();
    }));
}

void TestGameWords::explainsRejectedWords_data() {
    QTest::addColumn<QString>("account");
    QTest::addColumn<QString>("bookId");
    QTest::addColumn<QString>("code");
    const QString gone = "11111111-2222-4333-8444-555555555555";
    QTest::newRow("there are new terms")
        << "update accounts set termsAgreedAt = null" << "" << "consent";
    QTest::newRow("no wordbook is called so") << "" << "../words" << "invalidSelection";
    QTest::newRow("a wordbook of somebody else") << "" << gone << "invalidBook";
}

void TestGameWords::explainsRejectedWords() {
    QFETCH(QString, account);
    QFETCH(QString, bookId);
    QFETCH(QString, code);
    server_->rows("delete from words where term = '喫茶店'");
    say("駅前の喫茶店で雨宿りをした。");
    QVERIFY(shows("found"));
    if (!account.isEmpty()) server_->rows(account.toStdString());
    tell(GameWordAction{
        .sequence = 1, .revision = 1, .action = "add", .id = idOf("喫茶店"), .bookId = bookId});
    QVERIFY(shows(qPrintable(code)));
    QCOMPARE(requests("POST", "/v1/words"), 0u);
}

void TestGameWords::failedSaveMovesNothing() {
    server_->rows("delete from words where term = '喫茶店'");
    say("駅前の喫茶店で雨宿りをした。");
    QVERIFY(shows("found"));
    const QString id = idOf("喫茶店");
    const auto place = [&] { return learner_->find("game-ocr-word-row-" + id)->mapToScene({}); };
    server_->injectFault({.method = "POST", .path = "/v1/words", .status = 500, .times = 9});
    learner_->press("game-ocr-word-add-" + id);
    const QPointF before = place();
    QVERIFY(shows("savedLater"));
    QVERIFY(learner_->sees("game-ocr-words-note"));
    learner_->window.grabWindow();
    QCOMPARE(place(), before);
}

void TestGameWords::savesWordsWhenServerIsBack_data() {
    QTest::addColumn<bool>("wordbookDeleted");
    QTest::newRow("into the wordbook") << false;
    QTest::newRow("the wordbook is gone") << true;
}

void TestGameWords::savesWordsWhenServerIsBack() {
    QFETCH(bool, wordbookDeleted);
    server_->rows("delete from words where term = '喫茶店'");
    say("駅前の喫茶店で雨宿りをした。");
    QVERIFY(shows("found"));
    tell(GameWordAction{.action = "reloadBooks"});
    QVERIFY(waitUntil([&] { return vocabulary_.bookStatus == "ready"; }));
    const QString book = vocabulary_.books.at(0).id;
    server_->injectFault({.path = "/v1/auth/me", .delay = std::chrono::seconds(30)});
    tell(GameWordAction{.sequence = 1, .action = "add", .id = idOf("喫茶店"), .bookId = book});
    QVERIFY(shows("saving"));
    server_->clearFaults();
    if (wordbookDeleted)
        server_->rows("delete from wordbooks where id = :id", {{"id", book.toStdString()}});
    learner_->start();
    if (wordbookDeleted) {
        QVERIFY(
            learner_->reads("notice", WordsTexts(learner_->app->texts).wordAddedWordbookFailed()));
        QCOMPARE(server_->rows("select * from words where term = '喫茶店'").size(), 1u);
        return;
    }
    QVERIFY(waitUntil([&] {
        return server_
                   ->rows(
                       "select * from wordbookWords join words w on w.id = wordId where term = "
                       "'喫茶店' and wordbookId = :id",
                       {{"id", book.toStdString()}})
                   .size() == 1;
    }));
}

/// The words may be cleared or the learner may sign out while the overlay still shows them.
void TestGameWords::clearsOverlay() {
    GameOcrBridge bridge(*learner_->app->platform.host);
    GameOverlayWords above(bridge);
    tell(GameVocabularySnapshot{.revision = 50, .rows = {{"a", "語"}}, .total = 1});
    QCOMPARE(above.state().total, 1);
    tell(GameOcrResult{.status = "empty", .code = "session_cleared", .sequence = ++sequence_});
    QCOMPARE(above.state().total, 0);
    // of another learner
    tell(GameVocabularySnapshot{.revision = 1, .rows = {{"b", "言葉"}}, .total = 1});
    QCOMPARE(above.state().total, 1);
    tell(GameWordAction{.revision = 50, .action = "add", .id = "a"});
    QVERIFY(shows("selectionChanged"));
}

void TestGameWords::wordbookStaysSelected() {
    const auto load = [this] {
        const int loaded = vocabulary_.revision + 2;  // "loading" may be missed
        tell(GameWordAction{.action = "reloadBooks"});
        return waitUntil(
            [&] { return vocabulary_.revision >= loaded && vocabulary_.bookStatus == "ready"; });
    };
    QVERIFY(load());
    QCOMPARE(vocabulary_.bookId, "");
    const QString first = vocabulary_.books.at(0).id, second = vocabulary_.books.at(1).id;
    tell(GameWordAction{.action = "book", .id = second});
    QVERIFY(load());
    QCOMPARE(vocabulary_.bookId, second);
    server_->rows("delete from wordbooks where id <> :id", {{"id", first.toStdString()}});
    QVERIFY(load());
    QCOMPARE(vocabulary_.bookId, first);  // the only one
}

/// The button of the empty result had the focus meanwhile.
void TestGameWords::leadsKeyboardToWordsOfEditedText() {
    say("");
    QTRY_VERIFY(learner_->find("game-ocr-region-choose"));
    learner_->type("game-ocr-text-input", "駅前の喫茶店で待つ。");
    learner_->find("game-ocr-text-analyze")->forceActiveFocus(Qt::TabFocusReason);
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(waitUntil([&] { return words().contains("喫茶店"); }));
    QTRY_VERIFY(learner_->window.activeFocusItem()->objectName().startsWith("game-ocr-word-"));
}

void TestGameWords::keepsEditedText() {
    say("駅前の喫茶居で待つ。");
    QVERIFY(learner_->reads("game-ocr-text-input", "喫茶居"));
    learner_->type("game-ocr-text-input", "駅前の喫茶店で待つ。");
    learner_->pressKey(Qt::Key_Tab);  // or a look at the game
    QTest::qWait(100);
    QCOMPARE(learner_->textOf("game-ocr-text-input"), "駅前の喫茶店で待つ。");
    learner_->type("game-ocr-text-input", "駅前の喫茶店で待つ。");
    say("約束の時間だ。");
    QTest::qWait(100);
    QCOMPARE(learner_->textOf("game-ocr-text-input"), "駅前の喫茶店で待つ。");
    learner_->press("game-ocr-text-analyze");
    QVERIFY(waitUntil([&] { return words().contains("喫茶店"); }));
    for (const char *again : {"駅前の喫茶居で待つ。", "駅前の喫茶居で侍つ。"})
        say(again);  // restarted, with a moving background
    QTest::qWait(200);
    QCOMPARE(vocabulary_.sourceText, "駅前の喫茶店で待つ。");
    for (const char *next : {"", "駅前の喫茶店で持つ。"}) say(next);
    QTRY_COMPARE(vocabulary_.sourceText, "駅前の喫茶店で持つ。");
    say("駅前の喫茶居で待つ。\n先に帰る");  // the first line again, now with a choice
    QTRY_COMPARE(vocabulary_.sourceText, "駅前の喫茶店で待つ。\n先に帰る");
}

void TestGameWords::readsPictureOnce() {
    HostChannels &host = *learner_->app->platform.host;
    qsizetype size = 0;
    host.registerMethod("quelta/game-ocr", "readImage", [&, this](const QVariantMap &picture) {
        size = picture["bytes"].toByteArray().size();
        say("約束の時間だ。", "image");
        return QVariant();
    });
    GameOcrController scan(learner_->app->session->service<GameOcrBridge>());
    QTemporaryFile file;
    QVERIFY(file.open() && file.resize((16 << 20) + 1));
    scan.readImage(QUrl::fromLocalFile(file.fileName()));
    QTRY_COMPARE(scan.state().code, "image_unreadable");
    tell(GameOcrResult{
        .status = "error", .code = "invalid_image", .sequence = ++sequence_, .source = "image"});
    QTRY_COMPARE(scan.state().code, "image_unreadable");
    QVERIFY(file.resize(16 << 20));
    scan.readImage(QUrl::fromLocalFile(file.fileName()));
    QVERIFY(shows("found"));
    QCOMPARE(size, 16 << 20);
    QCOMPARE(scan.state().code, "recognized");
    QVERIFY(file.exists());
}

void TestGameWords::reportsUnresponsiveServer() {
    say("駅前の喫茶店で雨宿りをした。");
    QVERIFY(shows("found"));
    server_->injectFault({.path = "/v1/dictionary/segment", .drop = dev::Fault::BeforeWork});
    say("約束の時間だ。");
    QVERIFY(shows("lookupFailed"));
    QCOMPARE(words(), "");  // without the words of the previous line
    server_->clearFaults();
    server_->injectFault(
        {.path = "/v1/dictionary/segment", .delay = std::chrono::seconds(1), .times = 1});
    learner_->press("game-ocr-lookup-retry");
    QVERIFY(learner_->sees("game-ocr-lookup-loading"));
    QVERIFY(shows("found"));
    QTRY_VERIFY(!learner_->find("game-ocr-lookup-loading"));
}

void TestGameWords::reportsPartialResults_data() {
    QTest::addColumn<QString>("path");
    QTest::addColumn<QString>("answer");
    QTest::newRow("a word of two")
        << "/v1/dictionary/resolve-batch" << R"({"found": {}, "missing": ["約束"]})";
    QTest::newRow("no words") << "/v1/dictionary/segment" << "{}";
}

void TestGameWords::reportsPartialResults() {
    QFETCH(QString, path);
    QFETCH(QString, answer);
    server_->injectFault({.path = "/v1/dictionary/cached-batch",
        .status = 200,
        .body = R"({"found": {}, "missing": []})",
        .times = 1});
    server_->injectFault(
        {.path = path.toStdString(), .status = 200, .body = answer.toStdString(), .times = 1});
    say("約束の時間だ。");
    QVERIFY(shows("invalidResponse"));
    learner_->press("game-ocr-lookup-retry");
    QVERIFY(shows("found"));
}

void TestGameWords::savesWordsWhileSigningOut() {
    server_->rows("delete from words where term = '喫茶店'");
    server_->injectFault(
        {.method = "POST", .path = "/v1/words", .delay = std::chrono::milliseconds(400)});
    say("駅前の喫茶店で雨宿りをした。");
    QVERIFY(shows("found"));
    learner_->press("game-ocr-word-add-" + idOf("喫茶店"));
    learner_->app->auth.signOut().detach();
    QVERIFY(learner_->comesTo("/login"));
    QCOMPARE(server_
                 ->rows("select * from words where term = '喫茶店' and userId = (select id from "
                        "accounts where email = 'a@b.c')")
                 .size(),
        1u);
    QCOMPARE(resets_, 1);  // so that the next learner sees no old text
}

void TestGameWords::validatesMessages_data() {
    QTest::addColumn<QVariantMap>("change");
    QTest::addColumn<bool>("taken");
    QTest::newRow("as it is") << QVariantMap() << true;
    QTest::newRow("an unknown field") << QVariantMap{{"note", 1}} << false;
    QTest::newRow("another kind of value") << QVariantMap{{"sequence", 1.0}} << false;
    QTest::newRow("a negative number") << QVariantMap{{"revision", -1}} << false;
    QTest::newRow("an unknown phase") << QVariantMap{{"phase", "resting"}} << false;
    QTest::newRow("a page that isn't there") << QVariantMap{{"page", 1}} << false;
    QTest::newRow("a wordbook that isn't there") << QVariantMap{{"bookId", "b"}} << false;
    QTest::newRow("a translation")
        << QVariantMap{{"translationStatus", "ready"}, {"translation", "약속"}} << true;
    QTest::newRow("a translation that says nothing")
        << QVariantMap{{"translationStatus", "ready"}, {"translation", ""}} << false;
    QTest::newRow("a translation without its state")
        << QVariantMap{{"translation", "약속"}} << false;
    QTest::newRow("a word twice")
        << QVariantMap{{"rows",
               QVariantList{toMessage(GameVocabularyRow{.id = "a", .term = "語"}),
                   toMessage(GameVocabularyRow{.id = "a", .term = "語"})}}}
        << false;
    QTest::newRow("a word without a term")
        << QVariantMap{{"rows", QVariantList{toMessage(GameVocabularyRow{.id = "a"})}}} << false;
}

void TestGameWords::validatesMessages() {
    QFETCH(QVariantMap, change);
    const GameVocabularySnapshot words{.rows = {{"a", "語", "ご", "word"}}, .total = 1};
    QVariantMap event = toEvent(words);
    QCOMPARE(fromEvent<GameVocabularySnapshot>(event), words);
    event.insert(change);
    QTEST(fromEvent<GameVocabularySnapshot>(event).has_value(), "taken");
}

QTEST_MAIN(TestGameWords)
#include "test_game_words.moc"
