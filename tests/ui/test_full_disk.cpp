#include "config/settings.h"
#include "full_disk.h"
#include "learner.h"

class TestFullDisk : public QObject {
    Q_OBJECT
private slots:
    void worksOnFullDisk();
};

void TestFullDisk::worksOnFullDisk() {
    DevServer server;
    server.addAccount("minji@example.com", "kotoba42");
    const FullDisk full;
    Learner learner(server);
    QVERIFY(learner.reads("notice", "디스크에 저장할 수 없어서"));
    QVERIFY(learner.comeIn("minji@example.com", "kotoba42"));
    learner.app->settings->language.set(AppLocale::en).start();
    QTRY_COMPARE(learner.app->texts.currentLocale(), AppLocale::en);
}

QTEST_MAIN(TestFullDisk)
#include "test_full_disk.moc"
