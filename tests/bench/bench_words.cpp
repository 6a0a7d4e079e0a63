// How long the UI thread is blocked by the last page of 10,000 words, compared with 100, and by the
// reload after it. Excludes the server.
#include "features/words/words_list.h"
#include "learner.h"
#include "measure.h"
#include "session.h"

/// Milliseconds for which the UI thread was blocked; the minimum of several runs.
struct Blocked {
    double lastPage = 1e9, reload = 1e9;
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

    /// Scrolls to the end of the list, then reloads it.
    Blocked scroll() {
        Blocked best;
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
            best = {std::min(best.lastPage, page), std::min(best.reload, reload())};
        }
        return best;
    }

private:
    double reload() {
        return work([this] { list().reload(); },
            [this] { return list().status() == ViewModel::Ready && !list().isBeingReplaced(); });
    }
    double work(const std::function<void()> &ask, const std::function<bool()> &done) {
        return longestBlock([&] {
            ask();
            waitUntil(done);
            learner_.window.grabWindow();
        });
    }
    /// Blocks until the next event, unlike `QTest::qWait`, which would add CPU time.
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
    const Blocked few = bench.scroll();
    bench.collect(10'000);
    const Blocked many = bench.scroll();
    compare({"The last page of 10,000 words", many.lastPage}, {"of 100 words", few.lastPage}, 1.5);
    compare({"Replacing a list of 10,000 words", many.reload}, {"of 100 words", few.reload}, 1.5);
}
