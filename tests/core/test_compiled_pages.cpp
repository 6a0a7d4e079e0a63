#include "core/compiled_pages.h"
#include <QStandardPaths>

class TestCompiledPages : public QObject {
    Q_OBJECT
private slots:
    /// QML compiled for the controls of an earlier build would crash the program.
    void thoseOfAnotherBuildAreForgotten() {
        QStandardPaths::setTestModeEnabled(true);
        const QString page =
            QStandardPaths::writableLocation(QStandardPaths::CacheLocation) + "/qmlcache/page.qmlc";
        const auto compile = [&] { return QFile(page).open(QFile::WriteOnly); };
        forgetPagesOfOtherBuilds("earlier");
        QVERIFY(compile());
        forgetPagesOfOtherBuilds("earlier");
        QVERIFY(QFile::exists(page));
        forgetPagesOfOtherBuilds(thisBuild());
        QVERIFY(!QFile::exists(page));
        QVERIFY(compile());
        forgetPagesOfOtherBuilds(thisBuild());
        QVERIFY(QFile::exists(page));
    }
};

QTEST_GUILESS_MAIN(TestCompiledPages)
#include "test_compiled_pages.moc"
