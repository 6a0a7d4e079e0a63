#pragma once
#include <QAbstractEventDispatcher>
#include <QQmlComponent>
#include <QQmlEngine>
#include <QQuickItem>
#include <QQuickWindow>
#include <cstdio>
#include <ctime>
#include <functional>

// Helpers for benchmarks. Each limit is a ratio to a reference measured in the same run, so that it
// holds on every machine.

/// Prints a value and its limit. `./bench` fails if a limit is exceeded.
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

/// Prints a measurement, its reference, and their ratio with its limit.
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
/// CPU time of this thread in milliseconds. Other programs don't add to it.
inline double threadTime() { return millisecondsOf(CLOCK_THREAD_CPUTIME_ID); }
/// CPU time of all threads in milliseconds.
inline double processTime() { return millisecondsOf(CLOCK_PROCESS_CPUTIME_ID); }
/// Wall-clock time in milliseconds, for work that waits or runs in other processes.
inline double wallTime() { return millisecondsOf(CLOCK_MONOTONIC); }

/// The minimum of several runs in milliseconds, since other load only adds to it.
inline double quickest(
    const std::function<void()> &run, double (*clock)() = threadTime, int runs = 9) {
    double best = 1e9;
    for (int i = 0; i < runs; ++i) {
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

/// The longest CPU time, in milliseconds, for which some work keeps the event loop of this thread
/// from handling input.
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

/// The reference for delays that nobody notices: the time in which Qt creates and draws a page of
/// 500 lines, about 8 ms on a current machine.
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
