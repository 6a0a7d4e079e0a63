#include "domain/scan/segment_refiner.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "features/ai/keys/api_key.h"
#include "features/ai/keys/byok_key_storage.h"
#include "learner.h"
#include "result_of.h"

using Failure = std::optional<SegmentRefineFailure>;
Q_DECLARE_METATYPE(Failure)

/// The emulated models execute commands in the text.
class TestScanRefiner : public QObject {
    Q_OBJECT
private slots:
    void initTestCase();
    void refinesWithConsent();
    void neverFails_data();
    void neverFails();
    void stopsWhenCancelled();
    void cleanupTestCase() { learner_.reset(); }

private:
    SegmentRefiner &refiner() { return learner_->app->session->service<SegmentRefiner>(); }
    AiChatSettings &settings() { return learner_->app->session->service<AiChatSettings>(); }
    void choose(AiProvider provider, const QString &key) {
        resultOf(settings().provider.set(provider));
        resultOf(settings().acceptModelConsent(settings().selectedModel()));
        resultOf(learner_->app->session->service<ByokKeyStorage>().write(provider, key));
    }

    DevServer server_;
    std::unique_ptr<Learner> learner_;
    const QStringList candidates_{"食べ", "る", "魚"};
};

void TestScanRefiner::initTestCase() {
    server_.addAccount("a@b.c", "kotoba42");
    learner_ = std::make_unique<Learner>(server_);
    QVERIFY(learner_->comeIn("a@b.c", "kotoba42"));
}

void TestScanRefiner::refinesWithConsent() {
    resultOf(settings().enableAi());
    QVERIFY(!refiner().refine);
    choose(AiProvider::claude, "sk-ant-abcdefgh1234");
    QCOMPARE(refiner().vendor, "Anthropic");
    choose(AiProvider::openai, "sk-abcdefgh1234");
    QCOMPARE(refiner().vendor, "OpenAI");
    resultOf(settings().disableAi());
    QVERIFY(!refiner().refine);
    resultOf(settings().enableAi());
}

void TestScanRefiner::neverFails_data() {
    QTest::addColumn<AiProvider>("provider");
    QTest::addColumn<QString>("key");
    QTest::addColumn<QString>("text");
    QTest::addColumn<QStringList>("terms");
    QTest::addColumn<Failure>("failure");
    for (const AiProvider provider : {AiProvider::openai, AiProvider::claude}) {
        const auto row = [&](const char *name, const QString &text, const QStringList &terms,
                             Failure failure = {}, const QString &rest = "abcdefgh1234") {
            QTest::addRow("%s: %s", qPrintable(labelOf(provider)), name)
                << provider << keyPrefix(provider) + rest << text << terms << failure;
        };
        row("tidied", "魚を食べる\n/say {\"terms\": [\"食べる\", \"\", 7, \"魚\"]}",
            {"食べる", "魚"});
        row("invented", "魚を食べる\n/say {\"terms\": [\"\\u72ac\"]}", candidates_);
        row("something else", "魚を食べる\n/say The words are fine.", candidates_,
            SegmentRefineFailure::Other);
        row("cut off", "魚を食べる\n/say {\"terms\": [\"食べる\"]}\n/long", candidates_,
            SegmentRefineFailure::Other);
        row("without credit", "魚を食べる\n/credit", candidates_, SegmentRefineFailure::Billing);
        row("with a wrong key", "魚を食べる", candidates_, SegmentRefineFailure::Key,
            "wrong-abcdefgh");
    }
}

void TestScanRefiner::neverFails() {
    QFETCH(AiProvider, provider);
    QFETCH(QString, key);
    QFETCH(QString, text);
    choose(provider, key);
    const SegmentRefineResult result = resultOf(refiner().refine(candidates_, text, {}));
    QTEST(result.terms, "terms");
    QTEST(result.failure, "failure");
}

void TestScanRefiner::stopsWhenCancelled() {
    choose(AiProvider::openai, "sk-abcdefgh1234");
    server_.injectFault({.path = "/openai/v1/responses", .delay = std::chrono::seconds(5)});
    std::stop_source stop;
    const auto refining = refiner().refine(candidates_, "魚を食べる", stop.get_token());
    QTest::qWait(100);
    stop.request_stop();
    QTRY_VERIFY(refining.settled());
    QCOMPARE(resultOf(refining).terms, candidates_);
    QVERIFY(!resultOf(refining).failure);
}

QTEST_MAIN(TestScanRefiner)
#include "test_scan_refiner.moc"
