#include "core/json/codec.h"
#include "features/assistant/assistant_view_model.h"
#include "features/assistant/ready_to_ask.h"
#include "features/assistant/tools/chat_repository.h"
#include "features/assistant/tools/chat_tools.h"
#include "session.h"

/// Valid and invalid calls of every tool with both providers, for an account with words, wordbooks
/// and quizzes. The emulated model returns the results as its reply.
class TestEveryTool : public QObject {
    Q_OBJECT
    DevServer server;
    std::unique_ptr<Learner> learner;
    // references for arguments: word, wordbook, quiz and dictionary entry
    QHash<QString, QString> refs;

    Json look(const char *tool, const Json &args = Json::object()) const {
        return resultOf(
            learner->app->session->service<ChatRepository>().lookUp({"c", tool, args}, "en"))
            .result;
    }

private slots:
    void initTestCase() {
        learner = std::make_unique<Learner>(server, Demo);
        QVERIFY(learner->app->session);
        refs["WORD"] = decodeText(look("search_words", {{"query", "猫"}})[0]["id"]);
        refs["QUIZ"] = decodeText(look("list_quiz_sessions")["sessions"][0]["id"]);
        refs["ENTRY"] = decodeText(look("lookup_word", {{"term", "蝙蝠"}})["dictRef"]);
        const Json wordbooks = look("list_wordbooks")["wordbooks"];
        for (const Json &wordbook : wordbooks)
            if (wordbook["owned"] == true) refs["BOOK"] = decodeText(wordbook["id"]);
    }

    void returnsExpectedResults_data() {
        QTest::addColumn<QString>("call");
        QTest::addColumn<QString>("told");
        QStringList called;
        const auto row = [&](const char *call, const char *told) {
            called += QString(call).section(' ', 0, 0);
            for (const char *provider : {"openai", "claude"})
                QTest::addRow("%s: %s", provider, call) << QString(call) << QString(told);
        };
        row("search_idioms {'query': '猫'}", "'term':");
        row("search_idioms {'ref': 'nothing'}", "is not a known id");
        row("search_words {'query': '猫'}", "'term':'猫'");
        row("lookup_word {'terms': ['猫', 'cat']}", "'source':'vocab'");
        row("lookup_word {'terms': []}", "pass a list of at least one term");
        row("add_word {'items': [{'dictRef': 'ENTRY', 'meaning': 'bat'}]}", "'ref':'@0'");
        row("add_word {'items': [{'dictRef': 'made up', 'meaning': 'bat'}]}",
            "call lookup_word for the term first");
        row("set_mastered {'wordIds': ['WORD'], 'mastered': true}", "'ref':'@0'");
        row("set_mastered {'wordIds': ['made up'], 'mastered': true}", "is not a known id");
        row("add_word_to_wordbook {'wordIds': ['WORD'], 'wordbookId': 'BOOK'}", "'ref':'@0'");
        row("add_word_to_wordbook {'wordIds': ['WORD'], 'wordbookId': '@3'}",
            "no create_wordbook was proposed as @3");
        row("remove_word_from_wordbook {'wordId': 'WORD', 'wordbookId': 'BOOK'}",
            "is not available in this scope.");
        row("create_wordbook {'name': 'Animals'}", "'ref':'@0'");
        row("edit_word {'wordId': 'WORD', 'meaning': 'a cat'}", "'ref':'@0'");
        row(qPrintable("edit_word {'wordId': 'WORD', 'meaning': '" + QString(101, 'm') + "'}"),
            "must be a non-empty string of at most 100 characters");
        row("edit_word {'wordId': 'WORD'}", "No changes: pass at least one field to change");
        row("edit_wordbook {'wordbookId': 'BOOK', 'name': 'Mine'}", "'ref':'@0'");
        row("list_wordbooks {}", "'owned':true");
        row("list_words {'random': true, 'limit': 1}", "'nextOffset':null");
        row("list_quiz_sessions {'limit': 1}", "'nextBefore':");
        row("list_quiz_mistakes {}", "'period':'all recorded quiz history'");
        row("get_quiz_session {'sessionId': 'QUIZ'}", "'answerOutcomes':");
        row("get_quiz_session {'sessionId': 'WORD'}", "The lookup failed");
        row("list_wordbook_words {'wordbookId': 'BOOK'}", "'words':");
        row("get_word_examples {'wordId': 'WORD'}", "'examples':");
        row("search_public_web {'query': 'mail me@example.org'}",
            "Public search needs one standalone public query");
        for (const ChatToolDef &tool : nativeToolsFor(ChatScopeKind::general))
            QVERIFY2(called.contains(tool.name), qPrintable(tool.name + " has no row here"));
    }
    void returnsExpectedResults() {
        QFETCH(QString, call);
        QFETCH(QString, told);
        const bool claude = QString(QTest::currentDataTag()).startsWith("claude");
        auto &assistant = readyToAsk(*learner, claude ? AiProvider::claude : AiProvider::openai)
                              .service<AssistantViewModel>();
        assistant.openNew();
        for (const auto &[name, ref] : refs.asKeyValueRange()) call.replace(name, ref);
        assistant.send("/call " + call.replace('\'', '"') + "\n/then");
        QVERIFY(waitUntil([&] { return !assistant.state().streaming; }));
        QString reply;
        for (int i = 0; i < assistant.rows()->rowCount(); ++i) {
            const auto row = assistant.rows()
                                 ->data(assistant.rows()->index(i, 0), Qt::UserRole)
                                 .value<TranscriptRow>();
            if (row.kind == TranscriptRowKind::Reply) reply = row.whole + row.errorCode;
        }
        QVERIFY2(QString(reply).remove('\\').replace('"', '\'').contains(told),
            qPrintable(reply.left(800)));
    }
};
QTEST_MAIN(TestEveryTool)
#include "test_every_tool.moc"
