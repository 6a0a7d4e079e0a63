// What one more message among 1,000 conversations sends, fetches and writes when they are kept in
// step with the archive.
#include "ai_archive_repository.h"
#include "core/json/codec.h"
#include "learner.h"
#include "result_of.h"
#include "turn_rows.h"
#include <QAbstractEventDispatcher>
#include <QUrlQuery>
#include <ctime>
#include <ranges>

/// Milliseconds for which this thread has worked so far.
static double worked() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

/// The longest that this thread has worked without a look at what the learner does.
static double longestWork(const std::function<void()> &work) {
    auto *loop = QAbstractEventDispatcher::instance();
    double begun = worked(), longest = 0;
    const QObject here;
    QObject::connect(loop, &QAbstractEventDispatcher::awake, &here, [&] {
        const double now = worked();
        longest = std::max(longest, now - std::exchange(begun, now));
    });
    work();
    return longest;
}

static Json conversation(int number) {
    const std::string key = "general:" + std::to_string(number);
    Json messages = Json::array();
    for (int i = 0; i < 10; ++i)
        messages.push_back(chatMessageToPlainJson(
            newMessage(i % 2 ? ChatRole::assistant : ChatRole::user, QString::fromStdString(key),
                {TextBlock{QString("猫と犬は何が違いますか？").repeated(20)}}),
            {}));
    return {{"sessionKey", key}, {"title", key}, {"titleOrigin", "manual"}, {"scope", "general"},
        {"scopeEntityId", nullptr}, {"updatedAt", encode(DateTime::now())},
        {"responseLanguage", "ko"}, {"messages", messages}};
}

int main(int count, char **arguments) {
    QGuiApplication program(count, arguments);
    DevServer server;
    server.addAccount("many@example.com", "kotoba42", 0);
    Learner learner(server);
    if (!learner.comeIn("many@example.com", "kotoba42")) qFatal("Nobody could sign in");
    auto &session = *learner.app->session;
    auto &store = session.service<ChatSessionStore>();
    auto &archive = session.service<AiArchiveRepository>();
    const auto synchronize = [&] { resultOf(archive.synchronize([] { return true; })); };

    QList<Json> all;
    for (int i = 0; i < 1000; ++i) all += conversation(i);
    const double restoring = longestWork([&] { resultOf(store.merge(all)); });
    std::printf(
        "Restoring 1,000 conversations holds a window for %.1f ms, ratio %.2f (at most 1)\n",
        restoring, restoring / 33);
    resultOf(archive.acceptScope());
    synchronize();
    synchronize();

    const auto sent = [&] { return server.requests("POST", "/v1/ai/archive/uploads").size(); };
    const auto fetched = [&] { return server.requests("GET", "/v1/ai/archive/session/parts"); };
    const size_t sentBefore = sent(), fetchedBefore = fetched().size();
    const auto keys = [&] {
        const auto kept = session.platform.preferences->keys("ai_chat_pages_v4:");
        return QSet(kept.begin(), kept.end());
    };
    const auto before = keys();
    store
        .save("general:500",
            store.load("general:500")
                << newMessage(ChatRole::user, "general:500", {TextBlock{"?"}}))
        .start();
    QElapsedTimer timer;
    timer.start();
    synchronize();
    const qint64 time = timer.elapsed();
    synchronize();
    const double inStep = worked();
    synchronize();
    const double held = worked() - inStep;
    const auto written = std::ranges::count_if(
        keys() - before, [](const QString &key) { return key.contains(":body:"); });
    QSet<QString> conversations;
    for (const auto &request : fetched() | std::views::drop(fetchedBefore))
        conversations +=
            QUrlQuery(QString::fromStdString(request.query)).queryItemValue("sessionKey");
    const auto tell = [](const char *what, size_t count) {
        std::printf("%s %zu of them, ratio %.2f (at most 1)\n", what, count, double(count));
    };
    std::printf(
        "One more message among 1,000 conversations takes %lld ms to send\n", (long long)time);
    std::printf(
        "When all are in step, that takes %.1f ms of the thread that draws, ratio %.2f (at most "
        "1)\n",
        held, held / 40);
    tell("That sends", sent() - sentBefore);
    tell("That fetches", conversations.size());
    tell("That writes", written);
}
