#include "core/qml_cache.h"
#include <QStandardPaths>

class TestQmlCache : public QObject {
    Q_OBJECT
private slots:
    /// QML compiled for the controls of an earlier build would crash the program.
    void clearsCacheOfOtherBuild() {
        QStandardPaths::setTestModeEnabled(true);
        const QString page =
            QStandardPaths::writableLocation(QStandardPaths::CacheLocation) + "/qmlcache/page.qmlc";
        const auto compile = [&] { return QFile(page).open(QFile::WriteOnly); };
        clearStaleQmlCache("earlier");
        QVERIFY(compile());
        clearStaleQmlCache("earlier");
        QVERIFY(QFile::exists(page));
        clearStaleQmlCache(buildFingerprint());
        QVERIFY(!QFile::exists(page));
        QVERIFY(compile());
        clearStaleQmlCache(buildFingerprint());
        QVERIFY(QFile::exists(page));
    }
};

QTEST_GUILESS_MAIN(TestQmlCache)
#include "test_qml_cache.moc"
