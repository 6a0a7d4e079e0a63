#include "core/atomic_file.h"
#include "full_disk.h"
#include <QTemporaryDir>
#include <QtTest>

class TestAtomicFile : public QObject {
    Q_OBJECT
private slots:
    void keepsOldFileOnFullDisk_data();
    void keepsOldFileOnFullDisk();
};

void TestAtomicFile::keepsOldFileOnFullDisk_data() {
    QTest::addColumn<int>("size");
    QTest::newRow("written at the end") << 5000;
    QTest::newRow("written at once") << 50'000;
}

void TestAtomicFile::keepsOldFileOnFullDisk() {
    QFETCH(int, size);
    const QTemporaryDir folder;
    const QString path = folder.filePath("file");
    QVERIFY(writeAtomically(path, "old"));
    {
        const FullDisk disk(1000);
        QVERIFY(!writeAtomically(path, QByteArray(size, 'x')));
    }
    QCOMPARE(QFileInfo(path).size(), 3);
    QVERIFY(writeAtomically(path, QByteArray(size, 'x')));
    QCOMPARE(QFileInfo(path).size(), size);
}

QTEST_GUILESS_MAIN(TestAtomicFile)
#include "test_atomic_file.moc"
