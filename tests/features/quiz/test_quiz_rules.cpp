/*
 * Builds quiz session states by hand, changes them and compares what the quiz functions derive:
 * the activity, the position in the day, restored answers, statistics, card kinds and the context
 * for the assistant. Small helpers make the cards, and many table rows carry a function that edits
 * the state, which the test method creates anew for the row and then passes to that function. Qt
 * Test runs a slot ending in _data before the slot of the same name, so the columns declared there
 * must match the names and types fetched later. Because the Q_OBJECT class lives in a source file,
 * the moc output is included at the end.
 */
#include "features/quiz/quiz_ask_ai.h"
#include "features/quiz/quiz_deck.h"
#include "features/quiz/quiz_moves.h"
#include <QtTest>

/// Functions on the state of a quiz, without server and UI.
class TestQuizRules : public QObject {
    Q_OBJECT
private slots:
    void knowsWhatANewSessionInterrupts_data();
    void knowsWhatANewSessionInterrupts();
    void computesPosition_data();
    void computesPosition();
    void keepsAnswers();
    void addsSessionToDay();
    void datesRestOnNewDay_data();
    void datesRestOnNewDay();
    void selectsSuitableCardKind();
    void keepsSharesOfKinds();
    void showsNewWordsFirst();
    void keepsKindOfSeenCard();
    void providesContextForAssistant_data();
    void providesContextForAssistant();
    void summarizesDayForAssistant();
};

// The term doubles as the id, so tests can look cards up by it. A review count of 1 makes the word
// count as known; tests that need a new word replace its progress with an empty one.
static QuizCard word(const QString &term) {
    return {
        .dueCard = {{.reviewCount = 1}, {.id = term, .meaning = "m", .reading = "r", .term = term}},
        .cardType = QuizCardKind::Word};
}
static QuizCard writing(const QString &term) {
    QuizCard card = word(term);
    card.cardType = QuizCardKind::Writing;
    return card;
}
// The right choice is the term itself and the wrong one is 犬, so a test answers correctly by
// selecting the term. The choices list the wrong one first, and the term is also the part of the
// sentence to be masked.
static QuizCard example(const QString &term) {
    QuizCard card = word(term);
    const ExampleChoice answer{.id = term, .term = term},
        wrong{.id = "x", .term = "犬", .reading = "いぬ"};
    card.cardType = QuizCardKind::Example;
    card.quiz = {answer, {.id = "1", .sentence = term + "がいる。", .meaning = "There is one."},
        {wrong}, {wrong, answer}, term};
    return card;
}
// A card answered earlier in the day. An empty type stands for a card of unknown kind, an empty
// snapshot for one whose answer was not kept. The id "old" tells it apart from the cards of the
// session.
static QuizHistoryCardResponse earlier(
    std::optional<QString> type, int quality, std::optional<ReviewSnapshot> snapshot = {}) {
    return {type, quality, snapshot, {.id = "old", .reading = "r", .term = "前"}};
}

using Edit = std::function<void(QuizSessionState &)>;
// Lets QTest store and fetch an Edit as a column value. It has to stand at namespace scope, before
// the first addColumn<Edit>.
Q_DECLARE_METATYPE(Edit)

void TestQuizRules::knowsWhatANewSessionInterrupts_data() {
    QTest::addColumn<Edit>("edit");
    QTest::addColumn<QuizActivity>("activity");
    const Edit rated = [](auto &s) { s.ratings[0] = Rating::Good; };
    QTest::newRow("nothing answered") << Edit([](auto &) {}) << QuizActivity::None;
    QTest::newRow("turned") << Edit([](auto &s) { s.revealed = true; }) << QuizActivity::Reading;
    QTest::newRow("rated, to be changed") << Edit([=](auto &s) {
        rated(s);
        s.revealed = true;
        s.editableWordIndex = 0;
    }) << QuizActivity::Correcting;
    // The new card is untouched here, so the rating left behind is what separates this row from
    // "nothing answered".
    QTest::newRow("next card") << Edit([=](auto &s) {
        rated(s);
        leaveCard(s);
    }) << QuizActivity::BetweenCards;
    QTest::newRow("chosen") << Edit([=](auto &s) {
        rated(s);
        leaveCard(s);
        s.revealed = true;
        s.selectedTerm = "犬";
    }) << QuizActivity::Answering;
    // The same steps as in the row above plus a step back, which changes the result from Answering
    // to LookingBack although a choice was made on the card just left.
    QTest::newRow("back from there") << Edit([=](auto &s) {
        rated(s);
        leaveCard(s);
        s.revealed = true;
        s.selectedTerm = "犬";
        stepBack(s);
    }) << QuizActivity::LookingBack;
    // At the first card a step back leads to the earlier cards of the day, so this row relies on
    // the prior card that the test method adds.
    QTest::newRow("yesterday's card") << Edit(stepBack) << QuizActivity::LookingBack;
    // An empty snapshot is enough: the presence of a verdict counts, not its content.
    QTest::newRow("written") << Edit([](auto &s) {
        s.index = 2;
        s.writingVerdict = WritingSnapshot();
    }) << QuizActivity::Answering;
    // Index 2 is the last of the three cards, and leaving it is expected to start saving. The
    // report row then clears the committing flag, after which there is nothing left to interrupt.
    const Edit last = [=](auto &s) {
        s.index = 2;
        leaveCard(s);
    };
    QTest::newRow("last card") << last << QuizActivity::Saving;
    QTest::newRow("report") << Edit([=](auto &s) {
        rated(s);
        last(s);
        s.committing = false;
    }) << QuizActivity::None;
}

void TestQuizRules::knowsWhatANewSessionInterrupts() {
    QFETCH(Edit, edit);
    QuizSessionState state{.cards = {word("日"), example("猫"), writing("木")},
        .day = {.priorCards = {earlier("word", 3)}}};
    edit(state);
    QTEST(state.activity(), "activity");
}

void TestQuizRules::computesPosition_data() {
    QTest::addColumn<Edit>("edit");
    // b canGoBack, f canGoForward, a canAskAi, t isTimed, c answeredCorrectly, w
    // canCorrectWordRating
    QTest::addColumn<QString>("holds");
    QTest::addColumn<int>("place");  // position in the day
    // In the session the place is doneToday + index + 1: with 3 done, the first card is at 3 + 0 +
    // 1 = 4 and the example at 5. While an earlier card is viewed, it is that card's index + 1.
    // Clearing the earlier cards leaves the 4 unchanged, so the number does not come from their
    // count.
    const Edit none = [](auto &) {}, withoutCards = [](auto &s) {
        s.cards.clear();
        s.day.doneToday = 0;
    };
    // Moves to the given card first and then applies the further edit, if there is one.
    const auto at = [](
                        int index, Edit more = [](auto &) {}) {
        return Edit([=](QuizSessionState &s) {
            s.index = index;
            more(s);
        });
    };
    QTest::newRow("first card") << none << "bt-" << 4;
    QTest::newRow("no limit") << Edit([](auto &s) { s.timeLimitSeconds = 0; }) << "b-" << 4;
    QTest::newRow("nothing before") << Edit([](auto &s) { s.day.priorCards.clear(); }) << "t-" << 4;
    QTest::newRow("the oldest card")
        << Edit([](auto &s) { s.viewingPriorIndex = 0; }) << "fa-" << 1;
    QTest::newRow("the newest of the earlier ones")
        << Edit([](auto &s) { s.viewingPriorIndex = 1; }) << "bfa-" << 2;
    // While the rating can still be changed there is no way forward; without editableWordIndex, as
    // in the next row, the same rated card allows it.
    QTest::newRow("rated, to be changed") << Edit([](auto &s) {
        s.ratings[0] = Rating::Good;
        s.editableWordIndex = 0;
    }) << "baw-" << 4;
    QTest::newRow("rated and left")
        << Edit([](auto &s) { s.ratings[0] = Rating::Good; }) << "bfa-" << 4;
    QTest::newRow("example") << at(1) << "bt-" << 5;
    QTest::newRow("example, right") << at(1, [](auto &s) {
        s.revealed = true;
        s.selectedTerm = "猫";
    }) << "bac-" << 5;
    QTest::newRow("example, wrong") << at(1, [](auto &s) {
        s.revealed = true;
        s.selectedTerm = "犬";
    }) << "ba-" << 5;
    // Handwriting has no time limit even though the state sets 10 seconds.
    QTest::newRow("writing takes its time") << at(2) << "b-" << 6;
    QTest::newRow("writing, read")
        << at(2, [](auto &s) { s.writingVerdict = WritingSnapshot(); }) << "ba-" << 6;
    // Index 3 lies behind the last card. The place stays at 6, that of the last card, instead of
    // going on to 7.
    QTest::newRow("report") << at(3) << "ba-" << 6;
    QTest::newRow("no cards") << withoutCards << "ba-" << 1;
}

void TestQuizRules::computesPosition() {
    QFETCH(Edit, edit);
    QuizSessionState state{.cards = {word("日"), example("猫"), writing("木")},
        .day = {.priorCards = {earlier("word", 3), earlier("word", 1)}, .doneToday = 3},
        .timeLimitSeconds = 10};
    edit(state);
    QString holds;
    // The letters are joined in this order, so a row must list its letters in the same order:
    // "baw-" can match, "bwa-" cannot.
    const std::pair<QChar, bool> facts[] = {{'b', state.canGoBack()}, {'f', state.canGoForward()},
        {'a', state.canAskAi()}, {'t', state.isTimed()}, {'c', state.answeredCorrectly()},
        {'w', state.canCorrectWordRating()}};
    for (const auto &[name, fact] : facts)
        if (fact) holds += name;
    QTEST(holds + "-", "holds");
    QTEST(state.dayPosition(), "place");
}

void TestQuizRules::keepsAnswers() {
    QuizSessionState state{
        .cards = {example("猫"), writing("木")}, .day = {.priorCards = {earlier("word", 3)}}};
    // Goes one card back and returns. The card visited must not show the choice or verdict of the
    // one just left, and the callers check that these are there again after the return.
    const auto lookBack = [&] {
        stepBack(state);
        QVERIFY(!state.selectedTerm && !state.writingVerdict);
        stepForward(state);
    };
    lookBack();
    QVERIFY(!state.revealed);
    state.revealed = true;
    state.selectedTerm = "犬";
    lookBack();
    QVERIFY(state.revealed && state.selectedTerm == "犬");

    // From the second card a step back leads to a card of this session, not to an earlier one of
    // the day, so this covers the other path with a handwriting verdict.
    state.ratings[0] = Rating::Again;
    leaveCard(state);
    state.writingVerdict = {"木", false, "本"};
    lookBack();
    QCOMPARE(state.writingVerdict, (WritingSnapshot{"木", false, "本"}));
}

void TestQuizRules::addsSessionToDay() {
    QuizSessionState state{.cards = {word("a"), word("b"), word("c")},
        .day = {.todayStats = DailyStatsResponse{.againCount = 1,
                    .goodCount = 1,
                    .masteredInSessionCount = 1,
                    .newCount = 1,
                    .reviewCount = 1}}};
    // With empty progress this is the one new card of the session, so newCount is 1 + 1 = 2. The
    // other two are reviews, which gives 1 + 2 = 3. Ratings and mastered cards are added to the
    // day's numbers in the same way, such as again 1 + 1 = 2.
    state.cards[0].dueCard.progress = {};
    // reset, but not new
    state.cards[1].dueCard.progress = {.cardState = 0, .reviewCount = 2};
    state.cards[2].dueCard.progress = {.cardState = 2, .reviewCount = 5};
    state.ratings = {{0, Rating::Again}, {1, Rating::Easy}, {2, Rating::Hard}};
    state.masteredCount = 1;
    QCOMPARE(state.report(),
        (QuizSessionReportStats{.reviewCount = 3,
            .newCount = 2,
            .againCount = 2,
            .hardCount = 1,
            .goodCount = 1,
            .easyCount = 1,
            .masteredInSessionCount = 2}));
}

void TestQuizRules::datesRestOnNewDay_data() {
    QTest::addColumn<QString>("startedOn");  // by the device's clock
    QTest::addColumn<QString>("today");
    QTest::addColumn<QString>("day");  // the server was on the 10th at the start
    // One day passes on the device in all three rows. Added to the server's 10th this gives the
    // 11th, also when the device is a day ahead. In the last row the device itself has just
    // reached the 10th, and the result must not run ahead of that.
    QTest::newRow("next day") << "2026-07-10" << "2026-07-11" << "2026-07-11";
    QTest::newRow("clock a day ahead") << "2026-07-11" << "2026-07-12" << "2026-07-11";
    QTest::newRow("clock some minutes behind") << "2026-07-09" << "2026-07-10" << "2026-07-10";
}

void TestQuizRules::datesRestOnNewDay() {
    QFETCH(const QString, startedOn);
    QFETCH(const QString, today);
    QTEST(restOn(today, {.day = {.startedOn = startedOn, .studyDate = "2026-07-10"}}).day.studyDate,
        "day");
}

void TestQuizRules::selectsSuitableCardKind() {
    QuizCardParts parts{.due = {word("猫").dueCard, word("かな").dueCard, word("犬").dueCard},
        .shares = {.writing = 100}};
    QRandomGenerator random(1);
    QList<QuizCard> cards = makeQuizCards(parts, random);
    QCOMPARE(cards[0].cardType, QuizCardKind::Writing);
    QCOMPARE(cards[1].cardType, QuizCardKind::Word);  // kana aren't used for handwriting
    QCOMPARE(cards[2].dueCard, parts.due[2]);

    // Examples are found by dictionary entry id, hence the "e" keys. The sentence for 犬 lacks the
    // word, so there is nothing to mask and the card falls back to Word, but it still carries the
    // example.
    parts.shares = {.example = 100};
    for (DueCard &card : parts.due) card.word.dictionaryEntryId = "e" + card.word.term;
    parts.examples = {{"e猫", {{.id = "1", .sentence = "猫がいる。"}}},
        {"e犬", {{.id = "2", .sentence = "何もない。"}}}};
    parts.distractors = {{.id = "1", .term = "木"}, {.id = "2", .term = "本"}};
    cards = makeQuizCards(parts, random);
    QCOMPARE(cards[0].quiz->maskTarget, "猫");
    QCOMPARE(cards[2].cardType, QuizCardKind::Word);  // no example contains it
    QCOMPARE(cards[2].examples.size(), 1);
    // Without distractors there are no wrong choices to offer, so even 猫 with its suitable
    // sentence becomes a Word card.
    parts.distractors.clear();
    QCOMPARE(makeQuizCards(parts, random)[0].cardType, QuizCardKind::Word);
}

/// A third of the words has an example, and another third no kanji.
void TestQuizRules::keepsSharesOfKinds() {
    QuizCardParts parts{.shares = {.example = 30, .writing = 30},
        .distractors = {{.id = "1", .term = "木"}, {.id = "2", .term = "本"}}};
    // Gives ten words each of kana, kanji with an example and kanji without. A share of 30 percent
    // is 9 cards, and just ten words suit an example. Handwriting also fits those ten, so it may
    // take at most one of them, or the example share would fall short.
    for (int i = 0; i < 30; ++i) {
        const QString term = i % 3 ? QString(QChar(u'一' + i)) : QString(QChar(u'あ' + i));
        parts.due += word(term).dueCard;
        parts.due.last().word.dictionaryEntryId = term;
        if (i % 3 == 1) parts.examples[term] = {{.id = term, .sentence = term + "。"}};
    }
    // The random choice may change which word gets which kind, but not how many cards there are of
    // a kind.
    for (quint32 seed = 0; seed < 20; ++seed) {
        QRandomGenerator random(seed);
        QMap<QuizCardKind, int> kinds;
        for (const QuizCard &card : makeQuizCards(parts, random)) ++kinds[card.cardType];
        QCOMPARE(kinds, previewCardMix(30, parts.shares));
    }
}

void TestQuizRules::showsNewWordsFirst() {
    QuizCardParts parts{.shares = {.writing = 50}};
    for (const char *term : {"木", "火", "水", "土"}) parts.due += word(term).dueCard;
    // Empty progress makes the first two words new. Half of four cards are to be written, and
    // those two go to the known words. With a share of 100 the new words are written as well, so
    // being new gives preference, not an exemption.
    parts.due[0].progress = parts.due[1].progress = {};
    const auto asked = [&] {
        QRandomGenerator random(1);
        QStringList kinds;
        for (const QuizCard &card : makeQuizCards(parts, random)) kinds += wireName(card.cardType);
        return kinds;
    };
    QCOMPARE(asked(), QStringList({"word", "word", "writing", "writing"}));
    parts.shares = {.writing = 100};
    QCOMPARE(asked().count("writing"), 4);
}

void TestQuizRules::keepsKindOfSeenCard() {
    // The seen card is one already shown as handwriting. It keeps that kind even when it is the
    // sole card due, where 30 percent would be less than one card. With four due, 30 percent is
    // 1.2, so one card is written, and the seen one takes that place.
    QuizCardParts parts{.shares = {.writing = 30}, .seen = writing("木")};
    const auto asked = [&] {
        QRandomGenerator random(1);
        QStringList kinds;
        for (const QuizCard &card : makeQuizCards(parts, random)) kinds += wireName(card.cardType);
        return kinds;
    };
    parts.due = {word("木").dueCard};
    QCOMPARE(asked(), QStringList("writing"));
    for (const char *term : {"火", "水", "土"}) parts.due += word(term).dueCard;
    // the number of each type is unchanged
    QCOMPARE(asked(), QStringList({"writing", "word", "word", "word"}));
    parts.shares = {};
    QCOMPARE(asked().first(), "word");  // handwriting was disabled
}

void TestQuizRules::providesContextForAssistant_data() {
    QTest::addColumn<Edit>("edit");
    // 0 stands for no rating.
    QTest::addColumn<int>("rating");
    // A plus or minus for right or wrong, followed by the response, or "none" if there is no
    // answer at all. A bare "-" is a wrong answer with an empty response.
    QTest::addColumn<QString>("answer");
    QTest::addColumn<int>("snapshot");  // index in `QuizCardSnapshot`
    const auto prior = [](QuizHistoryCardResponse card) {
        return Edit([=](QuizSessionState &s) {
            s.day.priorCards = {card};
            s.viewingPriorIndex = 0;
        });
    };
    // No chosen term is set, so the rows using this expect a bare "-".
    const ReviewSnapshot missed{
        .example = ExampleSnapshot{
            .answer = "猫", .choices = {"犬", "猫"}, .maskTarget = "猫", .sentence = "猫"}};
    const ReviewSnapshot written{
        .writing = WritingSnapshot{.answer = "木", .correct = true, .recognized = "木"}};
    QTest::newRow("word") << Edit([](auto &) {}) << 0 << "none" << 0;
    QTest::newRow("rated word") << Edit([](auto &s) { s.ratings[0] = Rating::Good; }) << 3 << "none"
                                << 0;
    QTest::newRow("wrong choice") << Edit([](auto &s) {
        s.index = 1;
        s.selectedTerm = "犬";
    }) << 0 << "-犬" << 2;
    // The answer comes from the stored answers here, since nothing is selected on the card.
    QTest::newRow("choice of before") << Edit([=](auto &s) {
        s.index = 1;
        s.ratings[1] = Rating::Again;
        s.answers[1] = missed;
    }) << 1 << "-" << 2;
    QTest::newRow("nothing recognized") << Edit([](auto &s) {
        s.index = 2;
        s.writingVerdict = WritingSnapshot();
    }) << 0 << "-" << 1;
    QTest::newRow("earlier example") << prior(earlier("example", 1, missed)) << 1 << "-" << 2;
    QTest::newRow("earlier writing") << prior(earlier("writing", 4, written)) << 4 << "+木" << 1;
    // Without a snapshot the card cannot be described as an example, so a different alternative is
    // expected than for the kept one; an unknown kind has yet another.
    QTest::newRow("earlier example, not kept") << prior(earlier("example", 2)) << 2 << "none" << 3;
    QTest::newRow("earlier card of an unknown kind") << prior(earlier({}, 2)) << 2 << "none" << 4;
}

void TestQuizRules::providesContextForAssistant() {
    QFETCH(Edit, edit);
    QuizSessionState state{
        .cards = {word("日"), example("猫"), writing("木")}, .day = {.studyDate = "2026-07-01"}};
    edit(state);
    const auto scope = buildQuizAskAiScope(state);
    QCOMPARE(scope->studyDate, "2026-07-01");
    QCOMPARE(scope->wordId, state.currentPrior() ? "old" : state.current()->dueCard.word.id);
    QCOMPARE(scope->attempted, state.canAskAi());
    QTEST(scope->rating.value_or(0), "rating");
    QTEST(scope->answer ? (scope->answer->correct ? "+" : "-") + scope->answer->response : "none",
        "answer");
    QTEST(int(scope->snapshot->index()), "snapshot");
    // For an earlier card there is no session card to ask, so 犬 has to come from the kept choices,
    // leaving out the answer 猫.
    if (const auto *shown = std::get_if<ExampleCardSnapshot>(&*scope->snapshot))
        QCOMPARE(shown->distractors.first().term, "犬");
}

void TestQuizRules::summarizesDayForAssistant() {
    QVERIFY(!buildQuizAskAiScope({}));  // a day without cards
    QuizSessionState state{.day = {.priorCards = {earlier("word", 1)}, .dailyGoalReached = true}};
    QCOMPARE(buildQuizAskAiScope(state)->summary->total, 1);
    state.cards = {word("日"), writing("木")};
    // Index 2 is behind both cards, so the session is finished. The total is one earlier card plus
    // two of the session, 3. The word rated Good is the correct one, and the misread handwriting
    // is a miss whose response is the recognized 本.
    state.index = 2;
    state.ratings = {{0, Rating::Good}, {1, Rating::Hard}};
    state.answers = {{1, {.writing = WritingSnapshot{.answer = "木", .recognized = "本"}}}};
    const auto summary = *buildQuizAskAiScope(state)->summary;
    QCOMPARE(summary.total, 3);
    QCOMPARE(summary.correct, 1);
    QCOMPARE(summary.misses[1].response, "本");
    QCOMPARE(summary.outcomeCounts, (std::array{0, 1, 2, 0}));
    // Replaces the whole state. With the goal reached but no cards there is a scope without a
    // summary, whereas the empty state at the start yields no scope.
    state = {.day = {.dailyGoalReached = true}};
    QVERIFY(!buildQuizAskAiScope(state)->summary);
}

QTEST_GUILESS_MAIN(TestQuizRules)
#include "test_quiz_rules.moc"
