#include "features/quiz/quiz_session_state.h"
#include <QtTest>

class TestListenReplay : public QObject {
    Q_OBJECT
private slots:
    void replaysWholeDay();
};

/// The text to be read, such as "word" or "word: sentence".
static QStringList linesOf(const ListenReplay &replay) {
    QStringList lines;
    for (const ListenCard &card : replay.cards)
        lines += card.word.term + (card.example ? ": " + card.example->sentence : QString());
    return lines;
}

void TestListenReplay::replaysWholeDay() {
    const auto before = [](const char *term, std::optional<ExampleSnapshot> example) {
        return QuizHistoryCardResponse{
            .snapshot = ReviewSnapshot{.example = example}, .word = {.term = term}};
    };
    const auto now = [](const char *term) { return QuizCard{.dueCard = {.word = {.term = term}}}; };
    QuizSessionState day;
    day.day.priorCards = {before("一", {}), before("二", ExampleSnapshot{.sentence = "二だ。"}),
        before("三", ExampleSnapshot{.sentence = "  "})};
    day.cards = {now("四"), now("五"), now("六")};
    day.cards[0].examples = {{.sentence = "四だ。"}, {.sentence = "四か。"}};
    day.cards[1].quiz = ExampleQuizCard{.example = {.sentence = "五だ。"}};

    day.index = 2;
    QCOMPARE(day.listenReplay().length(), 0);
    day.index = 3;
    QCOMPARE(linesOf(day.listenReplay()),
        QStringList({"一", "二: 二だ。", "三", "四: 四だ。", "五: 五だ。", "六"}));
    QCOMPARE(day.listenReplay().cards[1].example->id, "quiz-history-1");
    day.cards.clear();
    day.index = 0;
    day.day.dailyGoalReached = true;
    QCOMPARE(linesOf(day.listenReplay()), QStringList({"一", "二: 二だ。", "三"}));
}

QTEST_GUILESS_MAIN(TestListenReplay)
#include "test_listen_replay.moc"
