#include "viewer.h"

class TestPractice : public QObject {
    Q_OBJECT
private slots:
    void theLearnerChoosesHowToPractise();

private:
    DevServer server_;
};

void TestPractice::theLearnerChoosesHowToPractise() {
    Viewer viewer(server_);
    const struct { QString wordbookId; const char *choice; QString page; } cases[] = {
        {"", "practice-mode-quiz", "/words/random-practice"}, {"", "practice-mode-listen", "/words/listen"}, {"a&b c", "practice-mode-listen", "/words/listen"}};
    for (const auto &[wordbookId, choice, page] : cases) {
        viewer.show("import Quelta.Practice\nItem { PracticeModePicker { id: mode; wordbookId: '" + wordbookId.toUtf8() + "' } Component.onCompleted: mode.choose() }");
        viewer.press(choice);
        QVERIFY(viewer.comesTo(page));
        QCOMPARE(viewer.app->router.tabStack(0).top()->at.query.queryItemValue("wordbookId", QUrl::FullyDecoded), wordbookId);
        viewer.app->router.pop();
    }
}

QTEST_MAIN(TestPractice)
#include "test_practice.moc"
