// How long the last page of a learner's words holds up the screen when it comes to 10,000 others. What the server takes is left out.
#include "learner.h"
#include "session.h"
#include "words_list.h"
#include <ctime>

/// Milliseconds for which this thread has worked so far.
static double worked() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

class Bench {
public:
    Bench() : learner_(server_) {
        server_.addAccount("many@example.com", "kotoba42", 0);
        learner_.comeIn("many@example.com", "kotoba42");
    }

    /// Replaces the learner's words.
    void collect(int count) {
        const dev::Json me = learner_.app->session->userId.toStdString();
        server_.rows("delete from words where userId = :me", {{"me", me}});
        server_.rows(R"(with recursive n(i) as (select 1 union all select i + 1 from n where i < :count)
                        insert into words (id, userId, dictionaryEntryId, term, reading, meaning, createdAt, updatedAt)
                        select 'w' || i, :me, 'e' || i, '語' || i, 'ご' || i, 'word ' || i, datetime('now', -i || ' minutes') || 'Z', now() from n)",
                     {{"me", me}, {"count", count}});
    }

    /// Milliseconds of work until one of the last pages is seen, once the learner has scrolled to it.
    double last() {
        list().reload();
        waitUntil([this] { return list().status() == ViewModel::Ready && !list().isOutdated(); });
        double best = 1e9;
        while (list().rows()->rowCount() < list().total()) {
            const int there = list().rows()->rowCount();
            const double before = worked();
            list().more();
            waitUntil([&] { return list().rows()->rowCount() > there; });
            learner_.window.grabWindow();
            if (there + 100 >= list().total()) best = std::min(best, worked() - before);
        }
        return best;
    }

private:
    /// Works only when there is something to do.
    void waitUntil(const std::function<bool()> &done) {
        QEventLoop events;
        const auto watch = QObject::connect(&list(), &ViewModel::changed, &events, [&] { if (done()) events.quit(); });
        events.exec();
        QObject::disconnect(watch);
    }
    WordsList &list() { return learner_.app->session->the<WordsList>(); }
    DevServer server_;
    Learner learner_;
};

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    Bench bench;
    bench.collect(10'000);
    const double last = bench.last();
    std::printf("The last page of 10,000 words: %.1f ms, ratio %.2f (at most 1)\n", last, last / 8);
}
