#pragma once
#include <QAbstractEventDispatcher>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickWindow>
#include <cstdio>
#include <ctime>
#include <functional>

// What the benches measure with. Each limit is a ratio to something measured in the same run, so
// that it holds on every machine.

/// Prints a number beside its limit. `./bench` fails when one exceeds it.
inline void limit(const QString &what, double number, double most) {
    std::printf("%s %.3g (at most %g)%s\n", qPrintable(what), number, most,
        number > most ? "  EXCEEDED" : "");
    std::fflush(stdout);
}

struct Measurement {
    QString what;
    double value;
    const char *unit = "ms";
};

/// Prints a measurement, what it is compared with, and their ratio beside its limit.
inline void compare(const Measurement &measured, const Measurement &reference, double most) {
    const auto text = [](const Measurement &m) {
        return QString("%1 %2 %3").arg(m.what).arg(m.value, 0, 'g', 3).arg(m.unit);
    };
    limit(text(measured) + ", " + text(reference) + ": ratio", measured.value / reference.value,
        most);
}

inline double millisecondsOf(clockid_t clock) {
    timespec time;
    clock_gettime(clock, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}
/// Milliseconds of processor time that this thread has used. Other programs don't add to them.
inline double threadTime() { return millisecondsOf(CLOCK_THREAD_CPUTIME_ID); }
/// The same of all threads.
inline double processTime() { return millisecondsOf(CLOCK_PROCESS_CPUTIME_ID); }
/// For work that other processes do, or that waits.
inline double wallTime() { return millisecondsOf(CLOCK_MONOTONIC); }

/// Milliseconds of the quickest of several runs: whatever else the machine does only adds to them.
inline double quickest(const std::function<void()> &run, double (*clock)() = threadTime) {
    double best = 1e9;
    for (int i = 0; i < 9; ++i) {
        const double begin = clock();
        run();
        best = std::min(best, clock() - begin);
    }
    return best;
}

inline double median(std::vector<double> values) {
    std::nth_element(values.begin(), values.begin() + values.size() / 2, values.end());
    return values[values.size() / 2];
}

/// The longest processor time, in milliseconds, for which the event loop of this thread takes no
/// input during some work.
inline double longestBlock(const std::function<void()> &work) {
    double begin = threadTime(), longest = 0;
    const auto lap = [&] {
        const double now = threadTime();
        longest = std::max(longest, now - std::exchange(begin, now));
    };
    const QObject context;
    const auto *loop = QAbstractEventDispatcher::instance();
    QObject::connect(loop, &QAbstractEventDispatcher::awake, &context, lap);
    QObject::connect(loop, &QAbstractEventDispatcher::aboutToBlock, &context, lap);
    work();
    lap();
    return longest;
}

/// What the UI thread may take for a moment that nobody notices: the time in which Qt alone creates
/// and draws a page of 500 lines on this machine, about 8 ms on one of today.
inline Measurement pageOfText() {
    QQmlEngine engine;
    QQmlComponent component(&engine);
    component.setData(
        "import QtQuick\nColumn { Repeater { model: 500; Text { text: 'Line ' + index "
        "} } }",
        {});
    QQuickWindow window;
    window.resize(1120, 820);
    window.show();
    return {"a page of text", quickest([&] {
                const std::unique_ptr<QObject> page(component.create());
                qobject_cast<QQuickItem *>(page.get())->setParentItem(window.contentItem());
                window.grabWindow();
            })};
}
