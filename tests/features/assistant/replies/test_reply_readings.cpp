#include "core/japanese.h"
#include "features/ai/choices/ai_preferences.h"
#include "features/assistant/replies/reply_readings.h"
#include "features/assistant/ready_to_ask.h"
#include <QRegularExpression>

class TestReplyReadings : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void readsSentencesAsPeopleDo();
    void readsWordsAsTheirTableTells();

private:
    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestReplyReadings::initTestCase() {
    learner_ = std::make_unique<Learner>(server_, Demo);
    readyToAsk(*learner_);
    (void)learner_->app->session->service<AiPreferences>().furigana.set(true);
}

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
    ReplyReadings readings(*learner_->app->session);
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

/// Alone, 時 would be とき.
void TestReplyReadings::readsWordsAsTheirTableTells() {
    ReplyReadings readings(*learner_->app->session);
    const auto found = resultOf(readings.of("| **今** | いま | now |\n| **時** | じ | o'clock |"));
    QCOMPARE(found.size(), 2);
    QCOMPARE(found[1].reading, "じ");
}

QTEST_MAIN(TestReplyReadings)
#include "test_reply_readings.moc"
