#include "core/japanese.h"
#include "features/ai/choices/ai_preferences.h"
#include "features/assistant/replies/reply_readings.h"
#include "features/assistant/ready_to_ask.h"
#include <QRegularExpression>

class TestReplyReadings : public QObject {
    Q_OBJECT
private slots:
    void readsSentencesAsPeopleDo();
};

/// Everything else in a sentence may be read in any way.
static QRegularExpression patternOf(const QString &text, const QList<ChatReading> &readings) {
    static const QRegularExpression unread("[\\p{sc:Han}々0-9]+");
    const auto plain = [&](qsizetype start, qsizetype end) {
        QStringList parts = kataToHira(text.sliced(start, end - start)).split(unread);
        for (QString &part : parts) part = QRegularExpression::escape(part);
        return parts.join(".+");
    };
    QString pattern;
    qsizetype end = 0;
    for (const ChatReading &reading : readings) {
        pattern += plain(end, reading.start) + reading.reading;
        end = reading.end;
    }
    return QRegularExpression('^' + pattern + plain(end, text.size()) + '$');
}

void TestReplyReadings::readsSentencesAsPeopleDo() {
    DevServer server;
    Learner learner(server, Demo);
    readyToAsk(learner);
    (void)learner.app->session->service<AiPreferences>().furigana.set(true);
    ReplyReadings readings(*learner.app->session);
    QFile file(QFINDTESTDATA("features/assistant/replies/sentences.txt"));
    QVERIFY(file.open(QFile::ReadOnly));
    QStringList wrong;
    for (const QString &line : QString::fromUtf8(file.readAll()).trimmed().split('\n')) {
        if (line.startsWith('#')) continue;
        const QString text = line.section('|', 0, 0), said = line.section('|', 1);
        const auto found = resultOf(readings.of(text));
        if (found.isEmpty() || !patternOf(text, found).match(said).hasMatch())
            wrong += text + " " + patternOf(text, found).pattern();
    }
    QVERIFY2(wrong.isEmpty(), qPrintable(wrong.join('\n')));
}

QTEST_MAIN(TestReplyReadings)
#include "test_reply_readings.moc"
