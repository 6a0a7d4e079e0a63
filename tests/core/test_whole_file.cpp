#include "core/whole_file.h"
#include "full_disk.h"
#include <QTemporaryDir>
#include <QtTest>

class TestWholeFile : public QObject {
    Q_OBJECT
private slots:
    void leavesTheOldOneOnAFullDisk_data();
    void leavesTheOldOneOnAFullDisk();
};

void TestWholeFile::leavesTheOldOneOnAFullDisk_data() {
    QTest::addColumn<int>("size");
    QTest::newRow("written at the end") << 5000;
    QTest::newRow("written at once") << 50'000;
}

void TestWholeFile::leavesTheOldOneOnAFullDisk() {
    QFETCH(int, size);
    const QTemporaryDir folder;
    const QString path = folder.filePath("file");
    QVERIFY(writeWhole(path, "old"));
    {
        const FullDisk disk(1000);
        QVERIFY(!writeWhole(path, QByteArray(size, 'x')));
    }
    QCOMPARE(QFileInfo(path).size(), 3);
    QVERIFY(writeWhole(path, QByteArray(size, 'x')));
    QCOMPARE(QFileInfo(path).size(), size);
}

QTEST_GUILESS_MAIN(TestWholeFile)
#include "test_whole_file.moc"
