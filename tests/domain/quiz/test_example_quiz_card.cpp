#include "domain/quiz/example_quiz_card.h"
#include "domain/text/masked_sentence.h"
#include <QtTest>

class TestExampleQuizCard : public QObject {
    Q_OBJECT
private slots:
    void leavesGap_data();
    void leavesGap();
    void selectsDistractors_data();
    void selectsDistractors();
    void usesSentenceWithWord();
};

void TestExampleQuizCard::leavesGap_data() {
    QTest::addColumn<QString>("term");
    QTest::addColumn<QString>("sentence");
    QTest::addColumn<QString>("masked");
    QTest::newRow("whole term") << "猫" << "猫と猫。" << "____と____。";
    QTest::newRow("inflected") << "食べる" << "昨日寿司を食べた。" << "昨日寿司を____た。";
    QTest::newRow("down to the stem") << "美しい" << "美人" << "____人";
    QTest::newRow("not at the start of another word")
        << "着る" << "鏡の前で着物を着てみた。" << "鏡の前で着物を____てみた。";
    QTest::newRow("not at the end of another word")
        << "書く" << "履歴書に詳しく書いた。" << "履歴書に詳しく____いた。";
    QTest::newRow("not in a katakana word") << "パン" << "フライパンでパンを焼く。"
                                            << "フライパンで____を焼く。";
    QTest::newRow("beside another word") << "勉強" << "毎晩二時間勉強する。"
                                         << "毎晩二時間____する。";
    QTest::newRow("kana only") << "たべる" << "たべた。" << "たべた。";
    QTest::newRow("kana as it stands") << "たべる" << "たべる。" << "____。";
    QTest::newRow("kanji at the end") << "お茶" << "お冷" << "お冷";
    QTest::newRow("stem without kanji") << "ビルる" << "ビル" << "ビル";
    QTest::newRow("not in it") << "食べる" << "飲む" << "飲む";
    QTest::newRow("no term") << "" << "飲む" << "飲む";
    QTest::newRow("no sentence") << "食べる" << "" << "";
}

void TestExampleQuizCard::leavesGap() {
    QFETCH(QString, term);
    QFETCH(QString, sentence);
    QTEST(maskSentence(sentence, findMaskTarget(sentence, term)), "masked");
}

static ExampleChoice word(
    const QString &term, std::optional<QString> category = {}, std::optional<int> level = {}) {
    const QString id = term + category.value_or("") + QString::number(level.value_or(0));
    return {.id = id, .term = term, .semanticCategory = category, .jlptLevel = level};
}
static ExampleChoice meaning(const QString &text, ExampleChoice word) {
    word.meaning = text;
    return word;
}
static const ExampleChoice cat = meaning("cat; kitty", word("猫", "animal", 5));

void TestExampleQuizCard::selectsDistractors_data() {
    QTest::addColumn<QList<ExampleChoice>>("pool");
    QTest::addColumn<QString>("chosen");  // sorted terms; empty if there is no card
    QTest::newRow("of the same level")
        << QList{word("家", {}, 5), word("水", {}, 4), word("山", "thing", 5)} << "家山";
    QTest::newRow("of any level") << QList{word("家", {}, 5), word("水", {}, 4)} << "家水";
    QTest::newRow("one term of the same level")
        << QList{word("家", {}, 5), word("家", "thing", 5), word("水")} << "家水";
    QTest::newRow("not of the same category")
        << QList{word("犬", "animal", 5), word("水"), word("山")} << "山水";
    QTest::newRow("not of the same meaning")
        << QList{meaning("puss, Cat", word("ニャンコ")), meaning("catfish", word("鯰")), word("山")}
        << "山鯰";
    QTest::newRow("too few of another category")
        << QList{word("犬", "animal", 5), word("水")} << "";
    QTest::newRow("the answer again") << QList{cat, word("猫", "thing"), word("水")} << "";
    QTest::newRow("twice the same term") << QList{word("水", "a"), word("水", "b")} << "";
    QTest::newRow("an empty term") << QList{word("水"), word("")} << "";
    QTest::newRow("nothing") << QList<ExampleChoice>() << "";
}

void TestExampleQuizCard::selectsDistractors() {
    QFETCH(QList<ExampleChoice>, pool);
    QFETCH(QString, chosen);
    for (quint32 seed = 0; seed < 20; ++seed) {
        QRandomGenerator random(seed);
        const auto card =
            buildExampleCard(cat, {{.id = "1", .sentence = "猫がいる。"}}, pool, random);
        QCOMPARE(card.has_value(), !chosen.isEmpty());
        if (!card) continue;
        QString terms;
        for (const ExampleChoice &each : card->distractors) terms += each.term;
        std::ranges::sort(terms);
        std::ranges::sort(chosen);
        QCOMPARE(terms, chosen);
        QCOMPARE(card->choices.size(), 3);
        for (const ExampleChoice &each : card->distractors + QList{cat})
            QVERIFY(card->choices.contains(each));
    }
}

void TestExampleQuizCard::usesSentenceWithWord() {
    const ExampleChoice eat = word("食べる");
    const QList pool{word("水"), word("山")};
    const ExampleSentence past{.id = "1", .sentence = "食べた。"},
        other{.id = "2", .sentence = "飲んだ。"};
    const ExampleSentence present{.id = "3", .sentence = "食べる。"};
    QSet<QString> targets, positions;
    QRandomGenerator random(1);
    for (int i = 0; i < 50; ++i) {
        const auto card = buildExampleCard(eat, {past, other, present}, pool, random);
        QVERIFY(card && card->example != other);
        targets += card->example.id + card->maskTarget;
        positions += QString::number(card->choices.indexOf(eat));
    }
    QCOMPARE(targets, QSet<QString>({"1食べ", "3食べる"}));
    QCOMPARE(positions.size(), 3);
    QVERIFY(!buildExampleCard(eat, {other}, pool, random));
}

QTEST_GUILESS_MAIN(TestExampleQuizCard)
#include "test_example_quiz_card.moc"
