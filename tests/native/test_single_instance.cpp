#include "native/single_instance.h"
#include <QProcess>
#include <QTemporaryDir>
#include <QtTest>
#include <csignal>
#include <iostream>

class TestSingleInstance : public QObject {
    Q_OBJECT
    QTemporaryDir folder_;
    std::optional<QProcess> first_;

    SingleInstance::Outcome beginAnother(const QString &location = {}) {
        return SingleInstance(folder_.path()).begin(location);
    }

private slots:
    void init();
    void cleanup();
    void forwardsLocation();
    void survivesKilledInstance();
    void waitsForEndingInstance();
    void detectsFrozenInstance();
    void isFoundAfterDeletionOfFolder();
    void foldersAreIndependent();
};

/// Runs in a process of its own: reports its start and the locations to open.
static int runFirst(QCoreApplication &program) {
    SingleInstance instance(program.arguments()[2]);
    QObject::connect(&instance, &SingleInstance::opened,
        [](const QString &location) { std::cout << location.toStdString() << std::endl; });
    if (instance.begin({}) != SingleInstance::Begun) return 1;
    std::cout << "begun" << std::endl;
    return program.exec();
}

void TestSingleInstance::init() {
    first_.emplace();
    first_->start(QCoreApplication::applicationFilePath(), {"first", folder_.path()});
    QVERIFY(first_->waitForReadyRead(-1));
    QCOMPARE(first_->readLine(), "begun\n");
}

void TestSingleInstance::cleanup() {
    first_->kill();
    first_->waitForFinished(-1);
}

void TestSingleInstance::forwardsLocation() {
    for (const QString location : {"/words/食べる", ""}) {
        QCOMPARE(beginAnother(location), SingleInstance::HandedOver);
        QVERIFY(first_->canReadLine() || first_->waitForReadyRead(-1));
        QCOMPARE(QString::fromUtf8(first_->readLine()), location + '\n');
    }
}

void TestSingleInstance::survivesKilledInstance() {
    first_->kill();
    first_->waitForFinished(-1);
    QCOMPARE(beginAnother(), SingleInstance::Begun);
}

void TestSingleInstance::waitsForEndingInstance() {
    kill(pid_t(first_->processId()), SIGSTOP);
    QProcess::startDetached(
        "sh", {"-c", QString("sleep 0.3; kill -9 %1").arg(first_->processId())});
    QCOMPARE(beginAnother(), SingleInstance::Begun);
}

void TestSingleInstance::detectsFrozenInstance() {
    kill(pid_t(first_->processId()), SIGSTOP);
    QCOMPARE(beginAnother(), SingleInstance::Unanswered);
}

void TestSingleInstance::isFoundAfterDeletionOfFolder() {
    for (int time = 0; time < 2; ++time) {
        QVERIFY(QDir(folder_.path()).removeRecursively());
        QTRY_VERIFY(QFile::exists(folder_.filePath("door")));
        QCOMPARE(beginAnother(), SingleInstance::HandedOver);
    }
}

void TestSingleInstance::foldersAreIndependent() {
    const QTemporaryDir other;
    QCOMPARE(SingleInstance(other.path()).begin({}), SingleInstance::Begun);
}

int main(int argc, char *argv[]) {
    QCoreApplication program(argc, argv);
    if (program.arguments().value(1) == "first") return runFirst(program);
    TestSingleInstance test;
    return QTest::qExec(&test, argc, argv);
}
#include "test_single_instance.moc"
