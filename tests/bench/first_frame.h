#pragma once
#include <QElapsedTimer>
#include <QFile>
#include <QQuickWindow>
#include <QTimer>
#include <cstdio>

/// Reports the first frame to the benchmark, then the memory usage and the longest blocking of the
/// UI in the next second.
inline void reportFirstFrame(QQuickWindow &window, std::function<bool()> there) {
    QObject::connect(
        &window, &QQuickWindow::frameSwapped, &window, [&window, there, done = false]() mutable {
            if (done) return;
            if (!there()) return window.update();
            done = true;
            std::puts("frame");
            std::fflush(stdout);

            auto *clock = new QTimer(&window);
            clock->setTimerType(Qt::PreciseTimer);
            struct Pulse {
                QElapsedTimer last, total;
                double longest = 0;
            };
            auto pulse = std::make_shared<Pulse>();
            pulse->last.start();
            pulse->total.start();
            QObject::connect(clock, &QTimer::timeout, &window, [pulse] {
                pulse->longest =
                    std::max(pulse->longest, double(pulse->last.nsecsElapsed()) / 1e6 - 1);
                pulse->last.start();
                if (pulse->total.elapsed() < 1000) return;
                QFile memory("/proc/self/smaps_rollup");
                if (!memory.open(QFile::ReadOnly)) return;
                long resident = 0;
                for (const QByteArray &line : memory.readAll().split('\n'))
                    if (line.startsWith("Rss:"))
                        resident = line.mid(4).trimmed().split(' ')[0].toLong();
                std::printf("%ld %.1f\n", resident, pulse->longest);
                std::fflush(stdout);
                std::_Exit(0);
            });
            clock->start(1);
        });
}
