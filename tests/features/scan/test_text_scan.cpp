#include "assistive_technology.h"
#include "data/local/persistent_queue.h"
#include "domain/scan/segment_refiner.h"
#include "features/words/word_add_queue.h"
#include "full_disk.h"
#include "l10n/texts.h"
#include "learner.h"
#include "session.h"
#include <QClipboard>
#include <QQuickTextDocument>
#include <QTextBlock>

using namespace std::chrono_literals;

struct Assistant {
    QStringList asked;
    std::stop_token cancelled;
    Promise<SegmentRefineResult> answer;
};

/// Scanning text for words.
class TestTextScan : public QObject {
    Q_OBJECT
private slots:
    void init();
    void addsWordsInDictionaryForm();
    void takesMeaningOfSentence();
    void takesMeaningOfList();
    void editsAndExcludesWords();
    void keepsEditedWordsUnlessLeft_data();
    void keepsEditedWordsUnlessLeft();
    void levelSelectsItsWords();
    void guessesAreNotSelected();
    void followsTheLanguage_data();
    void followsTheLanguage();
    void refinesWithAssistant_data();
    void refinesWithAssistant();
    void cancelsAssistant_data();
    void cancelsAssistant();
    void summaryMatchesResults();
    void countsDueCardsOnceForManyWords();
    void addsWordsAfterLeavingPage();
    void addsWordsWhenServerIsBack_data();
    void addsWordsWhenServerIsBack();
    void summaryFollowsRetriedWords();
    void reportsWordsRejectedAfterRestart();
    void programWaitsForAddedWords();
    void signOutWaitsForAddedWords();
    void confirmsBeforeDiscardingResults_data();
    void confirmsBeforeDiscardingResults();
    void retriesFailedSearch_data();
    void retriesFailedSearch();
    void explainsUnusableTexts_data();
    void explainsUnusableTexts();
    void refusedTextCanBeShortened();
    void longTextStaysInField();
    void findsWordsThatServerMisplaces();
    void takesReadingsOfList();
    void takesFuriganaWithinWords();
    void offersNamesakeOfKnownWord();
    void offersNamesakesInOneText();
    void knowsWordAsPronouncedOtherwise();
    void knowsWordInKana();
    void searchesOnlyForNamesakesOfKnownWords();
    void findsEverydayWords_data();
    void findsEverydayWords();

private:
    /// Searches a shared text and selects all words.
    void find(const QString &text) {
        learner_->app->router.go("/words/scan-text", text);
        learner_->press("scan-select-all");
    }
    /// Installs a refiner that is controlled by the test.
    void setUp(Assistant &assistant) {
        learner_->app->session->service<SegmentRefiner>() = {
            "Kotori", "Tori Labs", [&](QStringList candidates, QString, std::stop_token cancelled) {
                assistant.asked = candidates;
                assistant.cancelled = cancelled;
                return assistant.answer.wait();
            }};
    }
    QString said(const QString &key) const {
        const QQuickItem *state = learner_->find(key);
        return state
            ? state->property("title").toString() + '\n' + state->property("message").toString()
            : QString();
    }
    /// The highlighted parts of the text.
    QStringList marked() const {
        QStringList marked;
        const auto *text = learner_->find("scan-source-text")
                               ->property("textDocument")
                               .value<QQuickTextDocument *>();
        for (auto piece = text->textDocument()->firstBlock().begin(); !piece.atEnd(); ++piece)
            if (piece.fragment().charFormat().hasProperty(QTextFormat::ForegroundBrush))
                marked += piece.fragment().text();
        return marked;
    }
    /// The learner's words on the server, each with this column.
    QStringList words(const std::string &also = "''") {
        QStringList all;
        for (const auto &word : server_->rows("select term || " + also +
                 " as word from words where userId = (select id from accounts where email = "
                 "'a@b.c') order by term"))
            all += QString::fromStdString(word["word"]);
        return all;
    }

    std::unique_ptr<DevServer> server_;
    std::unique_ptr<Learner> learner_;
};

void TestTextScan::init() {
    learner_.reset();
    server_ = std::make_unique<DevServer>();
    server_->addAccount("a@b.c", "kotoba42", 0);
    server_->rows(
        "delete from words where userId = (select id from accounts where email = 'a@b.c')");
    learner_ = std::make_unique<Learner>(*server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->texts.setLocale(AppLocale::en);
}

void TestTextScan::addsWordsInDictionaryForm() {
    learner_->app->router.go("/words/scan-text");
    learner_->type("scan-text-input", "朝ご飯を食べました。店で本を読んでいた。");
    learner_->press("scan-text-submit-button");
    QVERIFY(learner_->sees("scan-add-button"));
    QTRY_VERIFY(ScreenReader().read(learner_->window).contains("5 words"));
    learner_->press("scan-source-button");
    QVERIFY(learner_->reads("scan-source-text", "食べました"));
    QCOMPARE(marked(), QStringList({"朝ご飯", "食べ", "店", "本", "読ん"}));
    learner_->pressKey(Qt::Key_Escape);
    learner_->press("scan-select-all");
    const ScreenReader reader;
    learner_->press("scan-add-button");
    QTRY_COMPARE(said("scan-summary"), "Added 5 words\n");
    QTRY_COMPARE(reader.announced, QStringList("Added 5 words"));
    QCOMPARE(words(), QStringList({"店", "朝ご飯", "本", "読む", "食べる"}));
    // not てん, as in 店員
    QCOMPARE(
        server_->rows(
            "select reading from words where term = '店' order by createdAt desc")[0]["reading"],
        "みせ");
    QCOMPARE(server_->rows(
                 "select meaning, reading from words where term = '食べる' order by createdAt desc")
                 [0]["meaning"],
        "to eat");
}

void TestTextScan::takesMeaningOfSentence() {
    find("ふたをして170度で煮て、一口大に切る。");
    learner_->press("scan-add-button");
    QTRY_COMPARE(words("': ' || substr(meaning, 1, 6)"),
        QStringList({"一口: mouthf", "切る: to cut", "大: -sized", "度: degree", "煮る: to sim",
            "蓋: lid, c"}));
}

void TestTextScan::takesMeaningOfList() {
    find("すき - like\nほしい - want\nおかね - money\nわたし - I\nあなた - you");
    learner_->press("scan-add-button");
    QTRY_COMPARE(words("': ' || substr(meaning, 1, 6)"),
        QStringList(
            {"あなた: you (r", "お金: money", "好き: liked,", "欲しい: wanted", "私: I, me"}));
}

void TestTextScan::editsAndExcludesWords() {
    find("本を読む。珈琲を飲む。");
    const int total = 4;
    learner_->press("scan-edit-button");
    const QString first = learner_->textOf("word-form-term-input");
    learner_->type("word-form-meaning-input", "my own words");
    learner_->pressTwice("scan-edit-next-button");
    learner_->press("scan-edit-skip-button");
    learner_->press("scan-edit-skip-button");
    learner_->press("scan-edit-previous-button");  // and includes the third after all
    learner_->press("scan-edit-next-button");
    for (int i = 0; i < 3; ++i) learner_->press("scan-edit-previous-button");  // only looks back
    for (int i = 0; i < 2; ++i) learner_->press("scan-edit-next-button");
    QVERIFY(learner_->reads("scan-edit-skipped", "Skipped 1"));
    learner_->press("session-header-back");
    learner_->press("quelta-confirm-cancel");
    learner_->press("scan-edit-next-button");
    QTRY_COMPARE(said("scan-summary"), "Added 3 words\nSkipped 1 in review");
    QCOMPARE(words().size(), total - 1);
    const auto edited = server_->rows("select term from words where meaning = 'my own words'");
    QCOMPARE(edited.size(), 1u);
    QCOMPARE(edited[0]["term"], first.toStdString());
    learner_->press("scan-done-button");
    QVERIFY(learner_->comesTo("/words"));
}

void TestTextScan::keepsEditedWordsUnlessLeft_data() {
    QTest::addColumn<bool>("isLeft");
    QTest::newRow("the program is killed") << false;
    QTest::newRow("the learner leaves the page") << true;
}

void TestTextScan::keepsEditedWordsUnlessLeft() {
    QFETCH(bool, isLeft);
    find("本を読む。珈琲を飲む。");
    learner_->press("scan-edit-button");
    learner_->press("scan-edit-skip-button");
    learner_->type("word-form-notes-input", "saved");
    learner_->press("scan-edit-next-button");
    learner_->type("word-form-notes-input", "typed");
    const auto isStored = [&] {
        const Preferences stored(learner_->folder(), Preferences::Another);
        return std::ranges::any_of(stored.keys(pendingKeyPrefix),
            [&](const QString &key) { return stored.text(key)->contains("typed"); });
    };
    QTRY_VERIFY(isStored());
    if (isLeft) {
        learner_->press("session-header-back");
        learner_->press("quelta-confirm-accept");
        QTRY_VERIFY(!isStored());
    }
    {
        const FullDisk full;  // the end of a killed program changes nothing
        learner_->app.reset();
    }
    learner_->start();
    QVERIFY(learner_->comesTo("/words"));
    QTRY_COMPARE(words("notes").size(), isLeft ? 0 : 2);
    QCOMPARE(words("notes").filter(QRegularExpression("saved|typed")).size(), isLeft ? 0 : 2);
}

void TestTextScan::levelSelectsItsWords() {
    find("緑茶を飲む。");
    learner_->press("scan-select-all");
    QVERIFY(learner_->reads("scan-add-button", "(0)"));
    learner_->press("scan-word-tile-0");
    QVERIFY(learner_->reads("scan-add-button", "(1)"));
    learner_->press("scan-jlpt-preset");
    learner_->press("scan-jlpt-preset-5");
    learner_->pressKey(Qt::Key_Escape);
    QVERIFY(learner_->reads("scan-jlpt-preset", "N5"));
    learner_->press("scan-add-button");
    QTRY_COMPARE(words(), QStringList("飲む"));

    for (const char *text : {"飲む。読む。", "のみます。読む。"}) {
        find(text);  // the existing word comes last and can't be selected
        QVERIFY(learner_->reads("scan-select-all", "(1/1)"));
        learner_->press("scan-word-tile-1");
        QCOMPARE(learner_->textOf("scan-add-button"), "Add (1)");
        learner_->press("scan-discard-button");
        learner_->press("quelta-confirm-accept");
    }
    find("飲む。");  // nothing to select
    QCOMPARE(learner_->textOf("scan-select-all"), "Select all (0/0)");
    QVERIFY(learner_->textOf("scan-jlpt-preset").startsWith("N"));
    learner_->press("scan-discard-button");  // without a question, since nothing gets lost
    QVERIFY(learner_->sees("scan-text-input"));
}

void TestTextScan::guessesAreNotSelected() {
    learner_->app->router.go("/words/scan-text", "かがく\nくうき");  // 科学 or 化学
    QVERIFY(learner_->reads("scan-select-all", "(1/2)"));
}

void TestTextScan::followsTheLanguage_data() {
    QTest::addColumn<bool>("isEdited");
    QTest::newRow("while the words are chosen") << false;
    QTest::newRow("while they are edited") << true;
}

void TestTextScan::followsTheLanguage() {
    QFETCH(bool, isEdited);
    find("刺身と枝豆。");
    if (isEdited) learner_->press("scan-edit-button");
    learner_->app->texts.setLocale(AppLocale::ko);
    if (isEdited) {
        QVERIFY(learner_->sees("word-form-meaning-input"));
        learner_->press("scan-edit-next-button");
        learner_->press("scan-edit-next-button");
    } else learner_->press("scan-add-button");
    QVERIFY(learner_->sees("scan-summary"));
    QCOMPARE(words("' ' || meaningKo"), QStringList({"刺身 생선회", "枝豆 풋콩"}));
}

void TestTextScan::refinesWithAssistant_data() {
    QTest::addColumn<SegmentRefineResult>("answer");
    QTest::addColumn<QString>("found");
    QTest::addColumn<QString>("notice");
    const QStringList all{"本", "読む", "珈琲", "飲む"};
    const QString basic = "Couldn't tidy the words with Kotori, so these are the basic results.";
    QTest::newRow("drops some") << SegmentRefineResult{{"読む", "珈琲"}} << "/2)" << "";
    QTest::newRow("drops all") << SegmentRefineResult{{"です"}} << "" << "";
    QTest::newRow("key") << SegmentRefineResult{all, SegmentRefineFailure::Key} << "/4)"
                         << basic + " Check your API key.";
    QTest::newRow("billing") << SegmentRefineResult{all, SegmentRefineFailure::Billing} << "/4)"
                             << basic + " Check your Tori Labs billing settings.";
    QTest::newRow("anything else")
        << SegmentRefineResult{all, SegmentRefineFailure::Other} << "/4)" << basic;
    QTest::newRow("nothing to learn either")
        << SegmentRefineResult{{"です"}, SegmentRefineFailure::Other} << "" << basic;
}

void TestTextScan::refinesWithAssistant() {
    QFETCH(SegmentRefineResult, answer);
    QFETCH(QString, found);
    Assistant assistant;
    setUp(assistant);
    learner_->app->router.go("/words/scan-text", "本を読む。珈琲を飲む。");
    QVERIFY(learner_->reads("async-loading-label", "Tidying words with Kotori…"));
    QVERIFY(assistant.asked.contains("珈琲"));
    assistant.answer.set(answer);
    if (found.isEmpty())
        QVERIFY(learner_->reads("scan-text-message", "No Japanese words found in this text"));
    else QVERIFY(learner_->reads("scan-select-all", found));
    QTEST(learner_->app->kit.notices.text(), "notice");
}

void TestTextScan::cancelsAssistant_data() {
    QTest::addColumn<QString>("press");
    for (const char *key : {"scan-cancel-button", "quelta-header-back"}) QTest::newRow(key) << key;
}

void TestTextScan::cancelsAssistant() {
    QFETCH(QString, press);
    Assistant assistant;
    setUp(assistant);
    learner_->app->router.go("/words/scan-text", "本を読む。");
    QVERIFY(learner_->reads("async-loading-label", "Kotori"));
    QVERIFY(!assistant.cancelled.stop_requested());
    learner_->press(press);
    QTRY_VERIFY(assistant.cancelled.stop_requested());
}

void TestTextScan::summaryMatchesResults() {
    find("朝、ご飯を食べました。本を読んでいた。珈琲を飲む。");
    const auto befalls = [&](dev::Fault trouble) {
        trouble.method = "POST";
        trouble.path = "/v1/words";
        trouble.times = 1;
        server_->injectFault(trouble);
    };
    befalls({.status = 409, .body = R"({"code": "DUPLICATE_WORD"})"});
    befalls({.status = 409, .body = R"({"code": "TOO_MANY_WORDS"})"});
    befalls({.drop = dev::Fault::BeforeWork});
    befalls({.drop = dev::Fault::AfterWork});  // added, but the response is lost
    learner_->press("scan-add-button");
    QTRY_COMPARE(
        said("scan-summary"), "Added 5 words\nSkipped 1 you already have\n1 failed to add");
    QCOMPARE(words().size(), 5);
    learner_->press("scan-add-failed-button");
    QTRY_COMPARE(said("scan-summary"), "Added 6 words\nSkipped 1 you already have");
    QCOMPARE(words().size(), 6);
}

void TestTextScan::countsDueCardsOnceForManyWords() {
    find("本を読む。珈琲を飲む。");
    const auto counted = [&] { return server_->requests("GET", "/v1/study/due-count").size(); };
    const size_t before = counted();
    learner_->press("scan-add-button");
    QTRY_COMPARE(said("scan-summary"), "Added 4 words\n");
    QTRY_VERIFY(counted() > before);
    QTest::qWait(100);
    QCOMPARE(counted(), before + 1);
}

void TestTextScan::addsWordsAfterLeavingPage() {
    find("本を読む。珈琲を飲む。");
    server_->injectFault({.method = "POST", .path = "/v1/words", .delay = 200ms, .times = 3});
    server_->injectFault({.method = "POST",
        .path = "/v1/words",
        .status = 409,
        .body = R"({"code": "TOO_MANY_WORDS"})",
        .times = 1});
    learner_->press("scan-add-button");
    learner_->press("quelta-header-back");
    QVERIFY(learner_->comesTo("/words"));
    QVERIFY(learner_->reads("notice", "1 failed to add"));
    QCOMPARE(words().size(), 3);
}

void TestTextScan::addsWordsWhenServerIsBack_data() {
    QTest::addColumn<dev::Fault>("trouble");
    QTest::newRow("no connection") << dev::Fault{.drop = dev::Fault::BeforeWork};
    QTest::newRow("an overloaded server") << dev::Fault{.status = 503};
    QTest::newRow("the program is killed") << dev::Fault{.delay = 30s};
}

void TestTextScan::addsWordsWhenServerIsBack() {
    QFETCH(dev::Fault, trouble);
    trouble.method = "POST";
    trouble.path = "/v1/words";
    find("本を読む。珈琲を飲む。");
    server_->injectFault({.method = "POST", .path = "/v1/words", .delay = 1ms, .times = 1});
    server_->injectFault(trouble);
    learner_->press("scan-add-button");
    if (trouble.delay == 30s) QTRY_COMPARE(words().size(), 1);
    else
        QTRY_COMPARE(said("scan-summary"),
            "Added 1 word\n3 to be added as soon as the connection works again");
    server_->clearFaults();
    learner_->start();
    QTRY_COMPARE(words(), QStringList({"本", "珈琲", "読む", "飲む"}));
    QTest::qWait(100);
    QCOMPARE(learner_->textOf("notice"), "");
}

void TestTextScan::summaryFollowsRetriedWords() {
    find("本を読む。");
    server_->injectFault({.method = "POST", .path = "/v1/words", .status = 503});
    learner_->press("scan-add-button");
    QTRY_VERIFY(said("scan-summary").startsWith("Added 0 words\n2 to be added"));
    server_->clearFaults();
    // Another word makes the queue retry at once. The server rejects this one, which has no entry.
    learner_->app->session->service<WordAddQueue>().add(nullptr, {{.term = "猫"}}).detach();
    QTRY_COMPARE(said("scan-summary"), "Added 2 words\n");
    QCOMPARE(words(), QStringList({"本", "読む"}));
}

void TestTextScan::reportsWordsRejectedAfterRestart() {
    find("本を読む。");
    server_->injectFault({.method = "POST", .path = "/v1/words", .delay = 30s, .times = 1});
    learner_->press("scan-add-button");
    QTRY_COMPARE(server_->requests("POST", "/v1/words").size(), 1u);
    server_->injectFault({.method = "POST",
        .path = "/v1/words",
        .status = 409,
        .body = R"({"code": "TOO_MANY_WORDS"})",
        .times = 1});
    learner_->start();
    QVERIFY(learner_->reads("notice", "読む"));
    QTRY_COMPARE(words(), QStringList("本"));
}

void TestTextScan::programWaitsForAddedWords() {
    find("本を読む。珈琲を飲む。");
    server_->injectFault({.method = "POST", .path = "/v1/words", .delay = 200ms, .times = 4});
    QTimer::singleShot(0, [&] {
        learner_->press("scan-add-button");
        QVERIFY(learner_->window.close());
    });
    QTimer::singleShot(20s, qApp, [] { QCoreApplication::exit(1); });
    QCOMPARE(QGuiApplication::exec(), 0);
    QCOMPARE(words().size(), 4);
}

void TestTextScan::signOutWaitsForAddedWords() {
    find("本を読む。珈琲を飲む。");
    // longer than the timeout for ratings
    server_->injectFault({.method = "POST", .path = "/v1/words", .delay = 600ms, .times = 4});
    learner_->press("scan-add-button");
    learner_->press("desktop-navigation-4");
    learner_->press("settings-account-card");
    learner_->press("settings-logout-button");
    QVERIFY(learner_->comesTo("/login"));
    QCOMPARE(words().size(), 4);
}

void TestTextScan::confirmsBeforeDiscardingResults_data() {
    QTest::addColumn<std::function<void(Learner &)>>("leave");
    const auto way = [](const char *name, std::function<void(Learner &)> leave) {
        QTest::newRow(name) << leave;
    };
    way("the arrow", [](Learner &learner) { learner.press("quelta-header-back"); });
    way("the back key",
        [](Learner &learner) { QTest::keyClick(&learner.window, Qt::Key_Left, Qt::AltModifier); });
    way("the page's own tab", [](Learner &learner) { learner.press("desktop-navigation-0"); });
    way("the window's own button", [](Learner &learner) { learner.window.close(); });
    way("another search", [](Learner &learner) { learner.press("scan-discard-button"); });
}

void TestTextScan::confirmsBeforeDiscardingResults() {
    QFETCH(std::function<void(Learner &)>, leave);
    find("本を読む。");
    leave(*learner_);
    learner_->press("quelta-confirm-cancel");
    QVERIFY(learner_->reads("scan-add-button", "(2)"));
    leave(*learner_);
    learner_->press("quelta-confirm-accept");
    QTRY_VERIFY(!learner_->find("scan-add-button") || !learner_->window.isVisible());
}

void TestTextScan::retriesFailedSearch_data() {
    QTest::addColumn<std::string>("path");
    for (const char *path : {"/v1/dictionary/segment", "/v1/words/existing-terms", ""})
        QTest::newRow(*path ? path : "nobody answers") << std::string(path);
}

void TestTextScan::retriesFailedSearch() {
    QFETCH(std::string, path);
    if (path.empty()) server_->injectFault({.path = "/v1/dictionary/batch", .status = 500});
    server_->injectFault({.path = path.empty() ? "/v1/dictionary" : path, .status = 500});
    learner_->app->router.go("/words/scan-text", "本を読む。");
    QTRY_COMPARE(said("scan-nothing"), "Couldn't find words. Please try again.\n");
    server_->clearFaults();
    learner_->press("scan-input-change");
    QVERIFY(learner_->reads("scan-text-input", "本を読む。"));
    learner_->press("scan-text-submit-button");
    QVERIFY(learner_->sees("scan-add-button"));
}

void TestTextScan::explainsUnusableTexts_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("sentence");
    QTest::newRow("another language")
        << "알파벳이 아니에요" << "No Japanese words found in this text";
    QTest::newRow("romaji") << "watashi wa gakusei desu"
                            << "No Japanese words found in this text\n"
                               "Write Japanese in kana or kanji, not in Latin letters.";
    QTest::newRow("no words") << "までですから。" << "No Japanese words found in this text";
    QTest::newRow("a name") << "佐々木" << "Found text, but no matching words to add";
}

void TestTextScan::explainsUnusableTexts() {
    QFETCH(QString, text);
    QFETCH(QString, sentence);
    learner_->app->router.go("/words/scan-text", text);
    QVERIFY(learner_->reads("scan-text-message", sentence));
    QCOMPARE(learner_->textOf("scan-text-input"), text);
    learner_->type("本");  // the field has the focus
    QVERIFY(learner_->textOf("scan-text-input").endsWith("本"));
    QVERIFY(
        !learner_->find("scan-text-message") || learner_->textOf("scan-text-message").isEmpty());
}

void TestTextScan::refusedTextCanBeShortened() {
    learner_->app->router.go("/words/scan-text");
    QVERIFY(learner_->sees("scan-text-input"));
    QGuiApplication::clipboard()->setText(QString(50000, u'本'));
    QTest::keySequence(&learner_->window, QKeySequence::Paste);
    QCOMPARE(learner_->app->kit.notices.text(), "Must be 5000 characters or fewer.");
    // the search reads each "…" as three dots
    const QString text = QString(4996, u'…') + "本を読む。";
    learner_->find("scan-text-input")->setProperty("text", text);
    learner_->press("scan-text-submit-button");
    QVERIFY(learner_->reads("scan-text-message", "5000"));
    QInputMethodEvent nothing;  // as input methods send when a field gets the focus
    QCoreApplication::sendEvent(learner_->window.activeFocusItem(), &nothing);
    QVERIFY(learner_->reads("scan-text-message", "5000"));
    learner_->pressKey(Qt::Key_Delete);
    QTRY_COMPARE(learner_->textOf("scan-text-input"), text.sliced(1));
    QCOMPARE(learner_->textOf("scan-text-message"), QString());
    learner_->press("scan-text-submit-button");
    QVERIFY(learner_->sees("scan-add-button"));
}

void TestTextScan::longTextStaysInField() {
    server_->injectFault({.path = "/v1/dictionary/segment", .delay = 10s, .times = 1});
    learner_->app->router.go("/words/scan-text", "本を読む。");
    learner_->press("scan-cancel-button");
    QVERIFY(learner_->reads("scan-text-input", "本を読む。"));
}

void TestTextScan::findsWordsThatServerMisplaces() {
    server_->injectFault({.path = "/v1/dictionary/segment", .status = 200, .body = R"({
        "spans": [{"end": 9, "line": 7, "start": 8, "term": "本"},
            {"end": 1, "line": -1, "start": 0, "term": "本"},
            {"end": 90, "line": 0, "start": 80, "term": "本"},
            {"end": 99, "line": 0, "start": 2, "term": "読む"}],
        "terms": [{"base": "本", "pos": "名詞", "reading": "ほん"},
            {"base": "読む", "pos": "動詞", "reading": "よむ"}]})"});
    find("本を読む");
    learner_->press("scan-source-button");
    QVERIFY(learner_->reads("scan-source-text", "本を読む"));
    QCOMPARE(marked(), QStringList({"本", "読む"}));
}

void TestTextScan::takesReadingsOfList() {
    find(
        "辛い（からい） 맵다\n家 (うち)\n最中（もなか）\n一日\tついたち\t초하루\n満月\n三日月\n"
        "気質【かたぎ】\n背筋 はいきん 등 근육\n\"人気\",\"ひとけ\"\n足跡 きれい\n"
        "開く（あく・ひらく）\nきかい\t機会\t기회\nかめい\t仮名\talias");
    learner_->press("scan-add-button");
    QTRY_COMPARE(words().size(), 14);
    QCOMPARE(words("reading").join(' '),
        "きれいきれい 一日ついたち 三日月みかづき 人気ひとけ 仮名かめい 家うち 最中もなか "
        "機会きかい 気質かたぎ "
        "満月まんげつ 背筋はいきん 足跡あしあと 辛いからい 開くあく");
}

void TestTextScan::takesFuriganaWithinWords() {
    find(
        "食(た)べる, 大（おお）きい, 会(あ)う, お金（かね）, 食（た）べ物（もの）。"
        "辛（から）いものは、早（はや）く起（お）きた人（ひと）が飲《の》みます。"
        "毎日通（かよ）った。");
    learner_->press("scan-source-button");
    QVERIFY(learner_->reads("scan-source-text", "食(た)べる"));
    QCOMPARE(marked(),
        QStringList({"食(た)べる", "大(おお)きい", "会(あ)う", "お金", "食(た)べ物", "辛(から)い",
            "早(はや)く起(お)き", "人", "飲《の》み", "毎日通(かよ)っ"}));
    learner_->pressKey(Qt::Key_Escape);
    learner_->press("scan-add-button");
    QTRY_COMPARE(words().size(), 12);
    QCOMPARE(words("reading").join(' '),
        "お金おかね 人ひと 会うあう 大きいおおきい 早いはやい 毎日まいにち 起きるおきる 辛いからい "
        "通うかよう 食べるたべる 食べ物たべもの 飲むのむ");
}

void TestTextScan::offersNamesakeOfKnownWord() {
    find("辛（から）いカレー。");
    learner_->press("scan-add-button");
    QTRY_COMPARE(words("reading"), QStringList({"カレーカレー", "辛いからい"}));
    find("辛い思いをした。");
    learner_->press("scan-add-button");
    QTRY_VERIFY(words("reading").contains("辛いつらい"));
    find("とても辛い。");  // may be either
    QCOMPARE(learner_->textOf("scan-select-all"), "Select all (1/1)");
}

void TestTextScan::offersNamesakesInOneText() {
    find("牛の角。角を曲がる。次の角。");
    learner_->press("scan-source-button");
    QVERIFY(learner_->reads("scan-source-text", "牛"));
    QCOMPARE(marked().count("角"), 3);
    learner_->pressKey(Qt::Key_Escape);
    learner_->press("scan-add-button");
    QTRY_COMPARE(words("reading").join(' '), "曲がるまがる 次つぎ 牛うし 角つの 角かど");
    server_->rows("delete from words where reading = 'つの'");
    find("牛の角と、次の角。");
    QCOMPARE(learner_->textOf("scan-select-all"), "Select all (1/1)");
    learner_->press("scan-add-button");
    QTRY_VERIFY(words("reading").contains("角つの"));
}

void TestTextScan::knowsWordAsPronouncedOtherwise() {
    find("「だから言うたやろ」と彼は言った。");
    learner_->press("scan-add-button");
    QTRY_COMPARE(words("reading").join(' '), "だからだから 彼かれ 言ういう");
    find("言（ゆ）う。4人分。");
    learner_->press("scan-add-button");
    QTRY_VERIFY(words("reading").contains("人にん"));
    QVERIFY(!words("reading").contains("言うゆう"));
    find("若い人は言う。");  // another word
    learner_->press("scan-add-button");
    QTRY_VERIFY(words("reading").contains("人ひと"));
}

void TestTextScan::knowsWordInKana() {
    find("財布を無くした。");
    learner_->press("scan-add-button");
    QVERIFY(learner_->sees("scan-summary"));
    find("財布をなくした。");
    QVERIFY(learner_->reads("scan-select-all", "(0/0)"));
}

/// Each of these words has rare readings, too.
void TestTextScan::searchesOnlyForNamesakesOfKnownWords() {
    const QString text = "私は水と牛乳を買う。山と海を見る。父と母は東京で働く。辛（から）い。";
    find(text);
    learner_->press("scan-add-button");
    QVERIFY(learner_->sees("scan-summary"));
    const size_t before = server_->requests("GET", "/v1/words/search").size();
    learner_->app->router.go("/words/scan-text", text);
    QVERIFY(learner_->reads("scan-select-all", "(0/0)"));
    QVERIFY(server_->requests("GET", "/v1/words/search").size() - before < 4);
}

void TestTextScan::findsEverydayWords_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QStringList>("found");
    QTest::newRow("loan words") << "コーヒーとビールとラーメンとトイレ。"
                                << QStringList{"コーヒー", "トイレ", "ビール", "ラーメン"};
    QTest::newRow("short ones") << "特にすぐ作って、出す。"
                                << QStringList{"すぐ", "作る", "出す", "特に"};
    QTest::newRow("wrapped by a document")
        << "これはこれで、それはそれなのですが、あれだけは大切な取\n引先です。それから土\u200B曜日"
           "です。"
        << QStringList{"あれ", "これ", "それ", "それから", "取引先", "土曜日", "大切"};
    QTest::newRow("one that is part of another")
        << "朝の光で光合成をする。" << QStringList{"光", "光合成", "朝"};
    QTest::newRow("the lines of a song")
        << "今日も君を思い出す長い夜\n空を見上げて歩く。"
        << QStringList{"今日", "君", "夜", "思い出す", "歩く", "空", "見上げる", "長い"};
    QTest::newRow("whole rows and columns of a list")
        << "二日酔い\n1. 仕方がない\n親子丼　650円\n無責任"
        << QStringList{"二日酔い", "仕方がない", "円", "無責任", "親子丼"};
    QTest::newRow("words of a sentence with blanks")
        << "今日は 学校へ 行きました" << QStringList{"今日", "学校", "行く"};
    QTest::newRow("a date and names")
        << "10月3日(金) 山本さんは待った？" << QStringList{"三日", "十月", "待つ", "金曜日"};
    QTest::newRow("a list of a PDF document, with radicals in place of kanji")
        << "1. ⻝べ物（たべもの）: 음식\n2. ⻭医者（はいしゃ）: 치과\n3. 井⼾: 우물"
        << QStringList{"井戸", "歯医者", "食べ物"};
    QTest::newRow("short lines") << "眠い\n寒い\n今日は\n休み"
                                 << QStringList{"今日", "休み", "寒い", "眠い"};
    QTest::newRow("a list in kana")
        << "くるま - 차\nじてんしゃ - 자전거\nひと - 사람\nおとな - 어른"
        << QStringList{"人", "大人", "自転車", "車"};
    QTest::newRow("sentences that end alike") << "寒いね。ねむいね。\n勝った！うれしかった！"
                                              << QStringList{"勝つ", "嬉しい", "寒い", "眠い"};
    QTest::newRow("in kana") << "おとうさんと、うみにいきました。"
                             << QStringList{"お父さん", "海", "行く"};
    QTest::newRow("a list with a header")
        << "単語\t読み\t意味\n猫\tねこ\t고양이\n光\tひかり\t빛" << QStringList{"光", "猫"};
    QTest::newRow("a list with the reading first")
        << "かめい 仮名 가명\nきかい 機会 기회\nつらい 辛い 괴롭다"
        << QStringList{"仮名", "機会", "辛い"};
    QTest::newRow("a list of words that are also family names")
        << "入口、出口、階段" << QStringList{"入口", "出口", "階段"};
    QTest::newRow("a list with readings anywhere")
        << "補償\t보상\tほしょう\n講師・教師\tこうし・きょうし\nかえる（帰る）: 돌아가다\n思考\n"
           "しこう\n사고"
        << QStringList{"帰る", "思考", "教師", "補償", "講師"};
    QTest::newRow("a list with words in kana")
        << "少し\tちょっと\n全部\tすべて\nただいま\t다녀왔습니다\nいただきます\t잘 먹겠습니다\n"
           "お大事に\t몸조리 잘하세요"
        << QStringList{
               "いただきます", "お大事に", "すべて", "ただいま", "ちょっと", "全部", "少し"};
    QTest::newRow("a list of words that sound like others or look like fragments")
        << "はく\nあく\nきく\nはは\nもも\nくさ\nいわ\nたび\nほけん\nへんこう"
        << QStringList{"保険", "変更", "履く", "岩", "旅", "桃", "母", "聞く", "草", "開く"};
    QTest::newRow("a textbook in kana with blanks")
        << "わたしは がっこうへ いきます。\nうちへ かえって ほんを よみます。"
        << QStringList{"うち", "学校", "帰る", "本", "私", "行く", "読む"};
    QTest::newRow("what one must not do, in kana with blanks")
        << "きたない てで たべては いけません。" << QStringList{"手", "汚い", "食べる"};
    QTest::newRow("beside a shop for noodles")
        << "駅のそばでそばを食べた。" << QStringList{"そば", "側", "食べる", "駅"};
    QTest::newRow("a line with a phrase")
        << "頭がいたい。" << QStringList{"痛い", "頭", "頭がいたい"};
    QTest::newRow("animals in katakana")
        << "リスとカエルとイカとロバを見た。" << QStringList{"いか", "りす", "ろば", "蛙", "見る"};
    QTest::newRow("loan words that sound like others")
        << "ジムでエビを食べた。" << QStringList{"エビ", "ジム", "食べる"};
    QTest::newRow("as flashcards have it, and in kana")
        << "食[た]べ 物[もの]\tfood\nお腹[なか]が 空[す]いた。ももを食べる。"
        << QStringList{"お腹が空く", "桃", "食べる", "食べ物"};
    QTest::newRow("a list in kana and romaji")
        << "Unit 3\nねこ\ninu\nTori" << QStringList{"犬", "猫", "鳥"};
    QTest::newRow("a list in romaji with its meaning")
        << "Animals:\nneko - cat\ninu - dog\ngakkō - school" << QStringList{"学校", "犬", "猫"};
    QTest::newRow("a short list in romaji with its meaning")
        << "neko = cat\ninu = dog" << QStringList{"犬", "猫"};
    QTest::newRow("a list in romaji with hyphens")
        << "okaa-san - mother\nobaa-san - grandmother\no-cha - tea\nkodomo - child"
        << QStringList{"おばあさん", "お母さん", "お茶", "子供"};
    QTest::newRow("several words in romaji in one line")
        << "aka (red), ao (blue), midori (green)" << QStringList{"緑", "赤", "青"};
    QTest::newRow("several words in romaji in one line beside kana")
        << "ねこ (cat)\nhitotsu - one; futatsu - two; mittsu - three"
        << QStringList{"一つ", "三つ", "二つ", "猫"};
    QTest::newRow("questions in romaji with their meaning")
        << "eki wa doko desu ka? - where is the station?\nabunai! - watch out!"
        << QStringList{"どこ", "危ない", "駅"};
    QTest::newRow("a list in romaji beside words that could be")
        << "he = kare\nshe = kanojo\nme = watashi" << QStringList{"彼", "彼女", "私"};
    QTest::newRow("a list in romaji with a misspelt word")
        << "inu\nneko\nkokro\ntori\nsakana\nhana" << QStringList{"犬", "猫", "花", "魚", "鳥"};
    QTest::newRow("a heading and a meaning that could be romaji")
        << "Lesson 1\nねこ\n家\nhome" << QStringList{"家", "猫"};
    QTest::newRow("a list with English in rows of its own")
        << "ねこ\ncat\nおなじ\nsame" << QStringList{"同じ", "猫"};
    QTest::newRow("verbs that sound alike")
        << "シャツをきて、学校にきました。" << QStringList{"シャツ", "学校", "来る", "着る"};
}

void TestTextScan::findsEverydayWords() {
    QFETCH(QString, text);
    QFETCH(QStringList, found);
    learner_->app->router.go("/words/scan-text", text);
    QVERIFY(learner_->reads("scan-select-all", QString("/%1)").arg(found.size())));
    learner_->press("scan-select-all");
    learner_->press("scan-add-button");
    QTRY_COMPARE(words(), found);
}

QTEST_MAIN(TestTextScan)
#include "test_text_scan.moc"
