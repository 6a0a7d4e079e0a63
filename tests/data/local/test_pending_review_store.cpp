#include "core/json/codec.h"
#include "core/waiting.h"
#include "data/local/pending_review_store.h"
#include "full_disk.h"
#include "result_of.h"
#include <QTemporaryDir>
#include <QtTest>

/// Records requests, and responds or fails asynchronously.
struct Server : QObject {
    QStringList arrived;
    std::function<void(const QString &id)> mayFail = [](auto &) {};

    Task<RecordReviewResponse> take(QString id) {
        arrived += id;
        co_await pause(*this, std::chrono::milliseconds(1));
        mayFail(id);
        co_return {.reviewId = id, .revision = arrived.size()};
    }
    PendingReviewStore::SendReview review = [this](RecordReviewRequest record) {
        return take(record.reviewId.value_or("unnamed"));
    };
    PendingReviewStore::SendCorrection correct = [this](QString id, CorrectReviewRequest request) {
        return take(id + " from " + QString::number(request.expectedRevision));
    };
};

class TestPendingReviewStore : public QObject {
    Q_OBJECT
    QTemporaryDir folder_;
    std::optional<Preferences> preferences_;
    bool active_ = true;
    std::optional<PendingReviewStore> store_;
    std::optional<Server> server_;
    Server offline_, other_;
    int users_ = 0;

    void restart();
    void keep(RecordReviewRequest record);
    void keep(const QString &id, qint64 revision, RecordReviewRequest record);
    QStringList kept() const;

private slots:
    void initTestCase() {
        offline_.mayFail = [](auto &) {
            throw HttpFailure(HttpFailure::ConnectionError, "offline");
        };
    }
    void init();
    void cleanup();
    void keepsReviewsAcrossRestarts();
    void migratesEarlierVersions();
    void removesSentReviewOfEarlierVersion();
    void reportsDamagedRatings_data();
    void reportsDamagedRatings();
    void waitsWithHeldRating();
    void sharesConcurrentRequests();
    void worksOnFullDisk();
    void keepsRetryableReviews_data();
    void keepsRetryableReviews();
    void skipsReviewsRemovedMeanwhile();
    void sendsCorrectionsAfterTheirReviews();
    void keepsCorrections_data();
    void keepsCorrections();
    void isInactiveAfterSignOut();
};

static RecordReviewRequest review(
    std::optional<QString> id, std::optional<QString> day = "2026-07-01") {
    return {.cardState = 2,
        .cardType = "word",
        .difficulty = 5,
        .easeFactor = 2.5,
        .intervalDays = 3,
        .nextReview = Moment(std::chrono::days(20'000)),
        .quality = 3,
        .reviewId = id,
        .scheduledDays = 3,
        .stability = 0.1 + 0.2,
        .studyDate = day,
        .wordId = "猫"};
}

void TestPendingReviewStore::init() {
    active_ = true;
    if (!preferences_) preferences_.emplace(folder_.path());
    store_.emplace(
        *preferences_, "learner" + QString::number(++users_), [this] { return active_; });
    server_.emplace();
}
void TestPendingReviewStore::cleanup() { store_.reset(); }

QStringList TestPendingReviewStore::kept() const {
    QStringList ids;
    for (const auto &record : store_->load()) ids += record.reviewId.value_or("unnamed");
    for (const auto &[id, request] : store_->loadCorrections())
        ids += id + " from " + QString::number(request.expectedRevision);
    return ids;
}

/// Rates without a connection.
void TestPendingReviewStore::keep(RecordReviewRequest record) {
    QVERIFY_THROWS_EXCEPTION(HttpFailure, resultOf(store_->sendReview(record, offline_.review)));
}
void TestPendingReviewStore::keep(const QString &id, qint64 revision, RecordReviewRequest record) {
    QVERIFY_THROWS_EXCEPTION(
        HttpFailure, resultOf(store_->sendCorrection(id, {revision, record}, offline_.correct)));
}

void TestPendingReviewStore::restart() {
    store_.reset();
    preferences_.reset();
    preferences_.emplace(folder_.path());
    store_.emplace(*preferences_, "learner" + QString::number(users_), [this] { return active_; });
}

void TestPendingReviewStore::keepsReviewsAcrossRestarts() {
    const auto first = review("a"), second = review("b");
    keep(first);
    keep(second);
    keep(first);
    keep("a", 1, second);
    restart();
    QCOMPARE(store_->load(), QList({first, second}));
    resultOf(store_->sendReview(first, other_.review));
    keep(review("c"));
    restart();
    QCOMPARE(kept(), QStringList({"b", "c", "a from 1"}));
}

void TestPendingReviewStore::migratesEarlierVersions() {
    const QString json =
        R"({"cardState":2,"cardType":"word","difficulty":5.0,"easeFactor":2.5,"elapsedDays":0,"intervalDays":3.0,)"
        R"("lapses":0,"learningSteps":0,"nextReview":"2024-10-04T00:00:00.000Z","quality":3,"reviewId":"%1","scheduledDays":3,)"
        R"("snapshot":null,"stability":0.30000000000000004,"studyDate":"2026-07-01","wordId":"猫"})";
    const QString correction =
        R"({"reviewId":"a","request":{"expectedRevision":1,"review":)" + json.arg("b") + "}}";
    const QString key = "quelta_pending_reviews_v2:learner" + QString::number(users_);
    resultOf(preferences_->setList(key, {json.arg("a"), "unreadable", json.arg("b")}));
    resultOf(preferences_->setList(key + ":corrections", {correction}));
    const QStringList all{"a", "b", "a from 1"};
    {
        // nothing is written in this run, as if the program was killed at once
        const FullDisk full;
        restart();
        QCOMPARE(kept(), all);
        store_.reset();
        preferences_.reset();
    }
    for (int i = 0; i < 2; ++i) {
        restart();
        QCOMPARE(kept(), all);
        QCOMPARE(preferences_->list(key) + preferences_->list(key + ":corrections"), QStringList());
    }
    resultOf(store_->sendReview(review("a"), other_.review));
    resultOf(store_->sendCorrection("a", {1, review("b")}, other_.correct));
    restart();
    QCOMPARE(kept(), QStringList("b"));
}

/// It lacks a field that this version would write.
void TestPendingReviewStore::removesSentReviewOfEarlierVersion() {
    Json stored = encode(review("a"));
    stored.erase("snapshot");
    resultOf(preferences_->setList(
        "quelta_pending_reviews_v2:learner" + QString::number(users_), {jsonText(stored)}));
    restart();
    resultOf(store_->drainReviewsWith(server_->review));
    QCOMPARE(kept(), QStringList());
}

void TestPendingReviewStore::reportsDamagedRatings_data() {
    QTest::addColumn<QByteArray>("damage");
    QTest::newRow("other letters") << QByteArray(10, '\0');
    QTest::newRow("a lost page of the file") << QByteArray(4096, '\xff');
}

/// Once, and without losing the others.
void TestPendingReviewStore::reportsDamagedRatings() {
    QFETCH(QByteArray, damage);
    auto damaged = review("b");
    damaged.wordId = QString(50'000, 'x');
    for (const auto &each : {review("a"), damaged, review("c")}) keep(each);
    store_.reset();
    preferences_.reset();
    QFile file(folder_.filePath("preferences.db"));
    QVERIFY(file.open(QFile::ReadWrite));
    const qint64 place = file.readAll().indexOf(QByteArray(4000, 'x'));
    QVERIFY(place > 0);
    file.seek(place / 4096 * 4096 + (damage.size() < 4096 ? 100 : 0));
    file.write(damage);
    file.close();
    for (const int times : {1, 0}) {
        restart();
        const QSignalSpy told(&*preferences_, &Preferences::damaged);
        QCOMPARE(kept(), QStringList({"a", "c"}));
        resultOf(preferences_->change({}));
        QCOMPARE(told.size() > 0, times > 0);
    }
}

/// That of an answered card, which the learner may still change.
void TestPendingReviewStore::waitsWithHeldRating() {
    store_->hold(review("a"));
    QVERIFY(store_->isEmpty());
    resultOf(store_->drainReviewsWith(server_->review));
    QCOMPARE(server_->arrived, QStringList());
    QVERIFY(store_->release() && !store_->isEmpty());
    resultOf(store_->drainReviewsWith(server_->review));
    QCOMPARE(server_->arrived, QStringList("a"));
}

void TestPendingReviewStore::sharesConcurrentRequests() {
    keep(review("a"));
    const auto first = store_->sendReview(review("a"), server_->review),
               second = store_->sendReview(review("a"), server_->review);
    const auto drain = store_->drainReviewsWith(server_->review);
    QCOMPARE(resultOf(first), resultOf(second));
    resultOf(drain);
    QCOMPARE(server_->arrived, QStringList("a"));
    QVERIFY(kept().isEmpty());
}

void TestPendingReviewStore::worksOnFullDisk() {
    for (const char *id : {"a", "b"}) keep(review(id));
    keep("c", 1, review("c"));
    const FullDisk full;
    restart();
    resultOf(store_->sendReview(review("d"), server_->review));
    keep(review("e"));
    resultOf(store_->drainReviewsWith(server_->review));
    resultOf(store_->drainCorrectionsWith(server_->correct));
    QCOMPARE(server_->arrived, QStringList({"d", "a", "b", "e", "c from 1"}));
    QVERIFY(kept().isEmpty());
}

static void failures() {
    QTest::addColumn<std::function<void()>>("fail");
    QTest::addColumn<bool>("stays");
    QTest::addColumn<bool>("staysUnnamed");
    QTest::addColumn<bool>("silent");  // no response, so don't try the others
    const auto kind = [](HttpFailure::Kind kind) {
        return std::function([=] { throw HttpFailure(kind, "failed"); });
    };
    const auto answer = [](int status, const char *body = "") {
        return std::function(
            [=] { throw HttpFailure(HttpResponse{.status = status, .body = body}); });
    };
    QTest::newRow("no connection") << kind(HttpFailure::ConnectionError) << true << true << true;
    QTest::newRow("nobody answers the call")
        << kind(HttpFailure::ConnectionTimeout) << true << true << true;
    QTest::newRow("no answer in time")
        << kind(HttpFailure::ReceiveTimeout) << true << false << true;
    QTest::newRow("locked keychain") << kind(HttpFailure::Unknown) << true << true << false;
    QTest::newRow("bad certificate") << kind(HttpFailure::BadCertificate) << true << true << true;
    QTest::newRow("cancelled") << kind(HttpFailure::Cancelled) << true << true << false;
    QTest::newRow("session expired") << answer(401) << true << true << false;
    QTest::newRow("request timed out") << answer(408) << true << true << false;
    QTest::newRow("too many requests") << answer(429) << true << true << false;
    QTest::newRow("server broken") << answer(503) << true << false << false;
    QTest::newRow("a gateway gave up") << answer(524) << true << false << true;
    QTest::newRow("redirected to a log-in page") << answer(302) << true << true << false;
    QTest::newRow("page of a gateway")
        << answer(403, "<html>Forbidden</html>") << true << true << false;
    QTest::newRow("a gateway's own JSON")
        << answer(404, R"({"detail":"Not Found"})") << true << true << false;
    QTest::newRow("a proxy wants a password") << answer(407) << true << true << false;
    QTest::newRow("somebody else took it")
        << std::function([] { throw JsonFormatError("not JSON"); }) << true << true << false;
    QTest::newRow("refused") << answer(400, R"({"code":"INVALID_INPUT"})") << false << false
                             << false;
    QTest::newRow("superseded") << std::function([] { throw ReviewSuperseded(); }) << false << false
                                << false;
    QTest::newRow("conflict") << answer(409, R"({"code":"REVISION_CONFLICT"})") << false << false
                              << false;
}

void TestPendingReviewStore::keepsRetryableReviews_data() { failures(); }
void TestPendingReviewStore::keepsRetryableReviews() {
    QFETCH(std::function<void()>, fail);
    QFETCH(bool, stays);
    QFETCH(bool, staysUnnamed);
    QFETCH(bool, silent);
    for (const auto &record : {review("a"), review({}), review("undated", {}), review("b")})
        keep(record);
    server_->mayFail = [&](const QString &id) {
        if (id != "b") fail();
    };
    QCOMPARE(resultOf(store_->drainReviewsWith(server_->review)), !silent);
    QCOMPARE(server_->arrived, silent ? QStringList("a") : QStringList({"a", "unnamed", "b"}));
    QStringList expected{"undated"};
    if (staysUnnamed || silent) expected.prepend("unnamed");
    if (stays) expected.prepend("a");
    if (silent) expected += "b";
    QCOMPARE(kept(), expected);
    try {
        fail();
    } catch (const std::exception &) {
        QCOMPARE(isReplayableReviewFailure(std::current_exception()), staysUnnamed);
    }
}

void TestPendingReviewStore::skipsReviewsRemovedMeanwhile() {
    for (const char *id : {"a", "b"}) keep(review(id));
    for (const char *id : {"c", "d"}) keep(id, 1, review(id));
    server_->mayFail = [&](auto &) { resultOf(store_->sendReview(review("b"), other_.review)); };
    resultOf(store_->drainReviewsWith(server_->review));
    server_->mayFail = [&](auto &) {
        resultOf(store_->sendCorrection("d", {1, review("d")}, other_.correct));
    };
    resultOf(store_->drainCorrectionsWith(server_->correct));
    QCOMPARE(server_->arrived, QStringList({"a", "c from 1"}));
    QVERIFY(kept().isEmpty());
}

void TestPendingReviewStore::sendsCorrectionsAfterTheirReviews() {
    keep(review("a"));
    keep("a", 1, review("a"));
    resultOf(store_->drainCorrectionsWith(server_->correct));
    QVERIFY(server_->arrived.isEmpty());
    resultOf(store_->drainReviewsWith(server_->review));
    resultOf(store_->drainCorrectionsWith(server_->correct));
    QCOMPARE(server_->arrived, QStringList({"a", "a from 1"}));
    QVERIFY(kept().isEmpty());
}

void TestPendingReviewStore::keepsCorrections_data() { failures(); }
void TestPendingReviewStore::keepsCorrections() {
    QFETCH(std::function<void()>, fail);
    QFETCH(bool, stays);
    QFETCH(bool, silent);
    for (const char *id : {"a", "b"})
        for (const int revision : {1, 2}) keep(id, revision, review(id));
    server_->mayFail = [&](const QString &id) {
        if (id.startsWith('a')) fail();
    };
    QCOMPARE(resultOf(store_->drainCorrectionsWith(server_->correct)), !silent);
    QCOMPARE(server_->arrived,
        silent ? QStringList("a from 1") : QStringList({"a from 1", "b from 1", "b from 2"}));
    QCOMPARE(kept(),
        silent      ? QStringList({"a from 1", "a from 2", "b from 1", "b from 2"})
            : stays ? QStringList({"a from 1", "a from 2"})
                    : QStringList());
}

void TestPendingReviewStore::isInactiveAfterSignOut() {
    keep(review("a"));
    keep(review("b"));
    server_->mayFail = [&](auto &) { active_ = false; };
    resultOf(store_->drainReviewsWith(server_->review));
    QVERIFY_THROWS_EXCEPTION(
        ReviewAccountInactive, resultOf(store_->sendReview(review("c"), server_->review)));
    QVERIFY(store_->load().isEmpty());
    QCOMPARE(server_->arrived, QStringList("a"));
    active_ = true;
    QCOMPARE(kept(), QStringList({"a", "b"}));
}

QTEST_GUILESS_MAIN(TestPendingReviewStore)
#include "test_pending_review_store.moc"
