// Simulates a learner who rates words while the program is killed repeatedly, and the server is
// slow, drops connections, rejects requests, ends sessions or is replaced by a gateway. In the end
// the server must have every rating that was displayed as accepted exactly once, and no others.
//
// The long run, 500 kills:  KILLS=500 SEED=1 build/test/bin/test_no_rating_is_lost
#include "devserver/dev_server.h"
#include "device.h"
#include <QTemporaryDir>
#include <QtTest>
#include <csignal>
#include <sys/prctl.h>

using namespace std::chrono_literals;

class TestNoRatingIsLost : public QObject {
    Q_OBJECT
    struct Rating {
        QList<int> chosen;  // the first rating and its changes
        int kept = 0;       // number of ratings that were displayed as accepted
    };
    const int kills_ = qEnvironmentVariable("KILLS", "30").toInt();
    QRandomGenerator random_{qEnvironmentVariable("SEED", "1").toUInt()};
    QTemporaryDir folder_;
    DevServer server_;
    QMap<QString, Rating> ratings_;
    int words_ = 0;

    QStringList newWords();
    void injectFaults();
    void start(QProcess &learner, const QStringList &words) const;
    void listen(QProcess &learner);

private slots:
    void everyAcceptedRatingArrivesOnce();
};

QStringList TestNoRatingIsLost::newWords() {
    QStringList words;
    for (int i = 0; i < 15; ++i) {
        words += QString::number(words_++);
        server_.rows(
            "insert into words (id, userId, dictionaryEntryId, term, reading, meaning, createdAt, "
            "updatedAt) "
            "select :id, id, :id, :id, :id, :id, now(), now() from accounts where email = "
            "'mina@example.com'",
            {{"id", words.last().toStdString()}});
    }
    return words;
}

/// Injects up to three faults for some requests, and sometimes ends the session.
void TestNoRatingIsLost::injectFaults() {
    const std::string logIn = "<html>Sign in to the hotel's network</html>";
    const QList<dev::Fault> faults{{.delay = 50ms}, {.status = 401}, {.status = 429},
        {.status = 500}, {.status = 200}, {.status = 200, .body = logIn},
        {.status = 403, .body = logIn}, {.status = 407}, {.drop = dev::Fault::BeforeWork},
        {.drop = dev::Fault::AfterWork}};
    const QList<const char *> paths{"/v1/study/review", "/v1/study/review/{reviewId}",
        "/v1/study/history/{day}", "/v1/auth/refresh"};
    server_.clearFaults();
    for (int i = random_.bounded(4); i > 0; --i) {
        dev::Fault fault = faults[random_.bounded(faults.size())];
        fault.path = paths[random_.bounded(paths.size())];
        fault.times = random_.bounded(1, 10);
        server_.injectFault(fault);
    }
    if (random_.bounded(2)) server_.forward(1h);
}

void TestNoRatingIsLost::start(QProcess &learner, const QStringList &words) const {
    learner.setProcessChannelMode(QProcess::ForwardedErrorChannel);
    // ends with this process
    learner.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGKILL); });
    const QStringList arguments{"learner", QString::fromStdString(server_.url()), folder_.path()};
    learner.start(QCoreApplication::applicationFilePath(), arguments + words);
}

void TestNoRatingIsLost::listen(QProcess &learner) {
    while (learner.canReadLine()) {
        const QStringList said = QString::fromUtf8(learner.readLine()).trimmed().split(' ');
        Rating &rating = ratings_[said[1]];
        if (said[0] == "chose") rating.chosen += said[2].toInt();
        else ++rating.kept;
    }
}

void TestNoRatingIsLost::everyAcceptedRatingArrivesOnce() {
    server_.addAccount("mina@example.com", "kotoba123");
    for (const char *beginning : {"reviews", "progress"})
        server_.rows("delete from " + std::string(beginning));
    for (int i = 0; i < kills_; ++i) {
        injectFaults();
        QProcess learner;
        start(learner, newWords());
        for (int heard = random_.bounded(25); heard > 0 && learner.waitForReadyRead(30'000);
            --heard) {}
        QThread::usleep(random_.bounded(10'000));
        learner.kill();
        learner.waitForFinished(-1);
        listen(learner);
    }
    server_.clearFaults();
    QProcess learner;
    start(learner, {});
    QVERIFY(learner.waitForFinished(60'000));
    QCOMPARE(learner.exitCode(), 0);

    QMap<QString, int> arrived;
    for (const auto &review : server_.rows("select reviewId, quality from reviews"))
        arrived[QString::fromStdString(review["reviewId"])] = review["quality"];
    int kept = 0;
    for (const auto &[id, rating] : ratings_.asKeyValueRange()) {
        kept += rating.kept;
        if (!rating.kept && !arrived.contains(id)) continue;
        // The last accepted rating, or one that was being written when the program was killed
        const QList<int> allowed = rating.chosen.mid(std::max(rating.kept - 1, 0));
        QVERIFY2(allowed.contains(arrived.value(id)), qPrintable(id));
    }
    for (const QString &id : arrived.keys()) QVERIFY2(ratings_.contains(id), qPrintable(id));
    QCOMPARE(server_.rows("select * from progress where reviewCount <> 1").size(), 0);
    const auto sent = server_.requests("POST", "/v1/study/review").size();
    qInfo("%d kills, %d choices accepted, %d reviews on the server, sent %d times", kills_, kept,
        int(arrived.size()), int(sent));
    QVERIFY(kept > kills_ && sent > size_t(arrived.size()));
}

int main(int argc, char *argv[]) {
    QCoreApplication application(argc, argv);
    const QStringList arguments = application.arguments();
    if (arguments.value(1) == "learner") {
        Device device(arguments[2], arguments[3], arguments.mid(4));
        return application.exec();
    }
    TestNoRatingIsLost test;
    return QTest::qExec(&test, argc, argv);
}
#include "test_no_rating_is_lost.moc"
