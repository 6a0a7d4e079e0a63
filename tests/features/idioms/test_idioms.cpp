#include "common_texts.h"
#include "features/idioms/idiom_browse.h"
#include "learner.h"
#include "session.h"

/// Paging, filtering and refreshing of a list.
class TestIdioms : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void loadsMoreWhileScrolling();
    void latestQueryWins();
    void findsRomaji();
    void newQueryScrollsToTop();
    void keepsContentWhenRefreshFails();
    void failedFilterShowsNoOldContent();

private:
    int asked() { return int(server_.requests("GET", "/v1/idioms").size()); }
    IdiomBrowse &browser() { return learner_->app->session->service<IdiomBrowse>(); }
    int rows() { return browser().rows()->rowCount(); }
    QQuickItem &list() const { return *learner_->find("idiom-list"); }
    void scrollToEnd() {
        learner_->window.grabWindow();  // new rows have no height before that
        list().setProperty(
            "contentY", list().property("contentHeight").toDouble() - list().height());
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestIdioms::initTestCase() {
    server_.addAccount("a@b.c", "kotoba42");
    server_.rows("delete from idioms");
    server_.rows(R"(with recursive n(i) as (select 1 union all select i + 1 from n where i < 120)
                    insert into idioms select newId(), iif(i % 4, 'kanyouku', 'kotowaza'), '猫' || i, 'ねこ', 'cat ' || i, '고양이', '["猫"]' from n)");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

void TestIdioms::init() {
    learner_->app->router.go("/words");
    browser().setKind(IdiomKind::All);
    browser().search("");
    learner_->app->router.go("/wordbooks/idioms");
    QTRY_VERIFY(rows() >= 50);
}

void TestIdioms::loadsMoreWhileScrolling() {
    QTest::qWait(50);
    const int before = asked();
    QCOMPARE(rows(), 50);
    for (const int expected : {100, 120}) {
        scrollToEnd();
        QTRY_COMPARE(rows(), expected);
    }
    scrollToEnd();
    QTest::qWait(50);
    QCOMPARE(asked(), before + 2);
    QCOMPARE(browser().total(), 120);
}

void TestIdioms::latestQueryWins() {
    server_.injectFault(
        {.path = "/v1/idioms", .delay = std::chrono::milliseconds(300), .times = 1});
    browser().search("cat 1");
    QTest::qWait(20);
    learner_->type("idiom-browse-search", " cat 12 ");
    learner_->pressKey(Qt::Key_Return);
    QTRY_COMPARE(rows(), 2);  // 12 and 120
    QTest::qWait(400);
    QCOMPARE(rows(), 2);
}

void TestIdioms::findsRomaji() {
    // all but the last one are found by their reading, too
    server_.rows("update idioms set meaning = meaning || ' neko'");
    server_.rows(
        "update idioms set term = '犬', reading = 'いぬ', meaning = 'a neko' "
        "where term = '猫120'");
    browser().search("neko");
    QTRY_VERIFY((browser().fetchMore(), rows() == 120));
    browser().search("a neko");
    QTRY_COMPARE(rows(), 1);
}

void TestIdioms::newQueryScrollsToTop() {
    scrollToEnd();
    browser().setKind(IdiomKind::Kotowaza);
    QTRY_COMPARE(rows(), 30);
    QTRY_VERIFY(list().property("atYBeginning").toBool());
}

void TestIdioms::keepsContentWhenRefreshFails() {
    server_.injectFault(
        {.path = "/v1/idioms", .delay = std::chrono::milliseconds(100), .status = 500, .times = 1});
    browser().refresh();
    QTRY_COMPARE(learner_->textOf("notice"), CommonTexts(learner_->app->texts).loadFailed());
    QCOMPARE(rows(), 50);
    QVERIFY(learner_->find("idiom-list"));
    QCOMPARE(browser().status(), ViewModel::Ready);
}

void TestIdioms::failedFilterShowsNoOldContent() {
    server_.injectFault({.path = "/v1/idioms", .status = 500, .times = 1});
    browser().setKind(IdiomKind::Kotowaza);
    QVERIFY(browser().isBeingReplaced());
    QTRY_COMPARE(browser().status(), ViewModel::Failed);
    QVERIFY(!learner_->find("idiom-list"));
    QTRY_COMPARE(rows(), 30);
}

QTEST_MAIN(TestIdioms)
#include "test_idioms.moc"
