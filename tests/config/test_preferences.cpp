#include "config/preferences.h"
#include "devserver/core/database.h"
#include "full_disk.h"
#include "result_of.h"
#include <QTemporaryDir>
#include <QtTest>
#include <iostream>

class TestPreferences : public QObject {
    Q_OBJECT
    std::optional<QTemporaryDir> temporary_;
    QString folder_;

private slots:
    void init() { folder_ = temporary_.emplace().filePath("Quelta"); }
    void remembersWhatWasStored();
    void findsKeysByPrefix();
    void whatIsRemovedLeavesTheDisk();
    void erasingNeedsNoRoom();
    void whatAFullDiskRefusesIsStoredLater();
    void aFullDiskCanBeRead();
    void isStoredAnewIfDeleted_data();
    void isStoredAnewIfDeleted();
    void worksWithoutAFolder();
    void aRefusedChangeHoldsUpNoOther();
    void survivesBeingKilled();
    void canBeReadWhileAnotherProgramHasThem();
    void setsAsideWhatItCannotRead_data();
    void setsAsideWhatItCannotRead();
    void goesOnWithWhatADamagedDiskLeaves();
    void losesOnlyDamagedPages_data();
    void losesOnlyDamagedPages();
    void isReadByItsOwnerOnly();
};

void TestPreferences::remembersWhatWasStored() {
    const QString conversation = QString("会話\n\"내용\" 𠮟 ").repeated(100'000);
    const QStringList words{"猫", "", "a\",\"b"};
    {
        Preferences preferences(folder_);
        preferences.setText("text", "old").detach();
        preferences.setText("text", conversation).detach();
        preferences.setText("empty", "").detach();
        preferences.setText("gone", "x").detach();
        preferences.remove("gone").detach();
        preferences.setFlag("on", true).detach();
        preferences.setFlag("off", false).detach();
        preferences.setList("words", words).detach();
        QCOMPARE(preferences.text("text"), conversation);
    }  // the destructor waits for all writes
    const Preferences preferences(folder_);
    QCOMPARE(preferences.text("text"), conversation);
    QCOMPARE(preferences.text("empty"), "");
    QCOMPARE(preferences.text("gone"), std::nullopt);
    QCOMPARE(preferences.list("words"), words);
    QCOMPARE(preferences.list("gone"), QStringList());
    QVERIFY(preferences.flag("on") && !preferences.flag("off", true));
    QVERIFY(!preferences.flag("gone") && preferences.flag("gone", true));
}

void TestPreferences::findsKeysByPrefix() {
    Preferences preferences(folder_);
    resultOf(preferences.change(
        {{"chat_1", "a"}, {"chat_猫", "b"}, {"chat", "c"}, {"chatter", "d"}, {"chat_2", "e"}}));
    QCOMPARE(preferences.keys("chat_"), QStringList({"chat_1", "chat_2", "chat_猫"}));
}

static QStringList filesWith(const QByteArray &text, const QString &folder) {
    QStringList names;
    for (const QFileInfo &each : QDir(folder).entryInfoList(QDir::Files))
        if (QFile file(each.filePath());
            file.open(QFile::ReadOnly) && file.readAll().contains(text))
            names += each.fileName();
    return names;
}

void TestPreferences::whatIsRemovedLeavesTheDisk() {
    resultOf(Preferences(folder_).change({{"minji_short", "minji"},
        {"minji_long", QString("minji").repeated(10'000)}, {"theme", "dark"}}));
    resultOf(
        Preferences(folder_).change({{"minji_short", std::nullopt}, {"minji_long", std::nullopt}}));
    QCOMPARE(filesWith("minji", folder_), QStringList());
}

/// Data must also be erased on a full disk, before the next learner signs in.
void TestPreferences::erasingNeedsNoRoom() {
    resultOf(Preferences(folder_).change(
        {{"chat_1", QString("minji").repeated(100'000)}, {"theme", "dark"}}));
    Preferences preferences(folder_);
    const FullDisk full(rlim_t(QFileInfo(folder_ + "/preferences.db").size()));
    QVERIFY(resultOf(preferences.purge("chat_")));
    QCOMPARE(filesWith("minji", folder_), QStringList());
    QCOMPARE(preferences.text("theme"), "dark");
}

void TestPreferences::whatAFullDiskRefusesIsStoredLater() {
    std::optional<FullDisk> full(std::in_place);
    Preferences preferences(folder_);
    QSignalSpy refused(&preferences, &Preferences::refused);
    QVERIFY(!resultOf(preferences.change({{"a", "1"}, {"b", "1"}})));
    QVERIFY(!resultOf(preferences.setText("b", "2")));
    QVERIFY(!resultOf(preferences.remove("a")));
    QCOMPARE(refused.size(), 1);
    QCOMPARE(preferences.keys(""), QStringList("b"));

    full.reset();
    QVERIFY(resultOf(preferences.setText("c", "3")));
    const Preferences stored(folder_);
    QCOMPARE(stored.keys(""), QStringList({"b", "c"}));
    QCOMPARE(stored.text("b"), "2");
}

void TestPreferences::aFullDiskCanBeRead() {
    const QString conversation = QString("会話").repeated(10'000);
    resultOf(Preferences(folder_).change({{"long", conversation}, {"short", "a"}}));
    {
        std::optional<FullDisk> full(std::in_place);
        Preferences preferences(folder_);
        QCOMPARE(preferences.text("long"), conversation);
        QVERIFY(!resultOf(preferences.setText("short", "b")));
        full.reset();
    }  // the destructor retries failed writes
    QCOMPARE(Preferences(folder_).text("short"), "b");
    QCOMPARE(Preferences(folder_).text("long"), conversation);
}

void TestPreferences::isStoredAnewIfDeleted_data() {
    QTest::addColumn<QString>("deleted");
    QTest::newRow("everything") << "*";
    QTest::newRow("only the file, not its log") << "preferences.db";
}

/// A program that cleans the disk deletes them while they are in use.
void TestPreferences::isStoredAnewIfDeleted() {
    QFETCH(QString, deleted);
    const QString conversation = QString("会話").repeated(10'000);
    resultOf(Preferences(folder_).change({{"long", conversation}, {"short", "a"}}));
    {
        Preferences preferences(folder_);
        resultOf(preferences.change({{"rating", "good"}, {"theme", "dark"}}));
        for (const QString &name : QDir(folder_).entryList({deleted}, QDir::Files))
            QVERIFY(QFile::remove(folder_ + '/' + name));
        QDir().rmdir(folder_);  // if it is empty
        QVERIFY(resultOf(preferences.setText("short", "b")));
        QCOMPARE(preferences.text("long"), conversation);
        QVERIFY(resultOf(preferences.setText("rating", "easy")));
    }
    const Preferences stored(folder_);
    QCOMPARE(stored.text("long"), conversation);
    QCOMPARE(stored.text("short"), "b");
    QCOMPARE(stored.text("rating"), "easy");
    QCOMPARE(stored.text("theme"), "dark");
}

void TestPreferences::worksWithoutAFolder() {
    QFile(folder_).open(QFile::WriteOnly);
    Preferences preferences(folder_);
    QVERIFY(!resultOf(preferences.setText("a", "b")));
    QCOMPARE(preferences.text("a"), "b");
}

void TestPreferences::aRefusedChangeHoldsUpNoOther() {
    Preferences preferences(folder_);
    resultOf(preferences.setText("a", "stored"));
    dev::Database disk((folder_ + "/preferences.db").toStdString());
    disk.script(
        "CREATE TRIGGER refuse BEFORE INSERT ON preferences WHEN CAST(NEW.value AS TEXT) = 'too "
        "long' BEGIN SELECT RAISE(ABORT, 'refused'); END");
    QVERIFY(!resultOf(preferences.change({{"a", "new"}, {"b", "too long"}})));
    QCOMPARE(Preferences(folder_).text("a"), "stored");  // changes of both keys are atomic
    QVERIFY(resultOf(preferences.setText("c", "short")));
    QCOMPARE(Preferences(folder_).keys(""), QStringList({"a", "c"}));
    QCOMPARE(preferences.text("b"), "too long");
}

/// Runs in a process of its own: increments two keys in one transaction, and reports each committed
/// number.
static Task<> count(Preferences &preferences) {
    for (int i = 1;; ++i) {
        const QString number = QString::number(i);
        co_await preferences.change({{"a", number}, {"b", number}});
        std::cout << i << std::endl;
    }
}

void TestPreferences::survivesBeingKilled() {
    QProcess counting;
    counting.start(QCoreApplication::applicationFilePath(), {"count", folder_});
    int told = 0;
    while (told < 20) {
        QVERIFY(counting.canReadLine() || counting.waitForReadyRead(-1));
        while (counting.canReadLine()) told = counting.readLine().trimmed().toInt();
    }
    counting.kill();
    counting.waitForFinished(-1);
    while (counting.canReadLine()) told = counting.readLine().trimmed().toInt();

    const Preferences preferences(folder_);
    QVERIFY(preferences.text("a")->toInt() >= told);
    QCOMPARE(preferences.text("a"), preferences.text("b"));
}

void TestPreferences::canBeReadWhileAnotherProgramHasThem() {
    resultOf(Preferences(folder_).setText("theme", "dark"));
    QProcess counting;
    counting.start(QCoreApplication::applicationFilePath(), {"count", folder_});
    QVERIFY(counting.waitForReadyRead(-1));
    QElapsedTimer time;
    time.start();
    const Preferences others(folder_, Preferences::Another);
    QVERIFY(time.elapsed() < 5000);  // SQLite would wait so long for a lock
    QCOMPARE(others.text("theme"), "dark");
    QVERIFY(others.text("a"));  // still in the write-ahead log
    counting.kill();
    counting.waitForFinished(-1);
}

void TestPreferences::setsAsideWhatItCannotRead_data() {
    QTest::addColumn<std::function<void(QFile &)>>("damage");
    QTest::newRow("other content") << std::function([](QFile &file) {
        file.resize(0);
        file.write("This is no database at all.");
    });
    QTest::newRow("cut off") << std::function([](QFile &file) { file.resize(5000); });
    QTest::newRow("emptied") << std::function([](QFile &file) { file.resize(0); });
    QTest::newRow("overwritten") << std::function([](QFile &file) {
        file.seek(4096);
        file.write(QByteArray(4096, 'x'));
    });
}

void TestPreferences::setsAsideWhatItCannotRead() {
    QFETCH(std::function<void(QFile &)>, damage);
    resultOf(Preferences(folder_).setText("a", "old"));
    QFile file(folder_ + "/preferences.db");
    QVERIFY(file.open(QFile::ReadWrite));
    damage(file);
    file.seek(0);
    const QByteArray damaged = file.readAll();
    file.close();

    Preferences preferences(folder_);
    QSignalSpy told(&preferences, &Preferences::damaged);
    QVERIFY(preferences.keys("").isEmpty());
    resultOf(preferences.setText("a", "new"));
    QCOMPARE(told.size(), 1);
    const QStringList kept = QDir(folder_).entryList({"preferences.db.unreadable-*"});
    QCOMPARE(kept.size(), 1);
    QFile old(folder_ + '/' + kept[0]);
    QVERIFY(old.open(QFile::ReadOnly));
    QCOMPARE(old.readAll(), damaged);
}

void TestPreferences::goesOnWithWhatADamagedDiskLeaves() {
    const QString text(50000, 'x');
    {
        Preferences preferences(folder_);
        for (const char *key : {"a", "b", "c", "d", "e"})
            resultOf(preferences.setText(key, key + text));
        resultOf(preferences.setText("theme", "dark"));
    }
    QFile file(folder_ + "/preferences.db");
    QVERIFY(file.open(QFile::ReadWrite));
    for (const double text : {1.5, 3.5}) {  // in the middle of the second and the fourth value
        file.seek(qint64(file.size() * text / 5));
        file.write(QByteArray(8192, '\xff'));
    }
    file.close();
    {
        Preferences preferences(folder_);
        const QSignalSpy told(&preferences, &Preferences::damaged);
        for (int times = 0; times < 2; ++times) QCOMPARE(preferences.text("b"), std::nullopt);
        QCOMPARE(told.size(), 1);
        QVERIFY(resultOf(preferences.setText("b", "new")));
        QVERIFY(resultOf(preferences.setText("theme", "light")));
        QCOMPARE(preferences.text("c"), "c" + text);
    }
    Preferences preferences(folder_);
    for (const char *key : {"a", "c", "e"}) QCOMPARE(preferences.text(key), key + text);
    QCOMPARE(preferences.text("b"), "new");
    QCOMPARE(preferences.text("theme"), "light");
    QCOMPARE(QDir(folder_).entryList({"preferences.db.unreadable-*"}).size(), 1);
    resultOf(preferences.purge("a"));
    QCOMPARE(QDir(folder_).entryList({"preferences.db.unreadable-*"}), QStringList());
}

void TestPreferences::losesOnlyDamagedPages_data() {
    QTest::addColumn<QList<double>>("damaged");  // places of pages
    QTest::addColumn<double>("left");            // of the file
    QTest::newRow("far apart") << QList{0.2, 0.5, 0.8} << 1.0;
    QTest::newRow("the first one, with the header") << QList{0.0} << 1.0;
    QTest::newRow("cut off") << QList<double>() << 0.9;
}

void TestPreferences::losesOnlyDamagedPages() {
    QFETCH(const QList<double>, damaged);
    QFETCH(const double, left);
    {
        Preferences preferences(folder_);
        Preferences::Changes changes;
        for (int i = 0; i < 3000; ++i) {
            const QString key = QString::number(i);
            changes[key] = key.repeated(i % 100 ? 50 : 5000);
        }
        resultOf(preferences.change(changes));
    }
    QFile file(folder_ + "/preferences.db");
    QVERIFY(file.open(QFile::ReadWrite));
    for (const double place : damaged) {
        file.seek(qint64(double(file.size()) / 4096 * place) * 4096);
        file.write(QByteArray(4096, '\0'));
    }
    file.resize(qint64(double(file.size()) * left));
    file.close();

    Preferences preferences(folder_);
    const QStringList keys = preferences.keys("");
    QVERIFY2(keys.size() > 3000 * (left - 0.05), qPrintable(QString::number(keys.size())));
    for (const QString &key : keys)
        QCOMPARE(preferences.text(key), key.repeated(key.toInt() % 100 ? 50 : 5000));
}

void TestPreferences::isReadByItsOwnerOnly() {
    Preferences preferences(folder_);
    resultOf(preferences.setText("a", "b"));
    constexpr auto others = QFile::ReadGroup | QFile::WriteGroup | QFile::ExeGroup |
        QFile::ReadOther | QFile::WriteOther | QFile::ExeOther;
    for (const QFileInfo &each :
        QDir(folder_).entryInfoList(QDir::Files | QDir::Dirs | QDir::NoDotDot))
        QVERIFY2(!(each.permissions() & others), qPrintable(each.filePath()));
}

int main(int argc, char *argv[]) {
    QCoreApplication application(argc, argv);
    if (application.arguments().value(1) == "count") {
        Preferences preferences(application.arguments()[2]);
        count(preferences).detach();
        return application.exec();
    }
    TestPreferences test;
    return QTest::qExec(&test, argc, argv);
}
#include "test_preferences.moc"
