#include "devserver/server_user.h"
#include <QtTest>

class TestDevserverTexts : public QObject {
    Q_OBJECT
private slots:
    void countsSegmentsInUtf16();
    void segmentsRealTexts();
};

void TestDevserverTexts::countsSegmentsInUtf16() {
    DevServer server;
    ServerUser mina(server);
    const auto answer =
        mina.post("/v1/dictionary/segment", {{"lines", {"。", "😀昨日寿司を食べた"}}}).json();
    QCOMPARE(answer["terms"].size(), 3u);
    QCOMPARE(
        answer["terms"][2], Json({{"base", "食べる"}, {"pos", "動詞"}, {"reading", "たべる"}}));
    QCOMPARE(answer["spans"][2],
        Json({{"end", 9}, {"line", 1}, {"reading", "たべ"}, {"start", 7}, {"term", "食べる"}}));
}

void TestDevserverTexts::segmentsRealTexts() {
    DevServer server;
    ServerUser mina(server);
    QFile file(QFINDTESTDATA("devserver/sentences.txt"));
    QVERIFY(file.open(QFile::ReadOnly));
    QStringList wrong;
    for (const QString &line : QString::fromUtf8(file.readAll()).trimmed().split('\n')) {
        if (line.startsWith('#')) continue;
        const QString text = line.section('|', 0, 0), words = line.section('|', 1);
        const QStringList expected = words.split(' ');
        QStringList found;
        const Json lines = {{"lines", {text.toStdString()}}},
                   terms = mina.post("/v1/dictionary/segment", lines).json()["terms"];
        for (const Json &term : terms) {
            const QString base = QString::fromStdString(term["base"]);
            const bool isRead = expected.value(found.size()).contains('/');
            found += isRead ? base + '/' + QString::fromStdString(term["reading"]) : base;
        }
        if (found != expected) wrong += text + " " + found.join(' ');
    }
    QVERIFY2(wrong.isEmpty(), qPrintable(wrong.join('\n')));
}

QTEST_GUILESS_MAIN(TestDevserverTexts)
#include "test_devserver_texts.moc"
