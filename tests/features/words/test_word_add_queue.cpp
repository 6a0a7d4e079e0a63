#include "common_texts.h"
#include "config/settings.h"
#include "data/local/error_log.h"
#include "data/repositories/wordbook_repository.h"
#include "features/words/search/dictionary_search.h"
#include "features/words/word_add_queue.h"
#include "features/words/words_list.h"
#include "handwriting/pen.h"
#include "handwriting_reader.h"
#include "learner.h"
#include "result_of.h"
#include "session.h"
#include "words_texts.h"

using namespace std::chrono_literals;

/// Searching and adding words.
class TestWordAddQueue : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void addsFirstWord_data();
    void addsFirstWord();
    void keepsInputWhenServerFails_data();
    void keepsInputWhenServerFails();
    void lostResponseAddsOnce_data();
    void lostResponseAddsOnce();
    void completesLostCreation();
    void addsNoDeletedWordAgain();
    void addsEntryThatMatchesInput();
    void addsWordsOneAfterAnother();
    void searchStaysWhileWordsAreAdded();
    void savesWordWhenWordbookFails();
    void logsFailedParts();
    void closingPageClosesItsSheets();
    void confirmsBeforeDiscarding_data();
    void confirmsBeforeDiscarding();
    void acceptsTermFromLink_data();
    void acceptsTermFromLink();

private:
    /// The search result with this term.
    QQuickItem *entry(const QString &term) {
        for (int i = 0; i < 20; ++i) {
            QQuickItem *row = learner_->find("word-search-result-" + QString::number(i));
            if (row && row->property("match").value<DictionaryMatch>().entry.term == term)
                return row;
        }
        return nullptr;
    }
    void pick(const QString &term) {
        QTRY_VERIFY(entry(term));
        learner_->window.grabWindow();
        learner_->press(*entry(term));
        QTRY_COMPARE(learner_->textOf("word-form-term-input"), term);
        QVERIFY(learner_->find("word-form-reading-input")->hasActiveFocus());
    }
    void find(const QString &typed, const QString &term) {
        learner_->type("word-search-input", typed);
        learner_->pressKey(Qt::Key_Return);
        pick(term);
    }
    QStringList words() {
        QStringList terms;
        for (const auto &word :
            server_.rows("select term from words where userId = (select id from accounts where "
                         "email = 'new@example.com') order by rowid"))
            terms += QString::fromStdString(word["term"]);
        return terms;
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestWordAddQueue::initTestCase() {
    server_.addAccount("new@example.com", "kotoba42", 0);
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("new@example.com", "kotoba42"));
    learner_->app->settings->language.set(AppLocale::en).detach();
}

void TestWordAddQueue::init() {
    failOnWarnings();
    server_.clearFaults();
    server_.rows(
        "delete from words where userId = (select id from accounts where email = "
        "'new@example.com')");
    learner_->app->settings->romajiKana.set(true).detach();
    learner_->app->kit.notices.dismiss();
    learner_->app->router.go("/words");
    learner_->app->router.push("/words/create");
}

void TestWordAddQueue::addsFirstWord_data() {
    QTest::addColumn<QString>("typed");
    QTest::addColumn<bool>("convertsRomaji");
    QTest::newRow("as it sounds") << "taberu" << true;
    QTest::newRow("as it is written") << "食べる" << true;
    QTest::newRow("as it is meant") << "to eat" << false;
    QTest::newRow("as it is meant in Korean") << "먹다" << true;
    QTest::newRow("by hand") << QString() << true;
}

void TestWordAddQueue::addsFirstWord() {
    QFETCH(QString, typed);
    QFETCH(bool, convertsRomaji);
    learner_->app->settings->romajiKana.set(convertsRomaji).detach();
    if (typed.isEmpty()) {
        learner_->press("word-search-handwriting");
        QVERIFY(learner_->sees("writing-canvas"));
        auto *canvas = learner_->find("writing-canvas")
                           ->property("controller")
                           .value<WritingCanvasController *>();
        for (const InkStroke &stroke : Pen().write("食べる")) {
            canvas->beginStroke(stroke.points.first());
            for (const InkPoint &point : stroke.points.sliced(1)) canvas->extendStroke(point);
        }
        learner_->press("word-handwriting-confirm");
        QTRY_COMPARE(learner_->textOf("word-search-input"), "食べる");
    } else {
        learner_->type(typed);  // the field has the focus
    }
    learner_->pressKey(Qt::Key_Return);
    pick("食べる");
    learner_->press("word-form-submit");
    QVERIFY(learner_->comesTo("/words"));
    QCOMPARE(learner_->textOf("notice"), WordsTexts(learner_->app->texts).wordAdded());
    QCOMPARE(words(), QStringList("食べる"));
}

void TestWordAddQueue::keepsInputWhenServerFails_data() {
    QTest::addColumn<dev::Fault>("trouble");
    QTest::addColumn<QString>("notice");
    const WordsTexts texts(learner_->app->texts);
    QTest::newRow("it fails") << dev::Fault{.method = "POST",
                                     .path = "/v1/words",
                                     .delay = std::chrono::milliseconds(200),
                                     .status = 500,
                                     .times = 1}
                              << texts.createFailed();
    QTest::newRow("it has the word") << dev::Fault{.method = "POST",
                                            .path = "/v1/words",
                                            .delay = std::chrono::milliseconds(200),
                                            .status = 409,
                                            .body = R"({"code":"DUPLICATE_WORD"})",
                                            .times = 1}
                                     << texts.duplicateWord();
}

void TestWordAddQueue::keepsInputWhenServerFails() {
    QFETCH(dev::Fault, trouble);
    QFETCH(QString, notice);
    find("taberu", "食べる");
    learner_->type("word-form-notes-input", "first");
    server_.injectFault(trouble);
    learner_->pressTwice("word-form-submit");
    QTRY_COMPARE(learner_->textOf("notice"), notice);
    QCOMPARE(learner_->textOf("word-form-notes-input"), "first");
    learner_->press("word-form-submit");
    QVERIFY(learner_->comesTo("/words"));
    QCOMPARE(words(), QStringList("食べる"));
}

void TestWordAddQueue::lostResponseAddsOnce_data() {
    QTest::addColumn<dev::Fault::Drop>("drop");
    QTest::newRow("the word is there") << dev::Fault::AfterWork;
    QTest::newRow("only a wordbook of somebody else has it") << dev::Fault::BeforeWork;
}

void TestWordAddQueue::lostResponseAddsOnce() {
    QFETCH(dev::Fault::Drop, drop);
    server_.rows(
        "insert or ignore into subscriptions select newId(), a.id, wordbookId, now() from "
        "wordbookWords join words w on w.id = wordId join wordbooks b on b.id = wordbookId join "
        "accounts a on a.email = 'new@example.com' where shared and term = '食べる'");
    find("taberu", "食べる");
    server_.injectFault({.method = "POST", .path = "/v1/words", .drop = drop, .times = 1});
    learner_->press("word-form-submit");
    QVERIFY(learner_->comesTo("/words"));
    QCOMPARE(learner_->textOf("notice"), WordsTexts(learner_->app->texts).wordAdded());
    QCOMPARE(words(), QStringList("食べる"));
}

/// The connection breaks before the response, and again when the learner has corrected the word.
void TestWordAddQueue::completesLostCreation() {
    server_.rows("delete from wordbooks where name = 'Tunnel'");
    const WordbookResponse wordbook =
        resultOf(learner_->app->session->service<WordbookRepository>().create({.name = "Tunnel"}));
    find("taberu", "食べる");
    const auto submitInVain = [this] {
        learner_->press("word-form-submit");
        QTRY_COMPARE(learner_->textOf("notice"), CommonTexts(learner_->app->texts).unanswered());
        learner_->app->kit.notices.dismiss();
        QCOMPARE(words(), QStringList("食べる"));
        server_.clearFaults();
    };
    server_.injectFault({.method = "POST", .path = "/v1/words", .drop = dev::Fault::AfterWork});
    server_.injectFault({.drop = dev::Fault::BeforeWork});
    submitInVain();
    learner_->type("word-form-meaning-input", "to dine");
    learner_->type("word-form-notes-input", "in the train");
    server_.injectFault({.method = "PATCH", .drop = dev::Fault::AfterWork});
    submitInVain();
    learner_->type("word-form-reading-input", "たべるよ");
    learner_->type("word-form-notes-input", "in the tunnel");
    learner_->press("wordbook-picker-field");
    learner_->press("wordbook-picker-item-" + wordbook.id);
    learner_->press("wordbook-picker-done");
    learner_->press("word-form-submit");
    QVERIFY(learner_->comesTo("/words"));
    QCOMPARE(learner_->textOf("notice"), WordsTexts(learner_->app->texts).wordAdded());
    QCOMPARE(words(), QStringList("食べる"));
    const auto filed = server_.rows(
        "select reading, notes from words join wordbookWords on wordId = words.id where wordbookId "
        "= :id",
        {{"id", wordbook.id.toStdString()}});
    QCOMPARE(filed.size(), 1u);
    QCOMPARE(filed[0]["reading"], "たべるよ");
    QCOMPARE(filed[0]["notes"], "in the tunnel");
}

/// The learner sees and deletes a word whose response was lost, before it is tried again.
void TestWordAddQueue::addsNoDeletedWordAgain() {
    auto &queue = learner_->app->session->service<WordAddQueue>();
    const auto add = [&](const char *term) {
        const auto entry = server_.rows(
            "select id, reading from dictionary.entries where term = :term", {{"term", term}})[0];
        return resultOf(queue.add({},
            {{.dictionaryEntryId = QString::fromStdString(entry["id"]),
                .meaning = "animal",
                .reading = QString::fromStdString(entry["reading"]),
                .term = term}}));
    };
    server_.injectFault({.method = "POST", .path = "/v1/words", .drop = dev::Fault::AfterWork});
    server_.injectFault({.drop = dev::Fault::BeforeWork});
    QCOMPARE(add("猫").waiting.size(), 1);
    QCOMPARE(words(), QStringList("猫"));
    server_.clearFaults();
    const auto there = server_.rows("select id from words where term = '猫'");
    learner_->app->router.go("/words/" + QString::fromStdString(there.back()["id"]));
    for (const char *key : {"word-edit-button", "word-delete-button", "quelta-confirm-accept"})
        learner_->press(key);
    QTRY_COMPARE(words(), QStringList());
    QCOMPARE(add("犬").added, 1);  // with all that wait
    QCOMPARE(words(), QStringList("犬"));
}

void TestWordAddQueue::addsEntryThatMatchesInput() {
    learner_->type("word-search-input", "食べる");
    learner_->pressKey(Qt::Key_Return);
    QTRY_VERIFY(entry("食べる"));
    const auto found = entry("食べる")->property("match").value<DictionaryMatch>().entry;
    learner_->type("word-form-reading-input", found.reading);
    learner_->type("word-form-meaning-input", found.meaning);
    pick("食べる");
    QVERIFY(learner_->find("word-form-submit")->isEnabled());
}

void TestWordAddQueue::addsWordsOneAfterAnother() {
    for (const auto &[typed, term] : {std::pair("taberu", "食べる"), std::pair("nomu", "飲む")}) {
        find(typed, term);
        learner_->type("word-form-notes-input", "a note");
        learner_->press("word-create-add-continue");
        QTRY_COMPARE(
            learner_->textOf("notice"), WordsTexts(learner_->app->texts).wordAddedContinue());
        learner_->app->kit.notices.dismiss();
        for (const char *field : {"word-form-term-input", "word-form-reading-input",
                 "word-form-meaning-input", "word-form-notes-input", "word-search-input"})
            QCOMPARE(learner_->textOf(field), QString());
    }
    QCOMPARE(words(), QStringList({"食べる", "飲む"}));
    learner_->press("quelta-header-back");  // no unsaved changes
    QVERIFY(learner_->comesTo("/words"));
}

/// Adding those of a long text takes a minute.
void TestWordAddQueue::searchStaysWhileWordsAreAdded() {
    QList<CreateWordRequest> animals;
    for (const auto &entry : server_.rows(
             "select id, term, reading from dictionary.entries where term in ('猫', '犬', '馬')"))
        animals += {.dictionaryEntryId = QString::fromStdString(entry["id"]),
            .meaning = "animal",
            .reading = QString::fromStdString(entry["reading"]),
            .term = QString::fromStdString(entry["term"])};
    Session &session = *learner_->app->session;
    auto &list = session.service<WordsList>();
    list.search("earlier");
    server_.injectFault({.method = "POST", .path = "/v1/words", .delay = 200ms});
    const auto adding = session.service<WordAddQueue>().add({}, animals);
    QTRY_COMPARE(list.options().query, "");
    list.search("猫");
    QTRY_VERIFY(adding.settled());
    QCOMPARE(list.options().query, "猫");
    list.search({});
}

void TestWordAddQueue::savesWordWhenWordbookFails() {
    auto &wordbooks = learner_->app->session->service<WordbookRepository>();
    QStringList ids;
    for (const char *name : {"Food", "Verbs"}) {
        const auto made = wordbooks.create({.name = name});
        QTRY_VERIFY(made.settled());
    }
    for (const auto &row : server_.rows("select id from wordbooks where name in ('Food', 'Verbs')"))
        ids += QString::fromStdString(row["id"]);
    find("taberu", "食べる");
    learner_->press("wordbook-picker-field");
    for (const QString &id : ids) learner_->press("wordbook-picker-item-" + id);
    learner_->press("wordbook-picker-done");
    QVERIFY(learner_->sees("wordbook-picker-remove-" + ids[1]));
    server_.injectFault({.method = "POST",
        .path = "/v1/wordbooks/" + ids[0].toStdString() + "/words",
        .status = 500,
        .times = 1});
    learner_->press("word-form-submit");
    QVERIFY(learner_->comesTo("/words"));
    QCOMPARE(
        learner_->textOf("notice"), WordsTexts(learner_->app->texts).wordAddedWordbookFailed());
    QCOMPARE(words(), QStringList("食べる"));
    QCOMPARE(server_
                 .rows("select * from wordbookWords where wordbookId = :id",
                     {{"id", ids[1].toStdString()}})
                 .size(),
        1u);
}

void TestWordAddQueue::logsFailedParts() {
    server_.injectFault({.path = "/v1/wordbooks", .status = 507});
    learner_->press("wordbook-picker-field");
    QTRY_VERIFY(learner_->app->errorLog.entries().join(' ').contains("HTTP 507"));
    learner_->pressKey(Qt::Key_Escape);
}

/// A link from outside closes the page while its sheet for wordbooks is open.
void TestWordAddQueue::closingPageClosesItsSheets() {
    learner_->press("wordbook-picker-field");
    QVERIFY(learner_->sees("wordbook-picker-done"));
    learner_->app->router.go("/words");
    QTRY_VERIFY(!learner_->find("wordbook-picker-done"));
    QTest::qWait(50);  // closed pages are destroyed
}

void TestWordAddQueue::confirmsBeforeDiscarding_data() {
    QTest::addColumn<QString>("way");
    QTest::newRow("the arrow") << "quelta-header-back";
    QTest::newRow("the page's own tab") << "desktop-navigation-0";
    QTest::newRow("a key") << QString();
}

void TestWordAddQueue::confirmsBeforeDiscarding() {
    QFETCH(QString, way);
    const auto leave = [&] {
        way.isEmpty() ? QTest::keyClick(&learner_->window, Qt::Key_Left, Qt::AltModifier)
                      : void(learner_->press(way));
    };
    find("taberu", "食べる");
    leave();
    learner_->press("quelta-confirm-cancel");
    QTRY_VERIFY(!learner_->find("quelta-confirm-cancel"));
    QCOMPARE(learner_->textOf("word-form-term-input"), "食べる");
    leave();
    learner_->press("quelta-confirm-accept");
    QVERIFY(learner_->comesTo("/words"));
    QCOMPARE(words(), QStringList());
}

void TestWordAddQueue::acceptsTermFromLink_data() {
    QTest::addColumn<QString>("term");
    QTest::addColumn<bool>("searched");
    QTest::newRow("a word") << "食べる" << true;
    QTest::newRow("no Japanese") << "hello" << false;
    QTest::newRow("a whole sentence")
        << "昨日は友だちと新しいレストランで晩ご飯を食べました" << false;
}

void TestWordAddQueue::acceptsTermFromLink() {
    QFETCH(QString, term);
    QFETCH(bool, searched);
    learner_->app->router.go("/words");
    learner_->app->router.push("/words/create?q=" + QUrl::toPercentEncoding(term));
    QCOMPARE(learner_->textOf("word-search-input"), searched ? term : QString());
    if (searched) pick(term);
}

QTEST_MAIN(TestWordAddQueue)
#include "test_word_add_queue.moc"
