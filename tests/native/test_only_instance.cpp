#include "native/only_instance.h"
#include <QProcess>
#include <QTemporaryDir>
#include <QtTest>
#include <csignal>
#include <iostream>

class TestOnlyInstance : public QObject {
    Q_OBJECT
    QTemporaryDir folder_;
    std::optional<QProcess> first_;

    OnlyInstance::Outcome beginAnother(const QString &location = {}) {
        return OnlyInstance(folder_.path()).begin(location);
    }

private slots:
    void init();
    void cleanup();
    void theFirstShowsWhatTheSecondWasAskedFor();
    void aKilledOneHoldsNobodyUp();
    void waitsForOneThatIsEnding();
    void oneThatHangsIsNotDoubled();
    void anotherFolderIsFree();
};

/// Runs in a process of its own: says that it has begun, and what it is to show.
static int runFirst(QCoreApplication &program) {
    OnlyInstance instance(program.arguments()[2]);
    QObject::connect(&instance, &OnlyInstance::opened,
        [](const QString &location) { std::cout << location.toStdString() << std::endl; });
    if (instance.begin({}) != OnlyInstance::Begun) return 1;
    std::cout << "begun" << std::endl;
    return program.exec();
}

void TestOnlyInstance::init() {
    first_.emplace();
    first_->start(QCoreApplication::applicationFilePath(), {"first", folder_.path()});
    QVERIFY(first_->waitForReadyRead(-1));
    QCOMPARE(first_->readLine(), "begun\n");
}

void TestOnlyInstance::cleanup() {
    first_->kill();
    first_->waitForFinished(-1);
}

void TestOnlyInstance::theFirstShowsWhatTheSecondWasAskedFor() {
    for (const QString location : {"/words/食べる", ""}) {
        QCOMPARE(beginAnother(location), OnlyInstance::HandedOver);
        QVERIFY(first_->canReadLine() || first_->waitForReadyRead(-1));
        QCOMPARE(QString::fromUtf8(first_->readLine()), location + '\n');
    }
}

void TestOnlyInstance::aKilledOneHoldsNobodyUp() {
    first_->kill();
    first_->waitForFinished(-1);
    QCOMPARE(beginAnother(), OnlyInstance::Begun);
}

void TestOnlyInstance::waitsForOneThatIsEnding() {
    kill(pid_t(first_->processId()), SIGSTOP);
    QProcess::startDetached(
        "sh", {"-c", QString("sleep 0.3; kill -9 %1").arg(first_->processId())});
    QCOMPARE(beginAnother(), OnlyInstance::Begun);
}

void TestOnlyInstance::oneThatHangsIsNotDoubled() {
    kill(pid_t(first_->processId()), SIGSTOP);
    QCOMPARE(beginAnother(), OnlyInstance::Unanswered);
}

void TestOnlyInstance::anotherFolderIsFree() {
    const QTemporaryDir other;
    QCOMPARE(OnlyInstance(other.path()).begin({}), OnlyInstance::Begun);
}

int main(int argc, char *argv[]) {
    QCoreApplication program(argc, argv);
    if (program.arguments().value(1) == "first") return runFirst(program);
    TestOnlyInstance test;
    return QTest::qExec(&test, argc, argv);
}
#include "test_only_instance.moc"
