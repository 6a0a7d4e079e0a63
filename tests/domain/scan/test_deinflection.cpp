#include "domain/scan/deinflection.h"
#include <QtTest>

class TestDeinflection : public QObject {
    Q_OBJECT
private slots:
    void findsDictionaryForm_data();
    void findsDictionaryForm();
    void removesEndings_data();
    void removesEndings();
    void detectsGodanEndings();
};

void TestDeinflection::findsDictionaryForm_data() {
    QTest::addColumn<QString>("verb");
    const auto row = [](const char *term, const char *verb) {
        QTest::newRow(term) << QString(verb);
    };
    row("書いています", "書く");
    row("いった", "行く");
    row("行ってください", "行く");
    row("泳いでください", "泳ぐ");
    row("残した", "残す");
    row("残って", "残る");
    row("きていました", "来る");
    row("した", "する");
    row("読まない", "");
    row("書く", "");
}

void TestDeinflection::findsDictionaryForm() {
    QTEST(verbOfTeForm(QTest::currentDataTag()).value_or(""), "verb");
}

void TestDeinflection::removesEndings_data() {
    QTest::addColumn<QString>("forms");
    const auto row = [](const char *term, const char *forms) {
        QTest::newRow(term) << QString(forms);
    };
    row("食べました",
        "食べました 食べ 食べる 食べい 食べま 食べまる 食べまい 食べまし 食べましる 食べましい "
        "食べます");
    row("書いています",
        "書いています 書く 書いてい 書いている 書いていい 書いてう 書い 書いる 書いい 書う");
    row("見た", "見た 見 見る 見い");
    row("行った", "行った 行く");
    row("いって", "いって 行く");
    row("たべました", "たべました");
    row("読まない", "読まない 読ま 読まる 読まい");
    row("読める", "読める 読む");
    row("お忙しい", "お忙しい 忙しい");
    row("意外と", "意外と 意外");
    row("学生", "学生");
}

void TestDeinflection::removesEndings() {
    QTEST(possibleBaseForms(QTest::currentDataTag()).join(' '), "forms");
}

void TestDeinflection::detectsGodanEndings() {
    QStringList all;
    for (const auto &[ending, te, ta] : godanTeTaEndings()) all += ending + te + ta;
    QCOMPARE(all.join(' '),
        "くいていた ぐいでいだ すしてした つってった ぬんでんだ ぶんでんだ むんでんだ うってった "
        "るってった");
}

QTEST_GUILESS_MAIN(TestDeinflection)
#include "test_deinflection.moc"
