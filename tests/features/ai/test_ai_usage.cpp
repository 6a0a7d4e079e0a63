#include "features/ai/choices/ai_preferences.h"
#include "features/ai/usage/ai_usage_stats.h"
#include "features/settings/assistant/assistant_usage.h"
#include "learner.h"
#include "result_of.h"
#include <QJSValue>

using namespace std::chrono_literals;

class TestAiUsage : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void validatesStoredUsage_data();
    void validatesStoredUsage();
    void countsPerModel();
    void reportsOnlyWithConsent();
    void countsForEachLearner();
    void takesOverFormerStatistics();
    void cleanupTestCase() { learner_.reset(); }

private:
    void keep(const QString &text) {
        learner_->app->platform.preferences
            ->setText("ai_usage_stats_v1:" + learner_->app->auth.userId(), text)
            .detach();
    }
    DevServer server_;
    std::unique_ptr<Learner> learner_;
};

void TestAiUsage::initTestCase() {
    server_.addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    learner_->app->texts.setLocale(AppLocale::en);
}

void TestAiUsage::validatesStoredUsage_data() {
    QTest::addColumn<QString>("kept");
    QTest::addColumn<int>("messages");
    QTest::addColumn<QStringList>("models");
    QTest::newRow("nothing") << "" << 0 << QStringList();
    QTest::newRow("nonsense") << "[7" << 0 << QStringList();
    QTest::newRow("from before there were models")
        << R"({"messagesSent": 3})" << 3 << QStringList(unassignedModel);
    QTest::newRow("of the same time, without use")
        << R"({"version": 1, "messagesSent": 0})" << 0 << QStringList();
    QTest::newRow("impossible figures")
        << R"({"version": 2, "messagesSent": -1, "requestCount": "5", "inputTokens": 2.5})" << 0
        << QStringList();
    QTest::newRow("an impossible model")
        << R"({"version": 2, "messagesSent": 4, "byModel": {"openai:gpt-6-luna": 5, "claude:claude-haiku-5-5": {}}})"
        << 4 << QStringList("claude:claude-haiku-5-5");
}

void TestAiUsage::validatesStoredUsage() {
    QFETCH(QString, kept);
    keep(kept);
    const AiUsageStats stats(*learner_->app->session);
    QTEST(int(stats.totals().messagesSent), "messages");
    QTEST(QStringList(stats.byModel().keys()), "models");
}

void TestAiUsage::countsPerModel() {
    keep({});
    auto &stats = learner_->app->session->service<AiUsageStats>();
    for (const auto &[time, tokens] :
        {std::pair(1000ms, std::optional<qint64>(300)), {1001ms, 100}, {1700ms, {}}}) {
        stats.recordInferenceStarted(AiModel::claudeSonnet);
        stats.recordInferenceDone(
            AiModel::claudeSonnet, time, {.inputTokens = -1, .outputTokens = tokens});
    }
    stats.recordToolCallExecuted(AiModel::openaiLuna, "search_words");
    stats.recordToolCallFailed(AiModel::openaiLuna, "search_words");
    const AiUsageStats kept(*learner_->app->session);
    QCOMPARE(kept.totals(), stats.totals());
    QCOMPARE(kept.byModel(), stats.byModel());

    learner_->app->router.go("/settings/ai-stats");
    const auto shown = [&](const char *key) {
        return learner_->find(key)->property("value").toString();
    };
    QVERIFY(learner_->sees("ai-stats-output-tokens"));
    QCOMPARE(shown("ai-stats-output-tokens"), "400 · some unreported");
    QCOMPARE(shown("ai-stats-input-tokens"), "Not reported");
    QCOMPARE(shown("ai-stats-avg-latency"), "1.2s");
    learner_->press("ai-stats-model-openai:gpt-6-luna");
    QCOMPARE(shown("ai-stats-output-tokens"), "0");
}

void TestAiUsage::reportsOnlyWithConsent() {
    Session &session = *learner_->app->session;
    const auto told = [this] { return server_.requests("POST", "/v1/telemetry/ai"); };
    session.service<AiUsageStats>().recordMessageSent(AiModel::openaiLuna);
    resultOf(session.service<AiPreferences>().telemetryConsent.set(true));
    session.service<AiUsageStats>().recordInferenceDone(
        AiModel::openaiLuna, 1200ms, {.outputTokens = 7});
    QTRY_COMPARE(told().size(), 1u);
    const dev::Json event = told()[0].json();
    QCOMPARE(event["event"], "chat.inference_done");
    QCOMPARE(event["payload"], (dev::Json{{"durationMs", 1200}, {"outputTokens", 7}}));
}

void TestAiUsage::countsForEachLearner() {
    learner_->app->session->service<AiUsageStats>().recordMessageSent(AiModel::openaiLuna);
    QVERIFY(AiUsageStats(*learner_->app->session).totals().hasActivity());
    resultOf(learner_->app->auth.signOut());
    server_.addAccount("other@b.c", "kotoba42");
    QVERIFY(learner_->comeIn("other@b.c", "kotoba42"));
    learner_->app->session->service<AiUsageStats>().recordToolCallFailed(AiModel::openaiLuna, "x");
    QCOMPARE(AiUsageStats(*learner_->app->session).totals().messagesSent, 0);

    resultOf(learner_->app->auth.signOut());
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
    const AiUsage mine = AiUsageStats(*learner_->app->session).totals();
    QVERIFY(mine.messagesSent > 0);
    QVERIFY(mine.toolFailures.value("x") == 0);
}

/// Earlier versions kept only the statistics of the latest learner.
void TestAiUsage::takesOverFormerStatistics() {
    auto &preferences = *learner_->app->platform.preferences;
    keep({});
    preferences.setText("ai_usage_stats_v1", R"({"messagesSent": 3})").detach();
    preferences.setText("ai_usage_stats_learner", "somebody else").detach();
    QCOMPARE(AiUsageStats(*learner_->app->session).totals().messagesSent, 0);
    preferences.setText("ai_usage_stats_learner", learner_->app->auth.userId()).detach();
    QCOMPARE(AiUsageStats(*learner_->app->session).totals().messagesSent, 3);
}

QTEST_MAIN(TestAiUsage)
#include "test_ai_usage.moc"
