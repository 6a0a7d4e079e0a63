#include "domain/game_ocr/filled_page.h"
#include "domain/game_ocr/text_change_detector.h"
#include <QtTest>

class TestFilledPage : public QObject {
    Q_OBJECT
private slots:
    void findsNewSentences_data();
    void findsNewSentences();
};

void TestFilledPage::findsNewSentences_data() {
    QTest::addColumn<QString>("readings");  // one after the other
    QTest::addColumn<QString>("sentences");
    const auto row = [](const char *name, const char *readings, const char *sentences) {
        QTest::newRow(name) << QString(readings) << QString(sentences);
    };
    row("a page", "駅前で電車を待っていた。/駅前で電車を待っていた。\n雨が降り始めた。",
        "駅前で電車を待っていた。/雨が降り始めた。");
    row("without its last marks at first",
        "「昨日、誰かが置いていったんです/「昨日、誰かが置いていったんです」/"
        "「昨日、誰かが置いていったんです」\n彼女は傘を見た。",
        "「昨日、誰かが置いていったんです/彼女は傘を見た。");
    row("a short sentence", "「元気だった/「元気だった？」/「元気だった？」\n彼は笑った。",
        "「元気だった/彼は笑った。");
    row("dots", "「どうして今ごろ…/「どうして今ごろ……」/「どうして今ごろ……」\n声がふるえた。",
        "「どうして今ごろ…/声がふるえた。");
    row("letter by letter",
        "夜の学校は静かだった。/夜の学校は静かだった。\n廊下に足/"
        "夜の学校は静かだった。\n廊下に足音がひびいた。",
        "夜の学校は静かだった。/廊下に足/廊下に足音がひびいた。");
    row("other lines", "そうだね。/行こうか、学校へ。/そうだね。でも遅いよ。",
        "そうだね。/行こうか、学校へ。/そうだね。でも遅いよ。");
}

void TestFilledPage::findsNewSentences() {
    QFETCH(const QString, readings);
    FilledPage page;
    TextChangeDetector news;
    QStringList sentences;
    for (const QString &text : readings.split('/'))
        for (int times = 0; times < 2; ++times)
            if (news.isNew(text)) sentences += page.newIn(text, news.isSameLineAgain());
    QTEST(sentences.join('/'), "sentences");
}

QTEST_APPLESS_MAIN(TestFilledPage)
#include "test_filled_page.moc"
