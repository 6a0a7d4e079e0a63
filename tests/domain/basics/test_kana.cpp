#include "domain/basics/kana_quiz.h"
#include "domain/text/romaji_kana.h"
#include <QFile>
#include <QtTest>

class TestKana : public QObject {
    Q_OBJECT
private slots:
    void tablesContainAllKana();
    void drawingsExist();
    void everyQuestionHasOneAnswer_data();
    void everyQuestionHasOneAnswer();
    void asksConfusablesBothWays();
    void hintsProduceTheirKana();
};

static QString textsOf(const QList<Kana> &kana) {
    QString texts;
    for (const Kana &each : kana) texts += each.text + (each.text.isEmpty() ? "-" : "");
    return texts;
}

static Kana kana(const QString &text) {
    for (const auto script : {KanaScript::hiragana, KanaScript::katakana})
        for (const Kana &each : KanaTable::of(script).all())
            if (each.text == text) return each;
    return {};
}

void TestKana::tablesContainAllKana() {
    const KanaTable &hiragana = KanaTable::of(KanaScript::hiragana),
                    &katakana = KanaTable::of(KanaScript::katakana);
    QCOMPARE(hiragana.all().size(), 104);
    QCOMPARE(katakana.all().size(), 128);
    QCOMPARE(textsOf(katakana.seion.cells).mid(35), "ヤ-ユ-ヨラリルレロワ---ヲン----");
    QCOMPARE(textsOf(katakana.extensions.cells).right(6), "デュイェ--");
    QCOMPARE(textsOf(hiragana.extensions.cells), "");
    QCOMPARE(kana("ヂ").romaji, "ji");
    QCOMPARE(kana("ヴァ").hangul, "바");
    QCOMPARE(textsOf(confusablePartners(kana("メ"))), "ノヌ");
    QCOMPARE(textsOf(confusablePartners(kana("め"))), "");
}

void TestKana::drawingsExist() {
    int drawn = 0;
    for (const auto script : {KanaScript::hiragana, KanaScript::katakana})
        for (const Kana &each : KanaTable::of(script).all()) {
            if (each.strokes.isEmpty()) continue;
            ++drawn;
            QVERIFY2(QFile::exists(":/" + each.strokes + ".svg"), qPrintable(each.text));
        }
    QCOMPARE(drawn, 92);
    QVERIFY(kana("が").strokes.isEmpty());
    QCOMPARE(kana("デ").advice, "de");
}

void TestKana::everyQuestionHasOneAnswer_data() {
    QTest::addColumn<QString>("scope");
    for (const char *scope : {"hiragana", "katakana", "confusables"}) QTest::newRow(scope) << scope;
}

/// In both languages, since the learner may switch between them.
void TestKana::everyQuestionHasOneAnswer() {
    QFETCH(QString, scope);
    for (quint32 seed = 0; seed < 50; ++seed) {
        QRandomGenerator random(seed);
        const auto questions = buildKanaQuiz(*kanaQuizScopeFromParam(scope), random);
        QCOMPARE(questions.size(), 20);
        for (int i = 0; i < 20; ++i) {
            const auto &[asked, asksReading, choices, keys] = questions[i];
            QCOMPARE(asksReading, i % 2 == 0);
            QCOMPARE(choices.count(asked), 1);
            QSet<QString> romaji, hangul;
            for (const Kana &choice : choices) romaji += choice.romaji, hangul += choice.hangul;
            QCOMPARE(romaji.size(), 4);
            QCOMPARE(hangul.size(), 4);
            for (const Kana &partner : confusablePartners(asked))
                QVERIFY(choices.contains(partner));
        }
    }
}

void TestKana::asksConfusablesBothWays() {
    QRandomGenerator random(1);
    const auto questions = buildKanaQuiz(KanaQuizScope::confusables, random);
    for (int i = 0; i < 7; ++i) {
        QCOMPARE(questions[i + 13].kana, questions[i].kana);
        QVERIFY(questions[i + 13].asksReading != questions[i].asksReading);
    }
}

void TestKana::hintsProduceTheirKana() {
    QSet<QString> asked;
    for (quint32 seed = 0; seed < 100; ++seed) {
        QRandomGenerator random(seed);
        for (const auto &question : buildRomajiInputQuiz(random)) {
            QString field;
            for (const QChar key : question.keys) field = typedToKana(field + key);
            QCOMPARE(flushPendingKana(field), question.kana.text);
            asked += question.kana.text;
        }
    }
    QCOMPARE(asked.size(), 104);
}

QTEST_APPLESS_MAIN(TestKana)
#include "test_kana.moc"
