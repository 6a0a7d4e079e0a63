#include "config/settings.h"
#include "features/quiz/quiz_session.h"
#include "handwriting/pen.h"
#include "learner.h"
#include "session.h"
#include "writing_canvas_controller.h"

using Change = std::function<void(QuizSessionState &)>;

/// Content and buttons of the quiz page in each state.
class TestQuizLayout : public QObject {
    Q_OBJECT
private slots:
    void selectsBody_data();
    void selectsBody();
    void offersReplayOfDay();
    void showsAnsweredCards();
    void gradesHandwriting_data();
    void gradesHandwriting();
    void keyboardWorksAfterLanguageChange();
    void lowWindowShowsAnswer();
    void lowWindowShowsChoices();
};

/// Two cards of a type, the first being current, and an earlier card of the day.
static QuizSessionState asking(QuizCardKind kind) {
    QuizSessionState state{.cards = {{.cardType = kind}, {.cardType = QuizCardKind::Word}},
        .day = {.priorCards = {{.quality = 3}}}};
    if (state.cards[0].cardType == QuizCardKind::Example)
        state.cards[0].quiz = ExampleQuizCard{.answer = {.term = "花火"}};
    return state;
}

static void rated(QuizSessionState &state) { state.ratings[0] = Rating::Good; }
static void rateable(QuizSessionState &state) {
    rated(state);
    state.editableWordIndex = 0;
}
static void done(QuizSessionState &state) { state.index = 2; }

void TestQuizLayout::selectsBody_data() {
    QTest::addColumn<QuizSessionState>("state");
    QTest::addColumn<int>("body");
    QTest::addColumn<int>("bar");
    const auto row = [](const char *name, QuizSessionState state, QuizBody::Value body,
                         QuizBar::Value bar, std::vector<Change> changes = {}) {
        for (const Change &change : changes) change(state);
        QTest::newRow(name) << state << int(body) << int(bar);
    };
    const Change earlier = [](auto &state) { state.viewingPriorIndex = 0; },
                 revealed = [](auto &state) { state.revealed = true; };
    row("word", asking(QuizCardKind::Word), QuizBody::Word, QuizBar::Rating);
    row("word, turned", asking(QuizCardKind::Word), QuizBody::Word, QuizBar::Rating, {revealed});
    row("word, rating can be changed", asking(QuizCardKind::Word), QuizBody::Word,
        QuizBar::Selection, {rateable});
    row("word, rating is being changed", asking(QuizCardKind::Word), QuizBody::Word,
        QuizBar::Rating, {rateable, [](auto &state) { state.wordRatingEditing = true; }});
    row("word, looked at again", asking(QuizCardKind::Word), QuizBody::Word, QuizBar::Answered,
        {rated});
    row("example", asking(QuizCardKind::Example), QuizBody::Example, QuizBar::None);
    row("example, answered", asking(QuizCardKind::Example), QuizBody::Example,
        QuizBar::ExampleAnswer, {revealed});
    row("example, looked at again", asking(QuizCardKind::Example), QuizBody::Example,
        QuizBar::Answered, {revealed, rated});
    row("writing", asking(QuizCardKind::Writing), QuizBody::Writing, QuizBar::Writing);
    row("writing, judged", asking(QuizCardKind::Writing), QuizBody::Writing,
        QuizBar::WritingVerdict, {[](auto &state) { state.writingVerdict = WritingSnapshot(); }});
    row("writing, looked at again", asking(QuizCardKind::Writing), QuizBody::Writing,
        QuizBar::Answered, {rated});
    row("earlier card before an open one", asking(QuizCardKind::Word), QuizBody::EarlierCard,
        QuizBar::Answered, {earlier, rateable});
    row("all answered, saves on their way", asking(QuizCardKind::Word), QuizBody::Committing,
        QuizBar::None, {done, [](auto &state) { state.committing = true; }});
    row("all answered", asking(QuizCardKind::Word), QuizBody::Report, QuizBar::Results, {done});
    row("done before", {.day = {.dailyGoalReached = true, .unreadableWordbookCount = 1}},
        QuizBody::GoalReached, QuizBar::Results);
    row("no wordbook can be read", {.day = {.unreadableWordbookCount = 2}}, QuizBody::Unreadable,
        QuizBar::None);
    row("nothing to ask", {}, QuizBody::CaughtUp, QuizBar::None);
}

void TestQuizLayout::selectsBody() {
    QFETCH(QuizSessionState, state);
    QFETCH(int, body);
    QFETCH(int, bar);
    QCOMPARE(int(state.body()), body);
    QCOMPARE(int(state.bar()), bar);
}

void TestQuizLayout::offersReplayOfDay() {
    QuizSessionState state = asking(QuizCardKind::Example);
    state.cards[0].quiz->example = {.id = "cloze"};
    state.cards[1].examples = {{.id = "first"}, {.id = "second"}};
    state.cards += {.cardType = QuizCardKind::Writing};
    QCOMPARE(state.listenReplay().length(), 0);  // there are cards left
    state.index = 3;
    QStringList sentences;
    for (const ListenCard &card : state.listenReplay().cards)
        sentences += card.example ? card.example->id : "none";
    QCOMPARE(sentences, (QStringList{"none", "cloze", "first", "none"}));
}

void TestQuizLayout::showsAnsweredCards() {
    failOnWarnings();
    DevServer server;
    Learner learner(server, Demo);
    // which support no other type of card
    server.rows(
        "delete from words where term not glob '*[一-龠]*' or dictionaryEntryId not in (select "
        "dictionaryEntryId from examples)");
    server.rows(
        "update settings set sessionSize = 6, exampleQuizRatio = 34, writingQuizEnabled = 1, "
        "writingQuizRatio = 33, timeLimitSeconds = 0");
    learner.app->router.go("/quiz");
    auto &quiz = learner.app->session->service<QuizSession>();
    QVERIFY(learner.sees("quiz-next-card"));
    const QMap<QuizCardKind, QStringList> answers{
        {QuizCardKind::Word, {"quiz-rate-good", "quiz-word-confirm-next"}},
        {QuizCardKind::Example, {"quiz-example-choice-0", "quiz-example-next"}},
        {QuizCardKind::Writing, {"quiz-writing-dont-know", "quiz-writing-next"}}};
    QSet<QuizCardKind> kinds;
    while (quiz.state().remainingCards() > 1) {
        kinds += quiz.state().current()->cardType;
        for (const QString &key : answers[quiz.state().current()->cardType]) learner.press(key);
    }
    QCOMPARE(kinds.size(), 3);
    for (int card = quiz.state().index - 1; card >= 0; --card) {
        learner.press("quiz-prev-card");
        QCOMPARE(quiz.state().index, card);
        QVERIFY(learner.sees("quiz-already-rated"));
        // no dictionary content to report
        QCOMPARE(learner.find("quiz-report-data") != nullptr,
            quiz.state().current()->cardType != QuizCardKind::Writing);
    }
}

void TestQuizLayout::gradesHandwriting_data() {
    QTest::addColumn<QString>("written");
    QTest::addColumn<QStringList>("presses");
    QTest::addColumn<int>("quality");
    QTest::newRow("right") << "日" << QStringList{"quiz-writing-next"} << 4;
    QTest::newRow("wrong") << "木" << QStringList{"quiz-writing-next"} << 2;
    QTest::newRow("right, but misread")
        << "木" << QStringList{"quiz-writing-mark-correct", "quiz-writing-next"} << 4;
}

void TestQuizLayout::gradesHandwriting() {
    QFETCH(QString, written);
    QFETCH(QStringList, presses);
    QFETCH(int, quality);
    DevServer server;
    Learner learner(server, Demo);
    server.rows("delete from words where rowid < (select max(rowid) from words)");
    for (const char *table : {"mastered", "progress"})
        server.rows(std::string("delete from ") + table);
    server.rows("update words set term = '日'");
    server.rows(
        "update settings set exampleQuizRatio = 0, writingQuizEnabled = 1, writingQuizRatio = 100");
    learner.app->router.go("/quiz");
    QVERIFY(learner.sees("writing-canvas"));
    // until then, a new word clears the canvas
    QTRY_COMPARE(learner.find("quiz-writing-card")->property("drawn"), "日");
    auto *canvas =
        learner.find("writing-canvas")->property("controller").value<WritingCanvasController *>();
    for (const InkStroke &stroke : Pen().write(written)) {
        canvas->beginStroke(stroke.points.first());
        for (const InkPoint &point : stroke.points.sliced(1)) canvas->extendStroke(point);
    }
    learner.press("quiz-writing-submit");
    QVERIFY(learner.reads("quiz-writing-recognized", written));
    for (const QString &key : presses) learner.press(key);
    QVERIFY(learner.sees("quiz-report-feedback"));
    const auto review = server.rows(
        "select quality, snapshot as 'snapshot[]' from reviews order by at desc limit 1")[0];
    QCOMPARE(review["quality"], quality);
    QCOMPARE(review["snapshot"]["writing"],
        (dev::Json{
            {"answer", "日"}, {"correct", quality == 4}, {"recognized", written.toStdString()}}));
}

void TestQuizLayout::keyboardWorksAfterLanguageChange() {
    DevServer server;
    Learner learner(server, Demo);
    server.rows("update settings set exampleQuizRatio = 0, writingQuizRatio = 0");
    learner.app->router.go("/quiz");
    QVERIFY(learner.sees("quiz-rate-again"));
    learner.pressKey(Qt::Key_Down);  // to the rating buttons, which are recreated
    const bool english = learner.app->settings->language.value() == AppLocale::en;
    learner.app->settings->language.set(english ? AppLocale::ko : AppLocale::en).detach();
    const QuizSession &quiz = learner.app->session->service<QuizSession>();
    QTRY_COMPARE(quiz.state().sessionNumber, 2);  // with the meanings in this language
    QTRY_COMPARE(learner.window.activeFocusItem()->objectName(), "quiz-card-tap");
    learner.pressKey(Qt::Key_Space);
    QVERIFY(quiz.state().revealed);
}

/// As on a small notebook with a scaled desktop.
void TestQuizLayout::lowWindowShowsAnswer() {
    DevServer server;
    Learner learner(server, Demo);
    server.rows("update settings set exampleQuizRatio = 0, writingQuizRatio = 0");
    learner.app->kit.appearance.setSystem({.reducedMotion = true, .textScale = 1.25});
    learner.resize({768, 400});
    learner.app->router.go("/quiz");
    QVERIFY(learner.sees("quiz-rate-again"));
    learner.pressKey(Qt::Key_Space);
    QTRY_VERIFY(learner.find("quiz-read-aloud-term"));
    const QQuickItem *card = learner.find("quiz-card-tap")->parentItem()->parentItem();
    const QQuickItem *reading = learner.find("quiz-read-aloud-term");
    const auto bottom = [&] { return reading->mapToItem(card, {0, reading->height()}).y(); };
    QTRY_VERIFY(bottom() > 0 && bottom() < card->height());
}

void TestQuizLayout::lowWindowShowsChoices() {
    DevServer server;
    Learner learner(server, Demo);
    server.rows("update settings set exampleQuizRatio = 100, writingQuizRatio = 0");
    server.rows(
        "delete from words where dictionaryEntryId not in (select dictionaryEntryId from "
        "examples)");
    learner.app->kit.appearance.setSystem({.reducedMotion = true, .textScale = 1.25});
    learner.resize({768, 400});
    learner.app->router.go("/quiz");
    QVERIFY(learner.sees("quiz-example-choice-0"));
    const QQuickItem *choices = learner.find("quiz-example-choice-0");
    while (!choices->inherits("QQuickFlickable")) choices = choices->parentItem();
    QTRY_VERIFY(!choices->property("interactive").toBool());  // without scrolling
}

QTEST_MAIN(TestQuizLayout)
#include "test_quiz_layout.moc"
