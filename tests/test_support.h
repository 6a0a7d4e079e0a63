#pragma once
#include <QtTest>

// What holds for every test: CMake puts this file before each.

/// Waits for a condition, and tells whether it came to hold. It counts its own steps, not the time:
/// a busy machine takes longer for each, and one that was put to sleep takes none. Whoever waits
/// goes on at once when the thing is there, so patience costs only those who wait in vain. Outside
/// of a test, as in a bench, somebody sits before it and waits too: there it has less.
template <class Condition>
[[nodiscard]] bool waitUntil(Condition holds) {
    const int patience = QTest::runningTest() ? 4000 : 1000;
    for (int step = 0; step < patience && !holds(); ++step) {
        if (QTest::runningTest() && QTest::currentTestFailed()) return false;
        QTest::qWait(step < 100 ? 1 : 10);
    }
    return holds();
}

/// Fails the test. A bench, which has none, ends: what it would measure from here on isn't there.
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

/// From here on a warning fails the test. Qt has one that means nothing: it stops its clock twice
/// when the last animation to end was a pause.
inline void failOnWarnings() {
    QTest::failOnWarning(QRegularExpression("^(?!QUnifiedTimer::stopAnimationDriver)"));
}
