#include "features/settings/feedback_history/feedback_history.h"
#include "l10n/texts.h"
#include "learner.h"

/// The history of sent feedback.
class TestFeedbackHistory : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void init();
    void showsFeedback_data();
    void showsFeedback();
    void filtersByKindAndText();
    void rejectsLongSearch();
    void loadsMoreOnDemand();
    void dropsOutdatedResponses();
    void explainsMissingHistory();

private:
    void send(
        const QString &kind, const QString &subject, const QString &detail = {}, int times = 1) {
        server_.rows(
            "with recursive n(i) as (select 1 union all select i + 1 from n where i < :times) "
            "insert into reports (userId, kind, subject, reading, detail, note, createdAt) "
            "select (select id from accounts where email = 'a@b.c'), :kind, nullif(:subject, ''), "
            ":subject, nullif(:detail, ''), 'note ' || i, now() from n",
            {{"times", times}, {"kind", kind.toStdString()}, {"subject", subject.toStdString()},
                {"detail", detail.toStdString()}});
    }
    FeedbackHistory &history() const {
        return *learner_->app->router.root()
                    ->top()
                    ->item()
                    ->property("model")
                    .value<FeedbackHistory *>();
    }
    int rows() const { return history().rows()->rowCount(); }
    void open() {
        learner_->app->router.go("/settings");
        learner_->app->router.go("/settings/report-history");
        QTRY_COMPARE(history().status(), ViewModel::Ready);
    }
    /// All texts of the first row.
    QString firstRow() const {
        const QString id = history()
                               .rows()
                               ->data(history().rows()->index(0), Qt::UserRole)
                               .value<FeedbackHistoryItem>()
                               .id;
        if (!learner_->sees(id)) return {};
        QStringList said;
        QList<QQuickItem *> items{learner_->find(id)};
        for (qsizetype i = 0; i < items.size(); ++i) {
            if (!items[i]->isVisible()) continue;
            if (items[i]->inherits("QQuickText") &&
                !items[i]->property("text").toString().isEmpty())
                said += items[i]->property("text").toString();
            items += items[i]->childItems();
        }
        return said.join("|");
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestFeedbackHistory::initTestCase() {
    server_.addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->texts.setLocale(AppLocale::en);
}

void TestFeedbackHistory::init() {
    server_.clearFaults();
    server_.rows("delete from reports");
}

void TestFeedbackHistory::showsFeedback_data() {
    QTest::addColumn<QString>("kind");
    QTest::addColumn<QString>("subject");
    QTest::addColumn<QString>("detail");
    QTest::addColumn<QString>("says");
    const auto row = [](const char *kind, const char *subject, const char *detail,
                         const char *says) {
        QTest::newRow(says) << kind << subject << detail << says;
    };
    row("dictionary", "猫", "kanji_reading",
        "Received|猫|DAY · Word and kanji report · Kanji reading|note 1");
    row("dictionary", "猫", "new", "Received|猫|DAY · Word and kanji report · Furigana|note 1");
    row("ai_response", "", "irrelevant", "Received|AI response report|DAY · Off-topic|note 1");
    row("ai_response", "", "new", "Received|AI response report|DAY|note 1");
    row("app_feedback", "", "tts_writing",
        "Received|App feedback|DAY · Read-aloud & writing|note 1");
    row("survey", "", "7", "Received|App survey|DAY · Day 7 survey|note 1");
    row("new", "猫", "7", "Received|猫|DAY · Feedback|note 1");
}

void TestFeedbackHistory::showsFeedback() {
    QFETCH(QString, kind);
    QFETCH(QString, subject);
    QFETCH(QString, detail);
    QFETCH(QString, says);
    send(kind, subject, detail);
    open();
    QCOMPARE(firstRow(),
        says.replace("DAY", QLocale("en").toString(QDate::currentDate(), QLocale::ShortFormat)));
}

void TestFeedbackHistory::filtersByKindAndText() {
    send("dictionary", "猫");
    send("wordbook", "猫の本");
    open();
    learner_->press("feedback-history-kind-open");
    learner_->press("feedback-history-kind-select-wordbook");
    QTRY_COMPARE(rows(), 1);
    learner_->type("feedback-history-search-input", " 犬 ");
    learner_->press("feedback-history-search-submit");
    QVERIFY(learner_->sees("feedback-history-noMatches"));
    learner_->press("feedback-history-filters-reset");
    QTRY_COMPARE(rows(), 2);
    QCOMPARE(learner_->textOf("feedback-history-search-input"), "");
    QVERIFY(!learner_->find("feedback-history-filters-reset"));
}

void TestFeedbackHistory::rejectsLongSearch() {
    send("dictionary", "猫");
    open();
    const QString most = QString("𠮟").repeated(100);  // one character each
    history().search(most + "a");
    QVERIFY(history().state().searchTooLong);
    QCOMPARE(history().state().query, "");
    history().search(most);
    QVERIFY(!history().state().searchTooLong);
    QCOMPARE(history().state().query, most);
}

void TestFeedbackHistory::loadsMoreOnDemand() {
    send("dictionary", "猫", {}, 45);
    open();
    QVERIFY(learner_->sees("feedback-history-list"));
    const auto toEnd = [&] {
        learner_->window.grabWindow();
        QMetaObject::invokeMethod(learner_->find("feedback-history-list"), "positionViewAtEnd");
    };
    QCOMPARE(rows(), 20);
    server_.injectFault({.path = "/v1/feedback/history", .status = 500, .times = 1});
    toEnd();
    learner_->press("feedback-history-list-load-more");
    QTRY_COMPARE(history().state().pageLoad, int(ReportPageLoad::Failed));
    QCOMPARE(rows(), 20);
    for (const int expected : {40, 45}) {
        toEnd();
        learner_->pressTwice("feedback-history-list-load-more");
        QTRY_COMPARE(rows(), expected);
    }
    QCOMPARE(history().state().pageLoad, int(ReportPageLoad::None));
    history().refresh();
    QTRY_COMPARE(rows(), 20);
}

void TestFeedbackHistory::dropsOutdatedResponses() {
    send("dictionary", "猫", {}, 45);
    open();
    server_.injectFault(
        {.path = "/v1/feedback/history", .delay = std::chrono::milliseconds(300), .times = 1});
    history().loadMore();
    QTest::qWait(50);
    history().setKind(FeedbackHistoryKind::Survey);
    QTRY_COMPARE(rows(), 0);
    QTest::qWait(400);
    QCOMPARE(rows(), 0);
    QCOMPARE(history().state().pageLoad, int(ReportPageLoad::None));
}

void TestFeedbackHistory::explainsMissingHistory() {
    server_.injectFault({.path = "/v1/feedback/history", .status = 404});
    open();
    QVERIFY(learner_->sees("feedback-history-serverUnavailable"));
    QVERIFY(!learner_->find("feedback-history-search-input"));
}

QTEST_MAIN(TestFeedbackHistory)
#include "test_feedback_history.moc"
