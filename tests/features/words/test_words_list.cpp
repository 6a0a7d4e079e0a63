#include "assistive_technology.h"
#include "data/api/words_api.h"
#include "data/repositories/wordbook_repository.h"
#include "result_of.h"
#include "word_learner.h"
#include <QClipboard>
#include <QMimeData>

using Doing = std::function<void(WordLearner &)>;

class TestWordsList : public QObject {
    Q_OBJECT
private slots:
    void initTestCase() { learner_ = std::make_unique<WordLearner>(server_); }
    void init() { failOnWarnings(); }
    void masteringKeepsPaging();
    void revertsRejectedChanges();
    void failureKeepsNewList();
    void keepsMarksWithoutConnection_data();
    void keepsMarksWithoutConnection();
    void openedWordHasItsWaitingMark();
    void keepsMarkThatFailsAfterClosing();
    void tellsLaterRejection();
    void laterDecisionElsewhereWins_data();
    void laterDecisionElsewhereWins();
    void laterDecisionElsewhereWinsIfNeverRated();
    void appliesFilters_data();
    void appliesFilters();
    void resultsAreSaidOnce();
    void typingSendsNoRequests();
    void updatesWithChanges_data();
    void updatesWithChanges();
    void deletingAfterSearchForLetterReloadsNothing();
    void showsSharedWords();
    void correctedReadingHidesSharedWord();
    void saysWhichWordIsMastered();
    void mastersCopy();
    void rowsOfPreviousSearchOpenNothing();
    void searchInAlphabeticalOrderBeginsWithBest();
    void searchBeginsWithEasiestWord();
    void findsRomaji();
    void ranksOtherLanguage();
    void findsOtherForms();
    void findsKatakanaAndTags();
    void searchKeepsMasteredWords();
    void saysThatAllAreMastered();
    void masteringAllResultsEndsSearch();
    void newWordsEndSearchWithoutResults();
    void subscribingEndsSearch();
    void showsAddedWord_data();
    void showsAddedWord();
    void showsChangesOfAnotherDevice();
    void keepsScrollPosition();
    void endLeadsToLastWord();
    void updatesMeaningsWithLanguage();
    void showsCounts();
    void offersWaysToAdd_data();
    void offersWaysToAdd();
    void cleanupTestCase() { learner_.reset(); }

private:
    WordsList &list() const { return learner_->list(); }
    void restart() {
        learner_->start();
        learner_->app->texts.setLocale(AppLocale::en);
    }
    DevServer server_;
    std::unique_ptr<WordLearner> learner_;
};

static QStringList words(int from, int to) {
    QStringList terms;
    for (int i = from; i <= to; ++i) terms += "語" + QString::number(i);
    return terms;
}

/// The next page is requested while mastered words are being removed.
void TestWordsList::masteringKeepsPaging() {
    QVERIFY(learner_->collect(75));
    server_.injectFault({.method = "PATCH", .delay = std::chrono::milliseconds(30)});
    server_.injectFault(
        {.method = "GET", .path = "/v1/words", .delay = std::chrono::milliseconds(30)});
    for (int i = 1; i <= 40; ++i) {
        QTRY_COMPARE(learner_->terms(1), words(i, i));
        list().setMastered("w" + QString::number(i), true);
        QTest::qWait(10);
        QVERIFY(!learner_->find("words-empty"));
    }
    QTRY_VERIFY((list().fetchMore(), list().rows()->rowCount() >= 35));
    QTRY_COMPARE(learner_->terms(), words(41, 75));
}

void TestWordsList::revertsRejectedChanges() {
    QVERIFY(learner_->collect(5));
    server_.injectFault({.method = "PATCH",
        .delay = std::chrono::milliseconds(100),
        .status = 400,
        .body = R"({"code":"INVALID"})",
        .times = 2});
    list().setMastered("w2", true);
    list().setMastered("w3", true);
    QCOMPARE(learner_->terms(), words(1, 1) + words(4, 5));
    QTRY_COMPARE(learner_->terms(), words(1, 5));
    QVERIFY(learner_->reads("notice", "Failed to mark as mastered"));
}

void TestWordsList::failureKeepsNewList() {
    QVERIFY(learner_->collect(5));
    server_.injectFault({.method = "PATCH",
        .delay = std::chrono::milliseconds(300),
        .status = 400,
        .body = R"({"code":"INVALID"})",
        .times = 1});
    list().setMastered("w2", true);
    list().setScope(WordListScope::Mastered);
    QVERIFY(learner_->reads("notice", "Failed to mark as mastered"));
    QCOMPARE(learner_->terms(), QStringList());
    QVERIFY(learner_->sees("words-empty"));
}

void TestWordsList::keepsMarksWithoutConnection_data() {
    QTest::addColumn<dev::Fault>("trouble");
    QTest::addColumn<bool>("isAwaited");
    QTest::newRow("closed before the request fails")
        << dev::Fault{.delay = std::chrono::minutes(1), .drop = dev::Fault::BeforeWork} << false;
    QTest::newRow("closed afterwards") << dev::Fault{.drop = dev::Fault::BeforeWork} << true;
    QTest::newRow("a portal") << dev::Fault{.method = "PATCH", .status = 302} << true;
    QTest::newRow("an overloaded server") << dev::Fault{.method = "PATCH", .status = 503} << true;
}

void TestWordsList::keepsMarksWithoutConnection() {
    QFETCH(dev::Fault, trouble);
    QFETCH(bool, isAwaited);
    QVERIFY(learner_->collect(3));
    server_.injectFault(trouble);
    list().setMastered("w2", true);
    if (isAwaited) QTRY_VERIFY(!list().busy());
    QCOMPARE(learner_->terms(), (QStringList{"語1", "語3"}));
    restart();
    server_.clearFaults();
    QVERIFY(learner_->comesTo("/words"));
    QTRY_COMPARE(learner_->terms(), (QStringList{"語1", "語3"}));
    const auto sent = [&] { return server_.requests("PATCH", "/v1/words/w2/mastered").size(); };
    const size_t before = sent();
    restart();
    QVERIFY(learner_->comesTo("/words"));
    QTRY_COMPARE(learner_->terms(), (QStringList{"語1", "語3"}));
    QCOMPARE(sent(), before);
}

void TestWordsList::openedWordHasItsWaitingMark() {
    QVERIFY(learner_->collect(3));
    server_.injectFault({.method = "PATCH", .drop = dev::Fault::BeforeWork});
    auto &words = learner_->app->session->service<WordRepository>();
    resultOf(words.setMastered({.id = "w2"}, true));
    server_.clearFaults();
    QVERIFY(resultOf(words.get("w2")).mastered);
}

/// Nobody would learn that the server has refused it.
void TestWordsList::keepsMarkThatFailsAfterClosing() {
    QVERIFY(learner_->collect(3));
    server_.injectFault({.method = "PATCH",
        .delay = std::chrono::milliseconds(100),
        .status = 400,
        .body = R"({"code":"INVALID"})"});
    list().setMastered("w2", true);
    learner_->window.hide();
    QTRY_VERIFY(!list().busy() && learner_->terms() == words(1, 3));
    server_.clearFaults();
    restart();
    QVERIFY(learner_->comesTo("/words"));
    QTRY_COMPARE(learner_->terms(), words(1, 1) + words(3, 3));
}

void TestWordsList::tellsLaterRejection() {
    QVERIFY(learner_->collect(3));
    server_.injectFault({.method = "PATCH", .drop = dev::Fault::BeforeWork});
    list().setMastered("w2", true);
    QTRY_VERIFY(!list().busy());
    restart();
    server_.clearFaults();
    server_.injectFault({.method = "PATCH", .status = 400, .body = R"({"code":"INVALID"})"});
    QVERIFY(learner_->reads("notice", "Failed to mark as mastered"));
    QTRY_COMPARE(learner_->terms(), words(1, 3));
}

void TestWordsList::laterDecisionElsewhereWins_data() {
    QTest::addColumn<bool>("mastered");
    QTest::addColumn<std::string>("elsewhere");
    QTest::addColumn<bool>("isMastered");
    const std::string rated =
        "insert into progress select newId(), userId, termId, 2, :easy, 5, 2.5, 3, 3, 0, now(:at), "
        "0, now(90000), 1, 3, 3 from words where id = 'w2'";
    const auto at = [](std::string sql, int easy, int seconds) {
        sql.replace(sql.find(":easy"), 5, std::to_string(easy));
        return sql.replace(sql.find(":at"), 3, std::to_string(seconds));
    };
    QTest::newRow("mastered, then rated Good") << true << at(rated, 0, 60) << false;
    QTest::newRow("mastered, then rated Easy") << true << at(rated, 1, 60) << true;
    std::string learnsAgain = at(rated, 0, -60);
    learnsAgain.replace(learnsAgain.find("now(90000)"), 10, "now()");
    QTest::newRow("mastered, then put back to learning") << true << learnsAgain << false;
    QTest::newRow("rated Good, then mastered") << true << at(rated, 0, -60) << true;
    QTest::newRow("to study again, then mastered")
        << false
        << std::string(
               "insert into mastered select userId, termId, now(60) from words where id = 'w2'")
        << true;
}

/// The mark waits here for a connection meanwhile.
void TestWordsList::laterDecisionElsewhereWins() {
    QFETCH(bool, mastered);
    QFETCH(std::string, elsewhere);
    QFETCH(bool, isMastered);
    QVERIFY(learner_->collect(3));
    server_.injectFault({.method = "PATCH", .drop = dev::Fault::BeforeWork});
    auto &words = learner_->app->session->service<WordRepository>();
    resultOf(words.setMastered({.id = "w2"}, mastered));
    server_.rows(elsewhere);
    server_.clearFaults();
    resultOf(words.sendMarks());
    QCOMPARE(resultOf(words.get("w2")).mastered, isMastered);
    QTRY_COMPARE(learner_->terms(), isMastered ? ::words(1, 1) + ::words(3, 3) : ::words(1, 3));
}

/// This device is off meanwhile.
void TestWordsList::laterDecisionElsewhereWinsIfNeverRated() {
    QVERIFY(learner_->collect(3));
    server_.injectFault({.method = "PATCH", .drop = dev::Fault::BeforeWork});
    resultOf(learner_->app->session->service<WordRepository>().setMastered({.id = "w2"}, true));
    learner_->app.reset();
    server_.clearFaults();
    Learner other(server_);
    QVERIFY(other.comeIn("minji@example.com", "kotoba42"));
    for (const bool mastered : {true, false})
        resultOf(other.app->session->service<WordRepository>().setMastered({.id = "w2"}, mastered));
    restart();
    QVERIFY(learner_->comesTo("/words"));
    resultOf(learner_->app->session->service<WordRepository>().sendMarks());
    QTRY_COMPARE(learner_->terms(), ::words(1, 3));
    learner_->app->router.push("/words/w2");
    QVERIFY(learner_->reads("word-detail-next-review", "Not started"));
}

void TestWordsList::appliesFilters_data() {
    QTest::addColumn<Doing>("doing");
    QTest::addColumn<QStringList>("shown");
    QTest::addColumn<QString>("searched");
    const auto row = [](const char *name, Doing doing, const QStringList &shown,
                         const char *searched = "") {
        QTest::newRow(name) << doing << shown << QString(searched);
    };
    const auto search = [](const char *text) {
        return [=](WordLearner &learner) {
            learner.type("words-search-input", text);
            learner.pressKey(Qt::Key_Return);
        };
    };
    const auto choose = [](const char *menu, const char *option) {
        return [=](WordLearner &learner) {
            learner.press(menu);
            learner.press(option);
        };
    };
    row("a meaning", search(" word 12 "), {"語12"}, "word 12");
    row("both scopes are searched", search("word 1"), {"語1", "語10", "語11", "語12"}, "word 1");
    row("nothing but blanks", search("   "), words(2, 12));
    row("alphabetically", choose("words-sort-button", "words-sort-opt-alphabetical"),
        {"語10", "語11", "語12", "語2", "語3", "語4", "語5", "語6", "語7", "語8", "語9"});
    row("a change of scope ends the search",
        [=](WordLearner &learner) {
            search("word 12")(learner);
            choose("words-scope-toggle-button", "word-scope-sheet-mastered")(learner);
        },
        {"語1"});
    row(
        "the present scope does not",
        [=](WordLearner &learner) {
            search("word 12")(learner);
            choose("words-scope-toggle-button", "word-scope-sheet-active")(learner);
        },
        {"語12"}, "word 12");
    row(
        "cleared",
        [=](WordLearner &learner) {
            search("word 12")(learner);
            learner.press("search-clear");
        },
        words(2, 12));
}

void TestWordsList::appliesFilters() {
    QFETCH(Doing, doing);
    QFETCH(QStringList, shown);
    QFETCH(QString, searched);
    QVERIFY(learner_->collect(12));
    list().setMastered("w1", true);
    QTRY_COMPARE(list().total(), 11);
    doing(*learner_);
    QTRY_COMPARE(learner_->terms(), shown);
    QCOMPARE(learner_->textOf("words-search-input").trimmed(), searched);
}

/// Its row is gone.
void TestWordsList::saysWhichWordIsMastered() {
    QVERIFY(learner_->collect(3));
    const ScreenReader reader;
    list().setMastered("w2", true);
    QTRY_COMPARE(reader.announced, QStringList("語2 · Mastered"));
}

void TestWordsList::resultsAreSaidOnce() {
    QVERIFY(learner_->collect(12));
    const ScreenReader reader;
    for (const auto &[query, said] : {std::pair("word 1", "4 words"), {"no", "No words found."}}) {
        learner_->type("words-search-input", query);
        learner_->pressKey(Qt::Key_Return);
        QTRY_VERIFY(!reader.announced.isEmpty());
        QTest::qWait(100);
        QCOMPARE(reader.announced, QStringList(said));
        reader.announced.clear();
    }
}

void TestWordsList::typingSendsNoRequests() {
    QVERIFY(learner_->collect(3));
    const auto searches = [&] { return server_.requests("GET", "/v1/words").size(); };
    const size_t before = searches();
    learner_->type("words-search-input", "word 2");
    list().toggleMeaning();  // the page is updated meanwhile
    QTest::qWait(50);
    QCOMPARE(searches(), before);
    QCOMPARE(learner_->textOf("words-search-input"), "word 2");
    list().toggleMeaning();
}

void TestWordsList::updatesWithChanges_data() {
    QTest::addColumn<std::function<void(WordRepository &)>>("doing");
    QTest::addColumn<QStringList>("shown");
    const auto row = [](const char *name, std::function<void(WordRepository &)> doing,
                         const QStringList &shown) { QTest::newRow(name) << doing << shown; };
    row("deleted", [](WordRepository &all) { resultOf(all.remove("w2")); }, {"語1", "語3"});
    row("found to be deleted",
        [](WordRepository &all) {
            QVERIFY_THROWS_EXCEPTION(
                std::exception, resultOf(all.update("w2", {.meaning = "gone"})));
        },
        {"語1", "語3"});
    row("mastered", [](WordRepository &all) { resultOf(all.setMastered({.id = "w2"}, true)); },
        {"語1", "語3"});
    row(
        "mastered and back",
        [](WordRepository &all) {
            resultOf(all.setMastered({.id = "w2"}, true));
            resultOf(all.setMastered({.id = "w2"}, false));
        },
        words(1, 3));
    row("added",
        [](WordRepository &all) {
            resultOf(all.create(
                {.dictionaryEntryId = "e", .meaning = "new", .reading = "しん", .term = "新"}));
        },
        {"新", "語1", "語2", "語3"});
}

void TestWordsList::updatesWithChanges() {
    QFETCH(std::function<void(WordRepository &)>, doing);
    QFETCH(QStringList, shown);
    QVERIFY(learner_->collect(3));
    if (QTest::currentDataTag() == QByteArray("found to be deleted"))
        server_.rows("delete from words where id = 'w2'");
    doing(learner_->app->session->service<WordRepository>());
    QTRY_COMPARE(learner_->terms(), shown);
}

void TestWordsList::deletingAfterSearchForLetterReloadsNothing() {
    QVERIFY(learner_->collect(3));
    list().search("w");
    QTRY_VERIFY(!list().isBeingReplaced());
    const auto loads = [&] { return server_.requests("GET", "/v1/words").size(); };
    const size_t before = loads();
    resultOf(learner_->app->session->service<WordRepository>().remove("w2"));
    QTRY_COMPARE(learner_->terms().size(), 2);
    QTest::qWait(100);
    QCOMPARE(loads(), before);
}

void TestWordsList::showsSharedWords() {
    QVERIFY(learner_->collect(1));
    learner_->subscribe("語の花", "はな");
    QTRY_COMPARE(learner_->terms(), (QStringList{"語1", "語の花"}));
    auto &wordbooks = learner_->app->session->service<WordbookRepository>();
    resultOf(wordbooks.unsubscribe("theirs"));
    QTRY_COMPARE(learner_->terms(), QStringList{"語1"});
    resultOf(wordbooks.subscribe("theirs"));
    QTRY_COMPARE(learner_->terms(), (QStringList{"語1", "語の花"}));
}

/// Only words with the same reading are the same.
void TestWordsList::correctedReadingHidesSharedWord() {
    QVERIFY(learner_->collect(2));
    learner_->subscribe("語1", "かたり");
    QTRY_COMPARE(learner_->terms(), (QStringList{"語1", "語2", "語1"}));
    auto &all = learner_->app->session->service<WordRepository>();
    resultOf(all.update("w1", {.reading = "かたり"}));
    QTRY_COMPARE(learner_->terms(), words(1, 2));
    resultOf(all.update("w1", {.reading = "ご"}));
    QTRY_COMPARE(learner_->terms(), (QStringList{"語1", "語2", "語1"}));
}

/// The list still has the word of others, which was copied on another device.
void TestWordsList::mastersCopy() {
    QVERIFY(learner_->collect(1));
    learner_->subscribe("語9", "ご");
    QTRY_COMPARE(learner_->terms(), (QStringList{"語1", "語9"}));
    server_.rows(
        "insert into words (id, userId, dictionaryEntryId, term, reading, meaning, createdAt, "
        "updatedAt) values ('copy', :me, 'e', '語9', 'ご', 'theirs', now(), now())",
        learner_->me());
    server_.injectFault({.method = "GET", .status = 503});  // no reload
    list().setMastered("theirs", true);
    QTRY_VERIFY(!list().busy());
    QCOMPARE(learner_->terms(), words(1, 1));
    server_.clearFaults();
    list().setScope(WordListScope::Mastered);
    QTRY_COMPARE(learner_->terms(), words(9, 9));
}

void TestWordsList::rowsOfPreviousSearchOpenNothing() {
    QVERIFY(learner_->collect(3));
    server_.injectFault({.delay = std::chrono::milliseconds(300), .times = 1});
    list().search("word 3");
    learner_->press("word-card-term");
    QTRY_COMPARE(learner_->terms(), QStringList{"語3"});
    QCOMPARE(learner_->location(), "/words");
    learner_->press("word-card-term");
    QVERIFY(learner_->comesTo("/words/w3"));
    learner_->app->router.pop();
    list().search({});
}

void TestWordsList::searchInAlphabeticalOrderBeginsWithBest() {
    QVERIFY(learner_->collect(3));
    server_.rows("update words set reading = 'ねこ', meaning = 'cat' where id = 'w1'");
    server_.rows("update words set reading = 'みかた', meaning = 'advocate' where id = 'w2'");
    server_.rows("update words set reading = 'あて', meaning = 'to indicate' where id = 'w3'");
    list().search("cat");
    list().setSort(WordSort::Alphabetical);
    QTRY_COMPARE(learner_->terms(), (QStringList{"語1", "語3", "語2"}));
    list().setSort(WordSort::Newest);
    list().search({});
}

void TestWordsList::searchBeginsWithEasiestWord() {
    QVERIFY(learner_->collect(3));
    for (const auto &[id, level] : {std::pair("w1", 2), {"w2", 5}, {"w3", 1}})
        server_.rows("update words set meaning = 'work', jlptLevel = :level where id = :id",
            {{"id", id}, {"level", level}});
    list().search("work");
    QTRY_COMPARE(learner_->terms(), (QStringList{"語2", "語1", "語3"}));
    list().search({});
}

/// For those who have no Japanese keyboard.
void TestWordsList::findsRomaji() {
    QVERIFY(learner_->collect(3));
    server_.rows("update words set reading = 'おんな' where id = 'w2'");
    server_.rows("update words set meaning = 'questionnaire' where id = 'w1'");
    list().search("onna");
    QTRY_COMPARE(learner_->terms(), QStringList({"語2", "語1"}));
    server_.rows("update words set reading = 'ほうせき' where id = 'w1'");
    server_.rows("update words set meaning = 'Housewife' where id = 'w3'");
    list().search("house");
    QTRY_COMPARE(learner_->terms(), QStringList({"語3", "語1"}));
    for (const auto &[id, meaning] :
        {std::pair("w1", "to eat"), {"w2", "to threaten"}, {"w3", "eating habits"}})
        server_.rows("update words set meaning = :meaning where id = :id",
            {{"id", id}, {"meaning", meaning}});
    list().search("eat");
    QTRY_COMPARE(learner_->terms(), QStringList({"語1", "語3", "語2"}));
    server_.rows("update words set meaning = iif(id = 'w3', '채비, 준비', '준비 중')");
    list().search("준비");
    QTRY_COMPARE(learner_->terms(), QStringList({"語3", "語1", "語2"}));
    list().search({});
}

/// The server also has the English meaning, which isn't shown.
void TestWordsList::ranksOtherLanguage() {
    QVERIFY(learner_->collect(3));
    const auto setWord = [&](const char *id, const char *term, const char *meaning) {
        server_.rows(R"(
            update words set meaning = e.en, meaningKo = :meaning, term = e.term, reading = e.reading, dictionaryEntryId = e.id
            from dictionary.entries e where words.id = :id and e.term = :term and e.taught = e.term)",
            {{"id", id}, {"term", term}, {"meaning", meaning}});
    };
    server_.rows(
        "update words set reading = 'ほうせき', meaning = 'jewel', meaningKo = '보석' where id = "
        "'w1'");
    setWord("w2", "主婦", "주부");
    setWord("w3", "家", "집");
    learner_->app->texts.setLocale(AppLocale::ko);
    list().search("house");
    QTRY_COMPARE(learner_->terms(), QStringList({"家", "語1", "主婦"}));
    list().search({});
    learner_->app->texts.setLocale(AppLocale::en);
}

/// The server knows the dictionary's forms and spellings.
void TestWordsList::findsOtherForms() {
    QVERIFY(learner_->collect(2));
    const auto entry = server_.rows(
        "select id, term, reading from dictionary.entries where term = '終わる' limit 1")[0];
    server_.rows(
        "update words set dictionaryEntryId = :id, term = :term, reading = :reading where id = "
        "'w1'",
        entry);
    server_.rows(
        "update words set reading = 'おかあさん', meaning = '나의 어머니' where id = 'w2'");
    for (const auto &[query, found] : {std::pair("終わった", "終わる"), {"終る", "終わる"},
             {"okāsan", "語2"}, {"okaa san", "語2"}, {"나의어머니", "語2"}}) {
        list().search(query);
        QTRY_COMPARE(learner_->terms(), QStringList(found));
    }
    list().search({});
}

void TestWordsList::findsKatakanaAndTags() {
    QVERIFY(learner_->collect(3));
    server_.rows("update words set reading = 'いちがい', tags = '[]' where id = 'w2'");
    server_.rows("update words set reading = 'サンマ', tags = '[\"Fish\"]' where id = 'w3'");
    for (const auto &[query, found] :
        {std::pair("イチガイ", "語2"), {"さんま", "語3"}, {"fish", "語3"}}) {
        list().search(query);
        QTRY_COMPARE(learner_->terms(), QStringList(found));
    }
    list().search("[]");
    QVERIFY(learner_->sees("words-empty"));
    list().search({});
}

/// On its page, for example.
void TestWordsList::searchKeepsMasteredWords() {
    QVERIFY(learner_->collect(5));
    list().search("word 2");
    QTRY_COMPARE(learner_->terms(), words(2, 2));
    resultOf(learner_->app->session->service<WordRepository>().setMastered({.id = "w2"}, true));
    QCOMPARE(learner_->terms(), words(2, 2));
    QVERIFY(learner_->sees("word-card-mastered"));
    QVERIFY(QAccessible::queryAccessibleInterface(learner_->find("word-card-term"))
            ->text(QAccessible::Description)
            .contains("Mastered"));
    list().search({});
    QTRY_COMPARE(learner_->terms(), words(1, 1) + words(3, 5));
}

/// Whoever has learnt all words hasn't lost them.
void TestWordsList::saysThatAllAreMastered() {
    QVERIFY(learner_->collect(2));
    for (const char *id : {"w1", "w2"}) list().setMastered(id, true);
    QTRY_COMPARE(learner_->find("words-empty")->property("title"), "All words mastered.");
}

/// "No words found." would be untrue.
void TestWordsList::masteringAllResultsEndsSearch() {
    QVERIFY(learner_->collect(5));
    list().search("word 2");
    QTRY_COMPARE(learner_->terms(), words(2, 2));
    list().setMastered("w2", true);
    QTRY_COMPARE(learner_->terms(), words(1, 1) + words(3, 5));
    QCOMPARE(learner_->textOf("words-search-input"), QString());
}

void TestWordsList::newWordsEndSearchWithoutResults() {
    QVERIFY(learner_->collect(3));
    learner_->type("words-search-input", "nothing like it");
    learner_->pressKey(Qt::Key_Return);
    QVERIFY(learner_->sees("words-empty"));
    emit learner_->app->session->service<WordbookRepository>().wordPoolChanged();
    QTRY_COMPARE(learner_->terms(), words(1, 3));
    QCOMPARE(learner_->textOf("words-search-input"), QString());
}

/// The list is hidden, so it still has the words of the former wordbook.
void TestWordsList::subscribingEndsSearch() {
    QVERIFY(learner_->collect(1));
    learner_->subscribe("語の花", "はな");
    list().search("theirs");
    QTRY_COMPARE(learner_->terms(), QStringList("語の花"));
    learner_->app->router.go("/wordbooks");
    auto &wordbooks = learner_->app->session->service<WordbookRepository>();
    resultOf(wordbooks.unsubscribe("theirs"));
    server_.rows("update words set meaning = 'new' where id = 'theirs'");
    resultOf(wordbooks.subscribe("theirs"));
    learner_->app->router.go("/words");
    QTRY_COMPARE(learner_->terms(), (QStringList{"語1", "語の花"}));
}

void TestWordsList::showsAddedWord_data() {
    QTest::addColumn<QString>("query");
    QTest::addColumn<int>("scope");
    QTest::newRow("earlier search") << "word 2" << int(WordListScope::Active);
    QTest::newRow("mastered words") << "" << int(WordListScope::Mastered);
}

void TestWordsList::showsAddedWord() {
    QFETCH(const QString, query);
    QFETCH(const int, scope);
    QVERIFY(learner_->collect(3));
    server_.rows("insert into mastered select userId, termId, now() from words where id = 'w2'");
    list().setScope(scope);
    list().search(query);
    QTRY_COMPARE(learner_->terms(), words(2, 2));
    resultOf(learner_->app->session->service<WordRepository>().create(
        {.dictionaryEntryId = "new", .meaning = "new", .reading = "しん", .term = "新"}));
    QTRY_COMPARE(learner_->terms(), QStringList("新") + words(1, 1) + words(3, 3));
}

/// Rows above the visible ones are added, removed and resized.
void TestWordsList::showsChangesOfAnotherDevice() {
    QVERIFY(learner_->collect(3));
    learner_->app->router.go("/settings");
    server_.rows("update words set id = 'new', term = '新', createdAt = now() where id = 'w3'");
    learner_->app->router.go("/words");
    QTRY_COMPARE(learner_->terms(), (QStringList{"新", "語1", "語2"}));
    learner_->app->router.go("/settings");
    server_.rows("update words set term = '誤' where id = 'w2'");  // the last one
    learner_->app->router.go("/words");
    QTRY_COMPARE(learner_->terms(), (QStringList{"新", "語1", "誤"}));
}

void TestWordsList::endLeadsToLastWord() {
    QVERIFY(learner_->collect(4100));
    QVERIFY(learner_->sees("word-card-term"));
    learner_->window.grabWindow();  // completes the layout
    learner_->find("word-card-term")->forceActiveFocus(Qt::TabFocusReason);
    const auto loads = [&] { return server_.requests("GET", "/v1/words").size(); };
    const size_t before = loads();
    learner_->pressKey(Qt::Key_End);
    QTRY_COMPARE(learner_->window.activeFocusItem()->property("text").toString(), "語4100");
    QVERIFY(loads() - before <= 3);
}

void TestWordsList::keepsScrollPosition() {
    QVERIFY(learner_->collect(60));
    QTRY_VERIFY((list().fetchMore(), list().rows()->rowCount() == 60));
    auto *view = learner_->find("words-list");
    QQuickItem *row = nullptr;
    const auto place = [&] {
        learner_->window.grabWindow();
        return row->mapToScene({}).y();
    };
    view->setProperty("contentY", 1500);
    learner_->window.grabWindow();
    QMetaObject::invokeMethod(
        view, "itemAt", Q_RETURN_ARG(QQuickItem *, row), Q_ARG(double, 10), Q_ARG(double, 1520));
    QVERIFY(row);
    const double before = place();
    auto &words = learner_->app->session->service<WordRepository>();
    const std::vector<std::function<void()>> doings{[&] { list().toggleMeaning(); },
        [&] { list().toggleReading(); }, [&] { list().toggleMeaning(); },
        [&] { list().toggleReading(); }, [&] { list().setMastered("w3", true); },
        [&] { resultOf(words.remove("w4")); },
        [&] {
            resultOf(words.create(
                {.dictionaryEntryId = "e", .meaning = "new", .reading = "しん", .term = "新"}));
        }};
    for (const auto &doing : doings) {
        doing();
        QTest::qWait(100);
        QCOMPARE(place(), before);
    }
    QTRY_COMPARE(learner_->terms(1), QStringList{"新"});
}

void TestWordsList::updatesMeaningsWithLanguage() {
    QVERIFY(learner_->collect(1));
    server_.rows("update words set meaningKo = '낱말' where id = 'w1'");
    for (const auto &[language, meaning] :
        {std::pair(AppLocale::ko, "낱말"), std::pair(AppLocale::en, "word 1")}) {
        learner_->app->texts.setLocale(language);
        QTRY_COMPARE(learner_->meaningOf("w1"), meaning);
    }
}

void TestWordsList::showsCounts() {
    QVERIFY(learner_->collect(40));
    server_.rows(
        "insert into mastered select userId, termId, now() from words where userId = :me "
        "limit 3",
        learner_->me());
    const ScreenReader reader;
    learner_->press("words-scope-toggle-button");
    const auto noteOf = [this](const char *key) {
        return learner_->find(key)->property("note").toString();
    };
    QVERIFY(learner_->sees("word-scope-sheet-mastered"));
    QTRY_COMPARE(noteOf("word-scope-sheet-active"), "37");
    QCOMPARE(noteOf("word-scope-sheet-mastered"), "3");
    QTRY_COMPARE(reader.announced, QStringList("37"));  // of the focused row
    learner_->pressKey(Qt::Key_Escape);
}

void TestWordsList::offersWaysToAdd_data() {
    QTest::addColumn<QString>("clipboard");
    QTest::addColumn<QString>("way");
    QTest::addColumn<QString>("location");
    const auto row = [](const char *name, const char *clipboard, const char *way,
                         const char *location) {
        QTest::newRow(name) << QString(clipboard) << QString(way) << QString(location);
    };
    row("a picture", "", "scan", "/words/scan");
    row("by hand", "", "manual", "/words/create");
    row("a text", "", "text", "/words/scan-text");
    row("a copied word", " 猫 ", "clipboard", "/words/create");
    row("a copied sentence", "猫が好きです。", "clipboard", "/words/scan-text");
    row("copied blanks", "  ", "clipboard", "/words");
    row("a copied file, not its path", "/契約書.csv", "text", "/words/scan-text");
}

void TestWordsList::offersWaysToAdd() {
    QFETCH(QString, clipboard);
    QFETCH(QString, way);
    QVERIFY(learner_->collect(1));
    auto *copied = new QMimeData;
    if (!clipboard.isEmpty()) copied->setText(clipboard);
    if (clipboard.startsWith('/')) copied->setUrls({QUrl::fromLocalFile(clipboard)});
    QGuiApplication::clipboard()->setMimeData(copied);
    learner_->press("words-add-button");
    QVERIFY(learner_->sees("add-word-sheet-manual"));
    QCOMPARE(learner_->find("add-word-sheet-clipboard") != nullptr, way == "clipboard");
    learner_->press("add-word-sheet-" + way);
    QTEST(learner_->location(), "location");
    if (clipboard.trimmed() == "猫")
        QCOMPARE(learner_->app->router.tabStack(0).top()->at.query.queryItemValue(
                     "q", QUrl::FullyDecoded),
            "猫");
}

QTEST_MAIN(TestWordsList)
#include "test_words_list.moc"
