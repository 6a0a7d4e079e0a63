#include "learner.h"
#include "result_of.h"
#include "ui/cards/cards.h"
#include "ui/reports/report_sheets.h"

class TestReports : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void reachesTheMaker_data();
    void reachesTheMaker();
    void asksForWhatIsMissing_data();
    void asksForWhatIsMissing();
    void aKanjiCardLeadsHere();
    void canBeSentAgain_data();
    void canBeSentAgain();
    void arrivesOnceWhenItsAnswerIsLost();
    void showsAPreparedNoteWithTheCaretBehindIt();
    void noLetterIsLostByEscape();
    void leavingWaitsForTheResponse();
    void cleanup() { server.clearFaults(); }
    void cleanupTestCase() { learner.reset(); }

private:
    QString notice() const { return learner->app->kit.notices.text(); }
    DevServer server;
    std::unique_ptr<Learner> learner;
};

using Detail = SubmitErrorReportRequestDetail;
using Opening = std::function<Task<bool>(ReportSheets &)>;
using Doing = std::function<void(Learner &)>;

static Task<bool> feedback(ReportSheets &reports) { return reports.showFeedbackSheet(); }
static Task<bool> wordbook(ReportSheets &reports) { return reports.showWordbookReportSheet("12"); }
static Task<bool> entry(ReportSheets &reports) {
    return reports.showDictionaryErrorSheet(
        {Detail::meaning, Detail::example, Detail::reading}, "e7");
}

void TestReports::initTestCase() {
    server.addAccount("minji@example.com", "kotoba42");
    learner = std::make_unique<Learner>(server);
    QVERIFY(learner->comeIn("minji@example.com", "kotoba42"));
    learner->app->texts.setLocale(AppLocale::en);
}

void TestReports::init() {
    failOnWarnings();
    learner->app->router.go("/settings/about");
    learner->app->kit.notices.dismiss();
}

void TestReports::reachesTheMaker_data() {
    QTest::addColumn<Opening>("opening");
    QTest::addColumn<Doing>("doing");
    QTest::addColumn<QString>("path");
    QTest::addColumn<QString>("body");
    QTest::addColumn<QString>("notice");
    const auto row = [](const char *name, Opening opening, Doing doing, const char *path,
                         const char *body, const char *notice) {
        QTest::newRow(name) << opening << doing << path << body << notice;
    };
    row(
        "feedback", feedback,
        [](auto &learner) {
            learner.type("feedback-sheet-input", "  More kanji, please. ");
            learner.press("feedback-sheet-send");
        },
        "/v1/feedback", R"({"category":null,"message":"More kanji, please."})",
        "Thanks for writing in");
    row(
        "feedback about something", feedback,
        [](auto &learner) {
            learner.press("feedback-sheet-category-0");
            learner.press("feedback-sheet-category-4");
            learner.type("feedback-sheet-input", "Louder");
            learner.press("feedback-sheet-send");
        },
        "/v1/feedback", R"({"category":"tts_writing","message":"Louder"})",
        "Thanks for writing in");
    row(
        "a category taken back", feedback,
        [](auto &learner) {
            learner.press("feedback-sheet-category-1");
            learner.press("feedback-sheet-category-1");
            learner.type("feedback-sheet-input", "Hello");
            learner.press("feedback-sheet-send");
        },
        "/v1/feedback", R"({"category":null,"message":"Hello"})", "Thanks for writing in");
    row(
        "wordbook", wordbook,
        [](auto &learner) {
            learner.type("feedback-sheet-input", "Rude");
            learner.press("feedback-sheet-send");
        },
        "/v1/wordbooks/12/report", R"({"reason":"Rude"})", "Report received");
    row(
        "dictionary entry", entry,
        [](auto &learner) {
            learner.press("data-error-sheet-detail-2");
            learner.press("data-error-sheet-detail-2");  // keeps the selection
            learner.type("data-error-sheet-input", "It is やくそく");
            learner.press("data-error-sheet-send");
        },
        "/v1/dictionary/error-reports",
        R"({"detail":"reading","dictionaryEntryId":"e7","kanjiCharacter":null,"note":"It is やくそく","subjectKind":"dictionary_entry"})",
        "Report received. We will fix it.");
    row(
        "only one thing can be wrong",
        [](auto &reports) { return reports.showDictionaryErrorSheet({Detail::example}, "e7"); },
        [](auto &learner) {
            learner.type("data-error-sheet-input", "Odd");
            learner.press("data-error-sheet-send");
        },
        "/v1/dictionary/error-reports",
        R"({"detail":"example","dictionaryEntryId":"e7","kanjiCharacter":null,"note":"Odd","subjectKind":"dictionary_entry"})",
        "Report received. We will fix it.");
}

void TestReports::reachesTheMaker() {
    QFETCH(Opening, opening);
    QFETCH(Doing, doing);
    QFETCH(QString, path);
    server.injectFault({.method = "POST", .path = path.toStdString(), .status = 204});
    const size_t before = server.requests("POST", path.toStdString()).size();
    const Task<bool> sent = opening(*learner->app->reports);
    doing(*learner);
    QVERIFY(resultOf(sent));
    const auto requests = server.requests("POST", path.toStdString());
    QCOMPARE(requests.size(), before + 1);
    QTEST(QString::fromStdString(requests.back().body), "body");
    QTEST(notice(), "notice");
    QCOMPARE(learner->location(), "/settings/about");
}

void TestReports::asksForWhatIsMissing_data() {
    QTest::addColumn<Opening>("opening");
    QTest::addColumn<Doing>("doing");
    QTest::addColumn<QString>("notice");
    QTest::addColumn<QString>("missing");  // gets the keys
    const auto row = [](const char *name, Opening opening, Doing doing, const char *notice,
                         const char *missing) {
        QTest::newRow(name) << opening << doing << notice << missing;
    };
    const auto sendsFeedback = [](auto &learner) {
        learner.press("feedback-sheet-input");
        for (const Qt::Key key : {Qt::Key_Space, Qt::Key_Return, Qt::Key_Space})
            learner.pressKey(key);
        learner.press("feedback-sheet-send");
    };
    row("feedback of white space", feedback, sendsFeedback, "Please write something first",
        "feedback-sheet-input");
    row("reason of white space", wordbook, sendsFeedback, "Please write something first",
        "feedback-sheet-input");
    row(
        "what is wrong", entry,
        [](auto &learner) {
            learner.type("data-error-sheet-input", "Odd");
            learner.press("data-error-sheet-send");
        },
        "Please pick what is wrong", "data-error-sheet-detail-0");
    row(
        "how it is wrong", entry,
        [](auto &learner) {
            learner.press("data-error-sheet-detail-0");
            learner.press("data-error-sheet-send");
        },
        "Please describe the problem", "data-error-sheet-input");
}

void TestReports::asksForWhatIsMissing() {
    QFETCH(Opening, opening);
    QFETCH(Doing, doing);
    const size_t before = server.requests("POST").size();
    const Task<bool> sent = opening(*learner->app->reports);
    doing(*learner);
    QTEST(notice(), "notice");
    QFETCH(QString, missing);
    QVERIFY(learner->find(missing)->hasActiveFocus());
    learner->pressKey(Qt::Key_Escape);
    // there are unsaved changes
    if (learner->find("quelta-confirm-accept")) learner->press("quelta-confirm-accept");
    QVERIFY(!resultOf(sent));
    QCOMPARE(server.requests("POST").size(), before);
}

void TestReports::aKanjiCardLeadsHere() {
    learner->app->cards->kanji.show("日", {600, 300}, 20);
    learner->press("kanji-card-report-data");
    learner->press("data-error-sheet-detail-1");
    QVERIFY(!learner->find("kanji-card"));
    learner->type("data-error-sheet-input", "Also ジツ");
    learner->press("data-error-sheet-send");
    QTRY_COMPARE(notice(), "Report received. We will fix it.");
    QCOMPARE(
        QString::fromStdString(server.requests("POST", "/v1/dictionary/error-reports").back().body),
        R"({"detail":"kanji_reading","dictionaryEntryId":null,"kanjiCharacter":"日","note":"Also ジツ","subjectKind":"kanji"})");
}

void TestReports::canBeSentAgain_data() {
    QTest::addColumn<Opening>("opening");
    QTest::addColumn<QString>("key");
    QTest::addColumn<int>("status");
    QTest::addColumn<QString>("notice");
    const auto row = [](const char *name, Opening opening, const char *key, int status,
                         const char *notice) {
        QTest::newRow(name) << opening << key << status << notice;
    };
    row("feedback", feedback, "feedback-sheet", 429,
        "Could not send. Please try again in a moment");
    row("wordbook", wordbook, "feedback-sheet", 500,
        "Could not report. Please try again in a moment");
    row("too many reports", entry, "data-error-sheet", 429,
        "Too many reports for now. Please try again later.");
    row("no connection", entry, "data-error-sheet", 0,
        "Could not send the report. Please try again later.");
}

void TestReports::canBeSentAgain() {
    QFETCH(Opening, opening);
    QFETCH(QString, key);
    QFETCH(int, status);
    server.injectFault({.method = "POST",
        .status = status,
        .drop = status ? dev::Fault::No : dev::Fault::BeforeWork});
    const Task<bool> sent = opening(*learner->app->reports);
    if (key == "data-error-sheet") learner->press(key + "-detail-0");
    learner->type(key + "-input", "Odd");
    learner->press(key + "-send");
    QTRY_VERIFY(!notice().isEmpty());
    QTEST(notice(), "notice");
    QCOMPARE(learner->textOf(key + "-input"), "Odd");
    server.clearFaults();
    server.injectFault({.method = "POST", .status = 204});
    learner->press(key + "-send");
    QVERIFY(resultOf(sent));
}

void TestReports::arrivesOnceWhenItsAnswerIsLost() {
    server.injectFault({.method = "POST", .drop = dev::Fault::AfterWork});
    const Task<bool> sent = feedback(*learner->app->reports);
    learner->type("feedback-sheet-input", "Only once");
    learner->press("feedback-sheet-send");
    QTRY_VERIFY(!notice().isEmpty());
    server.clearFaults();
    learner->press("feedback-sheet-send");
    QVERIFY(resultOf(sent));
    QCOMPARE(notice(), "Thanks for writing in");
    QCOMPARE(server.rows("select * from reports where note = 'Only once'").size(), 1u);
}

void TestReports::showsAPreparedNoteWithTheCaretBehindIt() {
    const Task<bool> sent = learner->app->reports->showDictionaryErrorSheet(
        {Detail::example}, "e7", {}, "Two answers fit.\n\n");
    QVERIFY(learner->sees("data-error-sheet-input"));
    learner->type("!");
    QCOMPARE(learner->textOf("data-error-sheet-input"), "Two answers fit.\n\n!");
    learner->press("data-error-sheet-cancel");
    QVERIFY(!resultOf(sent));
}

void TestReports::noLetterIsLostByEscape() {
    const Task<bool> sent = feedback(*learner->app->reports);
    learner->type("feedback-sheet-input", "A long letter");
    learner->pressKey(Qt::Key_Escape);
    learner->press("quelta-confirm-cancel");
    QCOMPARE(learner->textOf("feedback-sheet-input"), "A long letter");
    learner->press("feedback-sheet-cancel");
    QVERIFY(!resultOf(sent));
}

void TestReports::leavingWaitsForTheResponse() {
    for (const int status : {204, 500}) {
        server.injectFault(
            {.method = "POST", .delay = std::chrono::milliseconds(300), .status = status});
        const Task<bool> sent = feedback(*learner->app->reports);
        learner->type("feedback-sheet-input", "Hello");
        learner->press("feedback-sheet-send");
        for (const QString control : {"category", "input", "cancel"})
            QVERIFY(!learner->find("feedback-sheet-" + control)->isEnabled());
        QVERIFY(learner->find("feedback-sheet-send")->hasActiveFocus());
        learner->pressKey(Qt::Key_Return);  // ignored, while it is busy
        learner->pressKey(Qt::Key_Escape);
        QVERIFY(!learner->find("quelta-confirm-accept"));
        if (status == 500) learner->press("quelta-confirm-accept");  // it wasn't sent
        QCOMPARE(resultOf(sent), status == 204);
        QCOMPARE(learner->location(), "/settings/about");
        server.clearFaults();
    }
}

QTEST_MAIN(TestReports)
#include "test_reports.moc"
