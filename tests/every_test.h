#pragma once
#include <QtTest>

// What holds for every test: CMake puts this file before each.

/// Whoever waits goes on at once when the thing is there. So patience costs only those who wait in vain, and a busy machine may take its time.
constexpr int patience = 60'000;

/// Waits for a condition, and tells whether it came to hold.
template <class Condition>
[[nodiscard]] bool waitUntil(Condition holds) {
    const auto failed = [] { return QTest::runningTest() && QTest::currentTestFailed(); };
    return QTest::qWaitFor([&] { return holds() || failed(); }, patience) && holds();
}

#undef QTRY_VERIFY
#define QTRY_VERIFY(condition) do { (void)waitUntil([&] { return bool(condition); }); QVERIFY(condition); } while (false)
#undef QTRY_COMPARE
#define QTRY_COMPARE(actual, expected) do { (void)waitUntil([&] { return (actual) == (expected); }); QCOMPARE(actual, expected); } while (false)

/// From here on a warning fails the test. Qt has one that means nothing: it stops its clock twice when the last animation to end was a pause.
inline void failOnWarnings() { QTest::failOnWarning(QRegularExpression("^(?!QUnifiedTimer::stopAnimationDriver)")); }
