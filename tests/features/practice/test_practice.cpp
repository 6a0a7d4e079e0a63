#include "features/practice/practice_session.h"
#include "features/quiz/quiz_session.h"
#include "features/words/words_list.h"
#include "long_double_click.h"
#include "session.h"
#include "studied_words.h"
#include "viewer.h"

class TestPractice : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void offersModes();
    void movesForwardAndBack();
    void removesMasteredWords();
    void updatesQuizAndLists();
    void returnsToWordThatIsNotMastered();
    void goesOnWithoutWaitingForServer();
    void skipsWordDeletedElsewhere();
    void doubleClickShowsOneCard();
    void saysOnceThatCardsAreNotCounted();
    void updatesMeaningsWithLanguage();
    void showsEmptyState();
    void cleanupTestCase() { viewer_.reset(); }

private:
    /// Opens a session with this number of words.
    void practise(int words);
    PracticeSession &practice() const {
        return *viewer_->app->router.tabStack(0)
                    .top()
                    ->item()
                    ->property("model")
                    .value<PracticeSession *>();
    }
    QString term() const { return viewer_->textOf("study-card-term"); }
    bool isTurned() const { return viewer_->find("practice-report-data"); }
    int counted() const {
        return int(server_.requests("POST", "/v1/study/daily-stats/practice").size());
    }

    DevServer server_;
    std::unique_ptr<Viewer> viewer_;
};

void TestPractice::initTestCase() {
    viewer_ = std::make_unique<Viewer>(server_);
    server_.rows("delete from subscriptions");
}

void TestPractice::init() {
    failOnWarnings();
    server_.clearFaults();
    viewer_->app->kit.notices.dismiss();
    viewer_->app->router.go("/words");
}

void TestPractice::practise(int words) {
    server_.rows("delete from mastered");
    studyAllWords(server_);
    server_.rows(
        "insert into mastered select userId, termId, now() from words where userId = "
        "(select id from accounts where email = 'minji@example.com') order by rowid desc limit -1 "
        "offset :words",
        {{"words", words}});
    viewer_->app->router.go("/words");
    viewer_->app->router.go("/words/random-practice");
    QTRY_COMPARE(practice().status(), ViewModel::Ready);
    QCOMPARE(practice().state().total(), words);
}

void TestPractice::offersModes() {
    const struct {
        QString wordbookId;
        const char *choice;
        QString page;
    } cases[] = {{"", "practice-mode-quiz", "/words/random-practice"},
        {"", "practice-mode-listen", "/words/listen"},
        {"a&b c", "practice-mode-listen", "/words/listen"}};
    for (const auto &[wordbookId, choice, page] : cases) {
        viewer_->show(
            "import Quelta.Practice\nItem { PracticeModePicker { id: mode; wordbookId: '" +
            wordbookId.toUtf8() + "' } Component.onCompleted: mode.choose() }");
        viewer_->press(choice);
        QVERIFY(viewer_->comesTo(page));
        QCOMPARE(viewer_->app->router.tabStack(0).top()->at.query.queryItemValue(
                     "wordbookId", QUrl::FullyDecoded),
            wordbookId);
        viewer_->app->router.pop();
    }
    viewer_->shown.reset();
}

void TestPractice::movesForwardAndBack() {
    practise(2);
    const int before = counted();
    const QString first = term();
    viewer_->pressTwice("practice-card");
    QVERIFY(isTurned());
    viewer_->press("practice-advance");
    QTRY_VERIFY(term() != first);
    QVERIFY(!isTurned());
    QVERIFY(!viewer_->find("quiz-next-card")->isEnabled());

    viewer_->press("quiz-prev-card");
    QCOMPARE(term(), first);
    QVERIFY(isTurned());
    viewer_->press("quiz-next-card");
    QVERIFY(!isTurned());
    viewer_->press("practice-advance");
    QVERIFY(viewer_->sees("practice-again"));
    QCOMPARE(counted(), before + 2);

    viewer_->press("practice-again");
    QVERIFY(viewer_->sees("practice-card"));
    QCOMPARE(practice().state().position(), 1);
}

void TestPractice::removesMasteredWords() {
    practise(3);
    viewer_->press("practice-master");
    QTRY_VERIFY(!practice().busy());
    QVERIFY(!isTurned());
    viewer_->pressKey(Qt::Key_Space);  // turns the next word instead of removing it too
    QVERIFY(isTurned());
    QCOMPARE(practice().state().masteredCount, 1);

    practise(3);
    const QString first = term();
    viewer_->press("practice-advance");
    QTRY_VERIFY(term() != first);
    viewer_->press("practice-master");
    QTRY_VERIFY(!practice().busy());
    viewer_->press("practice-master");
    QTRY_VERIFY(!practice().busy());
    QCOMPARE(term(), first);  // the only one left
    QVERIFY(!isTurned());
    viewer_->press("quiz-next-card");
    QVERIFY(viewer_->sees("practice-again"));
    QCOMPARE(practice().state().masteredCount, 2);

    practise(1);
    viewer_->press("practice-master");
    QVERIFY(viewer_->sees("practice-again"));
    QTRY_COMPARE(
        server_.rows("select count(*) as n from words w where userId = (select id from accounts "
                     "where email = 'minji@example.com') "
                     "and not exists (select 1 from mastered where termId = w.termId)")[0]["n"],
        0);
    viewer_->pressKey(Qt::Key_Return);  // to the end, by keyboard
    QVERIFY(viewer_->comesTo("/words"));
}

void TestPractice::updatesQuizAndLists() {
    const auto quizzed = [this] {
        QStringList words;
        for (const QuizCard &card : viewer_->app->session->service<QuizSession>().state().cards)
            words += card.dueCard.word.id;
        return words;
    };
    auto &list = viewer_->app->session->service<WordsList>();
    practise(3);
    viewer_->app->router.go("/quiz");  // creates the deck of the day
    QTRY_COMPARE(quizzed().size(), 3);
    viewer_->app->router.go("/words/random-practice");
    QTRY_VERIFY(practice().state().current());
    const QString id = practice().state().current()->id;
    const auto listed = [&] {
        list.loadIfStale();
        const auto &rows = static_cast<const Rows<WordResponse> &>(*list.rows()).all();
        return list.status() == ViewModel::Ready &&
            std::ranges::find(rows, id, &WordResponse::id) != rows.end();
    };
    list.reload();
    QTRY_VERIFY(listed());
    viewer_->press("practice-master");
    QTRY_VERIFY(!practice().busy());

    QVERIFY(!listed());
    list.setScope(WordListScope::Mastered);
    QTRY_VERIFY(listed());
    list.setScope(WordListScope::Active);
    viewer_->app->router.go("/quiz");
    QTRY_COMPARE(quizzed().size(), 2);
    QVERIFY(!quizzed().contains(id));
}

void TestPractice::returnsToWordThatIsNotMastered() {
    practise(2);
    viewer_->press("practice-advance");
    viewer_->press("practice-card");
    const PracticeState before = practice().state();
    server_.injectFault({.path = "/v1/words/{id}/mastered",
        .status = 400,
        .body = R"({"code":"INVALID"})",
        .times = 1});
    viewer_->press("practice-master");
    QVERIFY(viewer_->reads("notice", "Failed to mark as mastered"));
    QCOMPARE(practice().state(), before);
    QVERIFY(isTurned());
}

void TestPractice::goesOnWithoutWaitingForServer() {
    practise(4);
    const QList<WordResponse> words = practice().state().words;
    server_.injectFault(
        {.delay = std::chrono::milliseconds(500), .status = 400, .body = R"({"code":"INVALID"})"});
    practice().master();
    practice().advance();
    practice().advance();
    QCOMPARE(practice().state().current()->id, words[3].id);
    QTRY_VERIFY(!practice().busy());
    QCOMPARE(practice().state().current()->id, words[3].id);
    QCOMPARE(practice().state().words, words);  // the first one is back
}

void TestPractice::skipsWordDeletedElsewhere() {
    practise(3);
    server_.rows("delete from words where id = :id",
        {{"id", practice().state().current()->id.toStdString()}});
    viewer_->press("practice-master");
    QVERIFY(viewer_->reads("notice", "This word is no longer in your list"));
    QCOMPARE(practice().state().total(), 2);
    QCOMPARE(practice().state().masteredCount, 0);
}

void TestPractice::doubleClickShowsOneCard() {
    practise(3);
    const int before = counted();
    server_.injectFault(
        {.path = "/v1/study/daily-stats/practice", .delay = std::chrono::seconds(1), .times = 1});
    {
        const LongDoubleClick soon;
        viewer_->pressTwice("practice-advance");
    }
    QTRY_COMPARE(practice().state().index, 1);
    QTest::qWait(50);
    QCOMPARE(practice().state().index, 1);
    QCOMPARE(counted(), before + 1);
}

void TestPractice::saysOnceThatCardsAreNotCounted() {
    practise(3);
    const int before = counted();
    server_.injectFault({.path = "/v1/study/daily-stats/practice", .status = 500});
    viewer_->press("practice-advance");
    QVERIFY(viewer_->reads("notice", "Failed to save practice progress"));
    viewer_->app->kit.notices.dismiss();
    viewer_->press("practice-advance");
    QTRY_COMPARE(counted(), before + 2);
    QTRY_VERIFY(!practice().busy());
    QCOMPARE(viewer_->textOf("notice"), QString());
}

void TestPractice::updatesMeaningsWithLanguage() {
    server_.rows("update words set meaning = 'English', meaningKo = '한국어'");
    practise(3);
    viewer_->press("practice-advance");
    QTRY_COMPARE(practice().state().index, 1);
    const QString id = practice().state().current()->id;
    for (const auto &[language, meaning] :
        {std::pair(AppLocale::ko, "한국어"), std::pair(AppLocale::en, "English")}) {
        viewer_->app->texts.setLocale(language);
        QTRY_COMPARE(practice().state().current()->meaning, meaning);
        QCOMPARE(practice().state().current()->id, id);
    }
    viewer_->press("practice-advance");
    QTRY_COMPARE(practice().state().index, 2);
    viewer_->press("practice-advance");
    QVERIFY(viewer_->sees("practice-again"));
    viewer_->app->texts.setLocale(AppLocale::ko);
    QTest::qWait(500);
    QVERIFY(practice().state().completed);  // the completed session stays
    viewer_->app->texts.setLocale(AppLocale::en);
}

void TestPractice::showsEmptyState() {
    practise(0);
    QVERIFY(viewer_->sees("practice-nothing"));
    QVERIFY(!viewer_->find("practice-advance") && !viewer_->find("practice-again"));
}

QTEST_MAIN(TestPractice)
#include "test_practice.moc"
