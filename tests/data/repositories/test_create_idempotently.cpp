#include "create_idempotently.h"
#include "result_of.h"

class TestCreateIdempotently : public QObject {
    Q_OBJECT
private slots:
    void detectsOwnCreation_data();
    void detectsOwnCreation();

private:
    Task<int> make() {
        throw answers_.at(asked_++);
        co_return 0;
    }
    Task<std::optional<int>> find() {
        co_return asked_ >= thereAfter_ ? std::optional(7) : std::nullopt;
    }
    QList<HttpFailure> answers_;
    int asked_ = 0, thereAfter_ = 0;
    LostCreations<int> lost_;
};

static const auto lost = HttpFailure(HttpFailure::ReceiveTimeout, "nobody answered"),
                  refused = HttpFailure({.status = 409});

void TestCreateIdempotently::detectsOwnCreation_data() {
    QTest::addColumn<QList<HttpFailure>>("answers");  // consecutive responses
    // number of requests after which the object exists
    QTest::addColumn<int>("thereAfter");
    QTest::addColumn<bool>("made");
    QTest::newRow("there before") << QList{refused} << 0 << false;
    QTest::newRow("made, but the answer was lost") << QList{lost} << 1 << true;
    QTest::newRow("made late, while it was asked for again") << QList{lost, refused} << 2 << true;
    QTest::newRow("refused after a lost request") << QList{lost, refused} << 9 << false;
    QTest::newRow("made by the last request") << QList{lost, lost, lost} << 3 << true;
    QTest::newRow("nobody answers") << QList{lost, lost, lost} << 9 << false;
}

void TestCreateIdempotently::detectsOwnCreation() {
    QFETCH(QList<HttpFailure>, answers);
    QFETCH(int, thereAfter);
    QFETCH(bool, made);
    answers_ = answers;
    thereAfter_ = thereAfter;
    asked_ = 0;
    lost_.clear();
    const auto result = createIdempotently<int, int>(
        *this, lost_, "name", 0, [this] { return make(); }, [this](auto) { return find(); });
    if (made) QCOMPARE(resultOf(result), 7);
    else QVERIFY_THROWS_EXCEPTION(HttpFailure, resultOf(result));
    QCOMPARE(asked_, answers.size());
}

QTEST_GUILESS_MAIN(TestCreateIdempotently)
#include "test_create_idempotently.moc"
