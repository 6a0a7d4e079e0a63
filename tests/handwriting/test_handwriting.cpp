#include "everyday_words.h"
#include "handwriting/stroke_recognizer.h"
#include "handwriting/word_reader.h"
#include "pen.h"
#include "result_of.h"
#include <QtTest>

class TestHandwriting : public QObject {
    Q_OBJECT
private slots:
    void recognizesWords_data();
    void recognizesWords();
    void recognizesOtherStrokes_data();
    void recognizesOtherStrokes();
    void neverAcceptsLookAlikes_data();
    void neverAcceptsLookAlikes();
    void recognizesInflectedForms();
    void rejectsScribbles_data();
    void rejectsScribbles();
    void latestRequestDoesNotWait();
    void gradesFirstCandidate();

private:
    QString read(Pen &pen, const QString &text) const {
        return reader_.read(pen.write(text)).value(0);
    }
    const WordReader reader_{QCoreApplication::applicationDirPath() + "/handwriting"};
};

/// Two hundred random words of all levels, excluding everyday words. Selected automatically, so
/// that the recognizer wasn't tuned for them.
static QStringList otherWords() {
    QFile file(QFINDTESTDATA("../devserver/data/words.txt"));
    QStringList words, some;
    if (file.open(QFile::ReadOnly))
        for (const QString &line :
            QString::fromUtf8(file.readAll()).split('\n', Qt::SkipEmptyParts))
            if (const QString word = line.section('|', 0, 0);
                !line.startsWith('#') && !everydayWords.contains(word))
                words += word;
    for (int i = 0; i < 200 && !words.isEmpty(); ++i) some += words[i * words.size() / 200];
    return some;
}

void TestHandwriting::recognizesWords_data() {
    QTest::addColumn<QString>("hand");
    QTest::addColumn<QStringList>("words");
    QTest::addColumn<bool>("downwards");
    const QString asTaught = QCoreApplication::applicationDirPath() + "/handwriting/characters";
    QTest::newRow("everyday words") << asTaught << everydayWords << false;
    QTest::newRow("everyday words, downwards") << asTaught << everydayWords << true;
    QTest::newRow("everyday words, as with a brush")
        << QFINDTESTDATA("handwriting/brush_hand") << everydayWords << false;
    QTest::newRow("other words") << asTaught << otherWords() << false;
}

void TestHandwriting::recognizesWords() {
    QFETCH(QString, hand);
    QFETCH(QStringList, words);
    Pen pen;
    QFETCH(bool, downwards);
    pen.downwards = downwards;
    pen.take(hand);
    int first = 0, amongFive = 0;
    QStringList missed;
    for (const QString &word : words) {
        const QStringList read = reader_.read(pen.write(word));
        first += read.value(0) == word;
        amongFive += read.contains(word);
        if (read.value(0) != word) missed += word + ": " + read.join(' ');
    }
    qInfo("%d of %d at first guess, %d among five", first, int(words.size()), amongFive);
    QVERIFY2(words.size() == 200 && first >= 0.98 * 200, qPrintable(missed.join('\n')));
}

void TestHandwriting::recognizesOtherStrokes_data() {
    QTest::addColumn<QString>("box");
    QTest::newRow("as taught") << "ab adc bc";
    QTest::newRow("one stroke") << "abcda";
    QTest::newRow("one stroke, clockwise") << "adcba";
    QTest::newRow("two strokes") << "abc adc";
    QTest::newRow("four strokes") << "ab ad dc bc";
    QTest::newRow("four strokes, clockwise") << "ad dc cb ba";
    QTest::newRow("upwards and backwards") << "ba adc cb";
}

void TestHandwriting::recognizesOtherStrokes() {
    QFETCH(const QString, box);
    for (const auto &[letter, strokes, low] : {std::tuple("口", "%1", 75.0), {"日", "%1 ef", 125.0},
             {"田", "%1 ef gh", 85.0}, {"中", "%1 mn", 45.0}, {"車", "ij %1 ef kl mn", 60.0}}) {
        const QHash<QChar, InkPoint> corners{{'a', {0, 0}}, {'b', {0, low}}, {'c', {80, low}},
            {'d', {80, 0}}, {'e', {0, low / 2}}, {'f', {80, low / 2}}, {'g', {40, 0}},
            {'h', {40, low}}, {'i', {-10, -20}}, {'j', {90, -20}}, {'k', {-20, low + 20}},
            {'l', {100, low + 20}}, {'m', {40, -40}}, {'n', {40, low + 50}}};
        QList<InkStroke> ink;
        for (const QString &stroke : QString(strokes).arg(box).split(' ')) {
            ink += InkStroke();
            for (const QChar corner : stroke) ink.last().points += corners[corner];
        }
        QCOMPARE(reader_.read(ink).value(0), letter);
    }
}

void TestHandwriting::neverAcceptsLookAlikes_data() {
    QTest::addColumn<QString>("right");
    QTest::addColumn<QString>("wrong");
    QTest::addColumn<double>("unrest");
    const auto row = [](const char *right, const char *wrong, double unrest = 1) {
        QTest::addRow("%s, %s", right, wrong) << right << wrong << unrest;
    };
    row("未", "末"), row("未来", "末来"), row("週末", "週未");
    row("土", "士"), row("土曜日", "士曜日"), row("弁護士", "弁護土");
    row("シャツ", "ツャシ"), row("パン", "パソ"), row("ソース", "ンース");
    row("人", "入"), row("入口", "人口"), row("外国人", "外国入");
    row("犬", "太"), row("大切", "太切"), row("天気", "夫気"), row("失敗", "矢敗"),
        row("牛乳", "午乳"), row("日本", "日木"), row("左右", "左石");
    row("時間", "時問"), row("質問", "質間"), row("休日", "体日"), row("待つ", "持つ"),
        row("今年", "令年"), row("理由", "理田");
    // the same but for the radical
    row("増やす", "憎やす"), row("壊す", "懐す"), row("掘る", "堀る"), row("折る", "析る"),
        row("抜く", "坂く"), row("従う", "徒う"), row("技術", "枝術"), row("会社", "会仕"),
        row("時計", "時訂"), row("料理", "料埋");
    // only distinguished by their width
    row("日", "曰", 0.4), row("毎日", "毎曰", 0.4), row("曰く", "日く", 0.4);
}

/// The written character counts, even if the other one would make the correct word.
void TestHandwriting::neverAcceptsLookAlikes() {
    QFETCH(QString, right);
    QFETCH(QString, wrong);
    QFETCH(double, unrest);
    Pen pen;
    pen.hasty = false;
    pen.unrest = unrest;
    int understood = 0;
    for (int i = 0; i < 10; ++i) {
        const QString likeRight = read(pen, right), likeWrong = read(pen, wrong);
        QVERIFY2(likeRight != wrong && likeWrong != right,
            qPrintable(right + " was read as " + likeRight + ", " + wrong + " as " + likeWrong));
        understood += likeRight == right;
    }
    QVERIFY2(understood >= 9, qPrintable(QString("%1 of 10 were understood").arg(understood)));
}

void TestHandwriting::recognizesInflectedForms() {
    Pen pen;
    pen.hasty = false;
    for (const char *form : {"高くて", "高かった", "食べました", "食べて", "行かない", "飲んで",
             "書いた", "勉強する", "静かな", "来ます", "話した", "美味しくない"})
        QCOMPARE(read(pen, form), form);
}

void TestHandwriting::rejectsScribbles_data() {
    QTest::addColumn<QList<InkStroke>>("ink");
    QTest::addColumn<bool>("fails");
    const InkStroke dot{{{1, 1}}};
    QTest::newRow("nothing") << QList<InkStroke>() << false;
    QTest::newRow("strokes without points") << QList<InkStroke>(3) << false;
    QTest::newRow("a scribble") << QList<InkStroke>(1000, dot) << false;
    QTest::newRow("1001 strokes") << QList<InkStroke>(1001, dot) << true;
    QTest::newRow("50,001 points")
        << QList<InkStroke>{{QList<InkPoint>(50'001, InkPoint{1, 1})}} << true;
    QTest::newRow("far away") << QList<InkStroke>{dot, {{{1'000'001, 0}}}} << true;
    QTest::newRow("nowhere") << QList<InkStroke>{{{{0, qQNaN()}}}} << true;
}

void TestHandwriting::rejectsScribbles() {
    QFETCH(QList<InkStroke>, ink);
    QFETCH(bool, fails);
    StrokeRecognizer recognizer;
    const HandwritingResult result = resultOf(recognizer.recognize(ink));
    QCOMPARE(std::holds_alternative<HandwritingFailed>(result), fails);
    if (!fails) QCOMPARE(std::get<HandwritingCandidates>(result).candidates, QStringList());
}

void TestHandwriting::latestRequestDoesNotWait() {
    StrokeRecognizer recognizer;
    QVERIFY(resultOf(recognizer.isModelReady()));
    QList<InkStroke> scribble;
    for (int i = 0; i < 60; ++i) scribble += {{{i * 10.0, 0}, {i * 10.0 + 30, 50}}};
    const auto older = recognizer.recognize(scribble);
    QCOMPARE(std::get<HandwritingCandidates>(resultOf(recognizer.recognize(Pen().write("花"))))
                 .candidates.value(0),
        "花");
    QVERIFY(!older.settled());
}

void TestHandwriting::gradesFirstCandidate() {
    QVERIFY(gradesAsCorrect("食べる", {" 食べる "}));
    QVERIFY(!gradesAsCorrect("食べる", {"食", "食べる"}));
    QVERIFY(!gradesAsCorrect("", {}));
}

QTEST_GUILESS_MAIN(TestHandwriting)
#include "test_handwriting.moc"
