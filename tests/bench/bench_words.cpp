// How much longer the last page of 10,000 words holds up the screen than that of 100, and for how
// long a new question after it does. What the server takes is left out.
#include "learner.h"
#include "session.h"
#include "words_list.h"
#include <QAbstractEventDispatcher>
#include <ctime>

/// Milliseconds for which this thread has worked so far.
static double worked() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

/// Milliseconds for which the screen was held up, in the quickest of several runs.
struct Held {
    double lastPage = 1e9, newQuestion = 1e9;
};

class Bench {
public:
    Bench() : learner_(server_) {
        server_.addAccount("many@example.com", "kotoba42", 0);
        if (!learner_.comeIn("many@example.com", "kotoba42")) qFatal("Nobody could sign in");
    }

    /// Replaces the learner's words.
    void collect(int count) {
        const dev::Json me = learner_.app->session->userId.toStdString();
        server_.rows("delete from words where userId = :me", {{"me", me}});
        server_.rows(
            R"(with recursive n(i) as (select 1 union all select i + 1 from n where i < :count)
                        insert into words (id, userId, dictionaryEntryId, term, reading, meaning, createdAt, updatedAt)
                        select 'w' || i, :me, 'e' || i, '語' || i, 'ご' || i, 'word ' || i, datetime('now', -i || ' minutes') || 'Z', now() from n)",
            {{"me", me}, {"count", count}});
    }

    /// The learner scrolls through all words and asks for others.
    Held scroll() {
        Held best;
        for (int run = 0; run < 5; ++run) {
            reload();
            double page = 0;
            while (list().rows()->rowCount() < list().total()) {
                const int there = list().rows()->rowCount();
                page = work(
                    [this] {
                        QMetaObject::invokeMethod(learner_.find("words-list"), "positionViewAtEnd");
                    },
                    [&] { return list().rows()->rowCount() > there; });
            }
            best = {std::min(best.lastPage, page), std::min(best.newQuestion, reload())};
        }
        return best;
    }

private:
    double reload() {
        return work([this] { list().reload(); },
            [this] { return list().status() == ViewModel::Ready && !list().isOutdated(); });
    }
    /// The longest time without a pause for others.
    double work(const std::function<void()> &ask, const std::function<bool()> &done) {
        double since = worked(), longest = 0;
        QObject witness;
        const auto *events = QAbstractEventDispatcher::instance();
        QObject::connect(
            events, &QAbstractEventDispatcher::awake, &witness, [&] { since = worked(); });
        QObject::connect(events, &QAbstractEventDispatcher::aboutToBlock, &witness,
            [&] { longest = std::max(longest, worked() - since); });
        ask();
        waitUntil(done);
        learner_.window.grabWindow();
        return std::max(longest, worked() - since);
    }
    /// Works only when there is something to do.
    void waitUntil(const std::function<bool()> &done) {
        QEventLoop events;
        const auto watch = QObject::connect(&list(), &ViewModel::changed, &events, [&] {
            if (done()) events.quit();
        });
        events.exec();
        QObject::disconnect(watch);
    }
    WordsList &list() { return learner_.app->session->service<WordsList>(); }
    DevServer server_;
    Learner learner_;
};

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    Bench bench;
    bench.collect(100);
    const Held few = bench.scroll();
    bench.collect(10'000);
    const Held many = bench.scroll();
    std::printf(
        "The last page of 10,000 words: %.1f ms, of 100 words %.1f ms, ratio %.2f (at most 1.5)\n",
        many.lastPage, few.lastPage, many.lastPage / few.lastPage);
    std::printf("Other words after 10,000: %.1f ms, ratio %.2f (at most 1)\n", many.newQuestion,
        many.newQuestion / 8);
}
