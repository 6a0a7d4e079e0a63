#include "learner.h"

class TestSurveys : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void selectsQuestionsByMilestone_data();
    void selectsQuestionsByMilestone();
    void submitsDueSurvey();
    void stayingKeepsPlace();
    void asksEachDay();
    void dismissesInvitation();
    void cleanupTestCase() { learner_.reset(); }

private:
    void useFor(int days) {
        server_.rows("delete from surveys");
        server_.rows("delete from activeDays");
        server_.rows(
            "with recursive n(i) as (select 1 union all select i + 1 from n where i < :days) "
            "insert into activeDays select id, date('2026-01-01', '+' || i || ' days') from "
            "accounts, n",
            {{"days", days - 1}});
    }
    std::string lastAnswers(const char *milestone) {
        return server_.requests("PUT", std::string("/v1/survey/") + milestone).back().body;
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestSurveys::initTestCase() {
    server_.addAccount("minji@example.com", "kotoba42");
    useFor(7);
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("minji@example.com", "kotoba42"));
    learner_->app->texts.setLocale(AppLocale::en);
}

void TestSurveys::selectsQuestionsByMilestone_data() {
    QTest::addColumn<QString>("milestone");
    QTest::addColumn<QString>("asked");
    const QString always = "words quiz pain comment ";
    QTest::newRow("3") << "3" << always;
    QTest::newRow("7") << "7" << always + "assistant feature purchase ";
    QTest::newRow("30") << "30" << always + "assistant feature purchase price 499 ";
    QTest::newRow("unknown") << "5" << always;
    QTest::newRow("no number") << "soon" << always;
}

void TestSurveys::selectsQuestionsByMilestone() {
    QFETCH(QString, milestone);
    QFETCH(QString, asked);
    learner_->app->router.go("/settings/survey/" + milestone);
    const std::pair<const char *, const char *> questions[] = {
        {"words", "survey-rating-Words & wordbooks-1"}, {"quiz", "survey-rating-Quiz & review-5"},
        {"pain", "survey-pain-input"}, {"comment", "survey-comment-input"},
        {"assistant", "survey-rating-AI assistant-3"}, {"feature", "survey-feature-input"},
        {"purchase", "survey-purchase-intent"}, {"price", "survey-price-bucket"},
        {"499", "survey-price-499"}};
    QString seen;
    for (const auto &[question, key] : questions)
        if (learner_->find(key)) seen += QString(question) + ' ';
    QCOMPARE(seen, asked);
    learner_->find("survey-submit")
        ->metaObject()
        ->invokeMethod(learner_->find("survey-submit"), "clicked");
    QVERIFY(learner_->reads("notice", "Thank you"));
    learner_->app->kit.notices.dismiss();
    QCOMPARE(lastAnswers(milestone == "soon" ? "3" : qPrintable(milestone)),
        R"({"comment":null,"featureRequests":null,"painPoints":null,"price499Intent":null,"priceBucket":null,"purchaseIntent":null,"satAssistant":null,"satDictionary":null,"satQuiz":null,"satTtsWriting":null,"satWordsWordbooks":null})");
}

void TestSurveys::submitsDueSurvey() {
    useFor(7);
    learner_->start();
    learner_->app->texts.setLocale(AppLocale::en);
    learner_->resize({1120, 1600});
    learner_->press("survey-prompt-cta");
    QVERIFY(learner_->comesTo("/settings/survey/7"));
    learner_->press("survey-rating-Quiz & review-3");
    learner_->app->router.back();
    learner_->press("quelta-confirm-cancel");  // there are unsaved answers
    learner_->press("survey-rating-Quiz & review-4");
    learner_->press("survey-rating-AI assistant-2");
    learner_->press("survey-rating-AI assistant-2");
    learner_->type("survey-pain-input", "  ");
    learner_->type("survey-feature-input", " 漢字 ");
    learner_->press("survey-purchase-intent-2");
    learner_->press("survey-purchase-intent-1");

    server_.injectFault({.path = "/v1/survey/{milestone}", .status = 500, .times = 1});
    learner_->press("survey-submit");
    QVERIFY(learner_->reads("notice", "Could not send."));
    learner_->press("survey-submit");
    QVERIFY(learner_->reads("notice", "Thank you"));
    QCOMPARE(lastAnswers("7"),
        R"({"comment":null,"featureRequests":"漢字","painPoints":null,"price499Intent":null,"priceBucket":null,"purchaseIntent":"maybe","satAssistant":null,"satDictionary":null,"satQuiz":4,"satTtsWriting":null,"satWordsWordbooks":null})");
    QVERIFY(learner_->comesTo("/words"));
    QTRY_VERIFY(!learner_->find("survey-prompt-banner"));
}

/// The learner has answered the last question first, and scrolled back to the beginning.
void TestSurveys::stayingKeepsPlace() {
    learner_->resize({1120, 820});
    learner_->app->router.go("/settings/survey/30");
    learner_->press("survey-price-499-1");
    QQuickItem *page = learner_->find("survey-price-499-1");
    while (!page->inherits("QQuickFlickable")) page = page->parentItem();
    QVERIFY(page->property("contentY").toReal() > 100);
    page->setProperty("contentY", 0);
    QTest::keyClick(&learner_->window, Qt::Key_Left, Qt::AltModifier);
    learner_->press("quelta-confirm-cancel");
    QTRY_VERIFY(!learner_->find("quelta-confirm-cancel"));
    QTRY_VERIFY(learner_->find("survey-price-499-1")->hasActiveFocus());
    QCOMPARE(page->property("contentY").toReal(), 0);
}

/// The program stays open until the seventh day.
void TestSurveys::asksEachDay() {
    useFor(6);
    learner_->start();
    learner_->app->texts.setLocale(AppLocale::en);
    QVERIFY(learner_->reads("survey-prompt-cta", "Day 3"));
    server_.forward(std::chrono::hours(24));
    emit qGuiApp->applicationStateChanged(Qt::ApplicationActive);
    QVERIFY(learner_->reads("survey-prompt-cta", "Day 7"));
}

void TestSurveys::dismissesInvitation() {
    useFor(3);
    for (const bool before : {true, false}) {
        learner_->start();
        QVERIFY(learner_->comesTo("/words"));
        QTRY_VERIFY(server_.requests("GET", "/v1/survey").size() > 0);
        if (before) learner_->press("survey-prompt-dismiss");
        else QTest::qWait(100);
        QTRY_VERIFY(!learner_->find("survey-prompt-banner"));
        QCOMPARE(learner_->location(), "/words");
    }
}

QTEST_MAIN(TestSurveys)
#include "test_surveys.moc"
