#include "core/background.h"
#include "core/view_model.h"
#include "core/waiting.h"
#include <QtTest>
#include <thread>

using namespace std::chrono_literals;

struct Failed : std::runtime_error {
    using std::runtime_error::runtime_error;
};

static Task<int> answerAfter(QObject &owner, int ms) {
    co_await pause(owner, std::chrono::milliseconds(ms));
    co_return ms;
}
static Task<int> failAfter(QObject &owner, int ms) {
    co_await pause(owner, std::chrono::milliseconds(ms));
    throw Failed(std::to_string(ms));
}

class TestTask : public QObject {
    Q_OBJECT
private slots:
    void resumesAllWaitingCoroutines();
    void reportsEachFailureOnce();
    void cancelsWithOwner();
    void newerRunSupersedesOlder();
    void droppedPromiseCancelsWaiting();
    void deliversFailureOnAwaitingThread();
    void supersededRunIsNotBusy();
    void limitsWait_data();
    void limitsWait();
    void waitsForCondition();
    void cancelsWhenSenderIsDestroyed();
};

static Task<> sum(QObject &, const Task<int> shared, int &into) { into += co_await shared; }

void TestTask::resumesAllWaitingCoroutines() {
    QObject owner;
    int total = 0;
    const auto shared = answerAfter(owner, 2);
    sum(owner, shared, total).detach();
    sum(owner, shared, total).detach();
    QTRY_COMPARE(total, 4);
}

static Task<> both(QObject &owner, std::string &first) {
    const auto slow = failAfter(owner, 10), quick = failAfter(owner, 1);
    try {
        co_await slow;
        co_await quick;
    } catch (const Failed &failure) { first = failure.what(); }
}

void TestTask::reportsEachFailureOnce() {
    QObject owner;
    int reported = 0;
    const auto before = std::exchange(unhandledFailure, [&](auto) { ++reported; });
    std::string first;
    both(owner, first).detach();
    QTRY_COMPARE(first, "10");
    QCOMPARE(reported, 0);
    failAfter(owner, 1).detach();
    QTRY_COMPARE(reported, 1);
    unhandledFailure = before;
}

struct Counter : QObject {
    int count = 0;
    Task<> tick(int &ended) {
        struct Note {
            int &n;
            ~Note() { ++n; }
        } note{ended};
        for (;;) {
            co_await pause(*this, 1ms);
            ++count;
        }
    }
};

void TestTask::cancelsWithOwner() {
    int ended = 0;
    {
        Counter counter;
        counter.tick(ended).detach();
        QTRY_VERIFY(counter.count > 2);
    }
    QTRY_COMPARE(ended, 1);
}

static Task<> store(QObject &owner, int ms, int &into, Run) {
    into = co_await answerAfter(owner, ms);
}

void TestTask::newerRunSupersedesOlder() {
    QObject owner;
    LatestOnly loads;
    int seen = 0;
    store(owner, 20, seen, loads.start()).detach();
    store(owner, 1, seen, loads.start()).detach();
    QTRY_COMPARE(seen, 1);
    QTest::qWait(40);
    QCOMPARE(seen, 1);
}

static Task<> waitFor(QObject &, Task<int> answer, bool &ended) {
    struct Note {
        bool &n;
        ~Note() { n = true; }
    } note{ended};
    co_await answer;
}

void TestTask::droppedPromiseCancelsWaiting() {
    QObject owner;
    bool ended = false;
    {
        Promise<int> dropped;
        waitFor(owner, dropped.wait(), ended).detach();
    }
    QTRY_VERIFY(ended);
}

void TestTask::deliversFailureOnAwaitingThread() {
    const int many = 20000;
    std::atomic<int> here = 0, elsewhere = 0;
    const auto before = std::exchange(unhandledFailure,
        [&](auto) { ++(QThread::currentThread() == qApp->thread() ? here : elsewhere); });
    for (int i = 0; i < many; ++i) {
        inBackground([] { throw Failed("x"); }).detach();
        if (i % 8 == 0) QCoreApplication::processEvents();
    }
    QTRY_COMPARE(here + elsewhere, many);
    QCOMPARE(elsewhere.load(), 0);
    unhandledFailure = before;
}

struct Worker : ViewModel {
    Worker() : ViewModel(Ready) {}
    LatestOnly runs;
    Task<> work(Run) { co_await pause(*this, 5ms); }
    Task<> act() { co_await failureOf(work(runs.start())); }
};

void TestTask::supersededRunIsNotBusy() {
    Worker worker;
    worker.act().detach();
    QVERIFY(worker.busy());
    worker.runs.cancel();
    QTRY_VERIFY(!worker.busy());
}

static Task<> note(QObject &owner, Task<int> work, std::chrono::milliseconds time,
    std::stop_token stop, std::optional<bool> &inTime) {
    inTime = co_await waitWithTimeout(owner, time, work, stop);
}

void TestTask::limitsWait_data() {
    QTest::addColumn<bool>("ends");
    QTest::addColumn<bool>("fails");
    QTest::addColumn<bool>("stopped");
    QTest::addColumn<int>("limit");
    QTest::addColumn<bool>("inTime");
    const int long_ = 1000 * 60 * 60;
    QTest::newRow("the work ends") << true << false << false << long_ << true;
    QTest::newRow("the work fails") << true << true << false << long_ << true;
    QTest::newRow("the time is over") << false << false << false << 1 << false;
    QTest::newRow("somebody stops it") << false << false << true << long_ << false;
}

void TestTask::limitsWait() {
    QFETCH(bool, ends);
    QFETCH(bool, fails);
    QFETCH(bool, stopped);
    QFETCH(int, limit);
    QObject owner;
    Promise<int> work;
    std::stop_source stop;
    std::optional<bool> inTime;
    note(owner, work.wait(), std::chrono::milliseconds(limit), stop.get_token(), inTime).detach();
    QVERIFY(!inTime);
    if (fails) work.fail(std::make_exception_ptr(Failed("x")));
    else if (ends) work.set(1);
    if (stopped) std::thread([stop]() mutable { stop.request_stop(); }).join();
    QTRY_VERIFY(inTime);
    QTEST(*inTime, "inTime");
    QVERIFY(owner.children().isEmpty());  // the timer was destroyed
}

struct Counted : QObject {
    Q_OBJECT
public:
    int count = 0;
signals:
    void changed(int count);
};

static Task<> awaitThree(QObject &, Counted &counted, bool &there) {
    struct Note {
        bool &n;
        ~Note() { n = true; }
    } note{there};
    co_await until(counted, &Counted::changed, [&] { return counted.count == 3; });
}

void TestTask::waitsForCondition() {
    QObject owner;
    Counted counted;
    bool there = false;
    awaitThree(owner, counted, there).detach();
    for (int i = 1; i <= 3; ++i) {
        QCoreApplication::processEvents();
        QVERIFY(!there);
        emit counted.changed(counted.count = i);
    }
    QTRY_VERIFY(there);
}

void TestTask::cancelsWhenSenderIsDestroyed() {
    QObject owner;
    bool ended = false;
    {
        Counted counted;
        awaitThree(owner, counted, ended).detach();
        QVERIFY(!ended);
    }
    QTRY_VERIFY(ended);
}

int main(int argc, char *argv[]) {
    bool wentOn = false;
    QObject owner;
    TestTask test;
    {
        QCoreApplication program(argc, argv);
        if (const int failures = QTest::qExec(&test, argc, argv)) return failures;
        // never deleted, so that what waits for it is no leak
        static const auto *endsLater = new auto(inBackground([] {
            while (qApp) std::this_thread::sleep_for(1ms);
            return 1;
        }));
        waitFor(owner, *endsLater, wentOn).detach();
    }
    if (wentOn) qCritical("A task went on in another thread after the end of the program");
    return wentOn;
}
#include "core/waiting.h"
#include "test_task.moc"
