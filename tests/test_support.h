#pragma once
#include <QtTest>
#include <nlohmann/json.hpp>

// Included in every test by CMake.

/// Shows JSON in the messages of QCOMPARE.
template <>
inline char *QTest::toString(const nlohmann::ordered_json &json) {
    return toString(json.dump().c_str());
}
// What takes a second to compile is compiled here once, instead of in each test that compares JSON.
static_assert(!QTypeTraits::has_ostream_operator_v<QDebug, nlohmann::ordered_json>);
inline QMetaType typeOfJson() { return QMetaType::fromType<nlohmann::ordered_json>(); }

/// Waits for a condition and returns whether it was met. The timeout counts iterations instead of
/// time, so that it is longer on a busy machine. Benchmarks have a shorter one.
template <class Condition>
[[nodiscard]] bool waitUntil(Condition holds) {
    const int patience = QTest::runningTest() ? 4000 : 1000;
    for (int step = 0; step < patience && !holds(); ++step) {
        if (QTest::runningTest() && QTest::currentTestFailed()) return false;
        QTest::qWait(step < 100 ? 1 : 10);
    }
    return holds();
}

/// Fails the test, or ends a benchmark, which would measure the wrong thing.
inline void failOrEnd(const QString &reason) {
    if (!QTest::runningTest()) qFatal("%s", qPrintable(reason));
    QTest::qFail(qPrintable(reason), __FILE__, __LINE__);
}

#undef QTRY_VERIFY
#define QTRY_VERIFY(condition)                            \
    do {                                                  \
        (void)waitUntil([&] { return bool(condition); }); \
        QVERIFY(condition);                               \
    } while (false)
#undef QTRY_COMPARE
#define QTRY_COMPARE(actual, expected)                           \
    do {                                                         \
        (void)waitUntil([&] { return (actual) == (expected); }); \
        QCOMPARE(actual, expected);                              \
    } while (false)

/// Makes warnings fail the test from now on, except for a harmless one of Qt's animation timer.
inline void failOnWarnings() {
    QTest::failOnWarning(QRegularExpression("^(?!QUnifiedTimer::stopAnimationDriver)"));
}
