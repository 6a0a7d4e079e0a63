// Synchronizing 1,000 conversations with the archive: the requests for one more message, and how
// long the UI thread is blocked.
#include "core/json/codec.h"
#include "features/assistant/archive/ai_archive_repository.h"
#include "features/assistant/archive/ai_backup_repository.h"
#include "features/assistant/turn_rows.h"
#include "learner.h"
#include "measure.h"
#include "result_of.h"
#include <QUrlQuery>
#include <ranges>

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
    auto &backup = session.service<AiBackupRepository>();
    auto &archive = session.service<AiArchiveRepository>();
    const auto synchronize = [&] { resultOf(archive.synchronize()); };

    Json all = Json::array();
    for (int i = 0; i < 1000; ++i) all.push_back(conversation(i));
    server.rows("insert into aiBackups values (:me, 'r', :count, :all, now())",
        {{"me", session.userId.toStdString()}, {"count", all.size()},
            {"all", jsonBytes({{"sessions", all}}).toStdString()}});
    const Measurement page = pageOfText();
    const double restoring = longestBlock([&] { resultOf(backup.restore({.revision = "r"})); });
    compare({"Restoring 1,000 conversations blocks the UI thread for", restoring}, page, 4);
    resultOf(archive.acceptScope());
    synchronize();
    synchronize();

    const auto sent = [&] { return server.requests("POST", "/v1/ai/archive/uploads").size(); };
    const auto fetched = [&] { return server.requests("GET", "/v1/ai/archive/session/parts"); };
    const auto asked = [&] {
        const auto archive = [](const auto &request) {
            return request.path.starts_with("/v1/ai/archive/");
        };
        return std::ranges::count_if(server.requests("", ""), archive);
    };
    const size_t sentBefore = sent(), fetchedBefore = fetched().size();
    const auto askedBefore = asked();
    const auto keys = [&] {
        const auto kept = session.platform.preferences->keys("ai_chat_pages_v4:");
        return QSet(kept.begin(), kept.end());
    };
    const auto before = keys();
    store
        .save("general:500",
            store.load("general:500")
                << newMessage(ChatRole::user, "general:500", {TextBlock{"?"}}))
        .detach();
    synchronize();
    synchronize();
    const double begin = threadTime();
    synchronize();
    const double unchanged = threadTime() - begin;
    const auto written = std::ranges::count_if(
        keys() - before, [](const QString &key) { return key.contains(":body:"); });
    QSet<QString> conversations;
    for (const auto &request : fetched() | std::views::drop(fetchedBefore))
        conversations +=
            QUrlQuery(QString::fromStdString(request.query)).queryItemValue("sessionKey");
    limit("Requests for one more message:", double(asked() - askedBefore), 8);
    limit("Conversations sent for it:", double(sent() - sentBefore), 1);
    limit("Conversations fetched for it:", double(conversations.size()), 1);
    limit("Conversations written for it:", double(written), 1);
    compare({"Finding that nothing has changed takes the UI thread", unchanged}, page, 1);

    learner.start();
    if (!learner.comesTo("/words")) qFatal("Nobody is signed in any more");
    const double start = processTime();
    if (resultOf(learner.app->session->service<AiArchiveRepository>().hasMore()))
        qFatal("A conversation is missing in the archive");
    compare({"Finding it after a restart takes", processTime() - start}, page, 10);
}
