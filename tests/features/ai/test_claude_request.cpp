#include "features/ai/claude/claude_request.h"
#include "features/ai/claude/claude_tools.h"
#include <QtTest>

/// Requests to Anthropic. Only tests what the validation of the development server can't detect.
class TestClaudeRequest : public QObject {
    Q_OBJECT
private slots:
    void prefixIsStableForCaching();
    void resultsFollowCalls();
    void attachmentsStayInHistory();
    void trimsLongHistory();
    void describesSchemaLimits();
};

static ChatMessage row(ChatRole role, const QString &text, QList<ChatContentBlock> more = {}) {
    return {.id = text.left(20),
        .role = role,
        .content = more + QList<ChatContentBlock>{TextBlock{text}}};
}
static ChatMessage result(
    const QString &call, const Json &given, std::optional<QString> error = {}) {
    return {.id = call,
        .role = ChatRole::tool,
        .content = {ToolResultBlock{.toolName = "search_words",
            .toolCallId = call,
            .result = given,
            .error = error,
            .args = {{"query", "猫"}}}}};
}
static Json bodyOf(const ChatTurnRequest &question) {
    return buildClaudeRequest(question, AiModel::claudeSonnet).value_or(Json());
}

static const ChatToolDef search{.name = "search_words",
    .description = "Search.",
    .parameters = {{"type", "object"}, {"properties", {{"query", {{"type", "string"}}}}},
        {"required", {"query"}}}};

void TestClaudeRequest::prefixIsStableForCaching() {
    ChatTurnRequest question{.systemPrompt = "You help.",
        .scopeBlock = "WORD 猫",
        .tools = {search},
        .messages = {row(ChatRole::user, "Hello"), row(ChatRole::assistant, "Hi"),
            row(ChatRole::user, "Is 猫 saved?")}};
    const Json first = bodyOf(question);
    const Json thought{{"type", "thinking"}, {"thinking", ""}, {"signature", "abc"}},
        blank{{"type", "text"}, {"text", "\n"}};
    const Json call{{"type", "tool_use"}, {"id", "toolu_1"}, {"name", "search_words"},
        {"input", {{"query", "猫"}}}};
    question.continuation =
        ChatContinuation{AiProvider::claude, "Is 猫 saved?", {Json::array({thought, blank, call})}};
    question.messages += result("toolu_1", {{"total", 1}});
    question.toolsAllowed = false;
    question.note = "Answer now.";
    const Json last = bodyOf(question);
    for (const char *part : {"model", "system", "tools"}) QCOMPARE(last[part], first[part]);
    QCOMPARE(last["messages"].size(), first["messages"].size() + 2);
    for (size_t i = 0; i < first["messages"].size(); ++i)
        QCOMPARE(last["messages"][i], first["messages"][i]);
    QCOMPARE(last["messages"][3]["content"], Json::array({thought, call}));
    const Json answer = last["messages"][4]["content"];
    QCOMPARE(answer[0]["tool_use_id"], "toolu_1");
    QCOMPARE(answer[1]["text"], "Answer now.");
    QCOMPARE(last["tool_choice"]["type"], "none");
}

void TestClaudeRequest::resultsFollowCalls() {
    ChatTurnRequest question{.tools = {search},
        .messages = {row(ChatRole::user, "a"), result("call|1", 7), result("call|1", 8),
            result("fc_2", {}, "No connection"), row(ChatRole::assistant, "b"),
            row(ChatRole::user, "c")}};
    const Json messages = bodyOf(question)["messages"];
    QCOMPARE(messages.size(), 7u);
    QCOMPARE(messages[1]["content"][0]["id"], "call_1");
    QCOMPARE(messages[2]["content"][0]["content"], "7");
    QCOMPARE(messages[4]["content"][0]["is_error"], true);

    question.continuation = ChatContinuation{AiProvider::claude, "c",
        {Json::array({{{"type", "tool_use"}, {"id", "toolu_9"}, {"name", "search_words"},
            {"input", Json::object()}}})}};
    QCOMPARE(bodyOf(question)["messages"].back()["content"][0]["content"],
        R"({"status":"cancelled","note":"Not executed."})");
    question.continuation->from = AiProvider::openai;
    QCOMPARE(bodyOf(question)["messages"], messages);
}

void TestClaudeRequest::attachmentsStayInHistory() {
    const auto file = [](const char *id, int pages) {
        return FileBlock{
            .id = id, .name = "rules.pdf", .mimeType = "application/pdf", .pageCount = pages};
    };
    ChatTurnRequest question{
        .messages = {row(ChatRole::user, "older", {file("old", 30)}),
            row(ChatRole::assistant, "yes"), row(ChatRole::user, "newer", {file("new", 30)}),
            row(ChatRole::assistant, "yes")},
        .attachments = {{"old", AttachedPdf{"rules.pdf", "JVBERi0="}},
            {"new", AttachedPdf{"rules.pdf", "JVBERi0="}}}};
    for (int i = 0; i < 9; ++i)
        question.messages += {row(ChatRole::user, QString("question %1").arg(i)),
            row(ChatRole::assistant, QString("answer %1 ").arg(i).repeated(300))};
    question.messages += row(ChatRole::user, "And on page 12?");
    const Json messages = bodyOf(question)["messages"];
    QCOMPARE(messages[0]["content"][0]["type"], "document");
    QCOMPARE(messages[0]["content"][1]["text"], "newer");
}

void TestClaudeRequest::trimsLongHistory() {
    QVERIFY(bodyOf({.messages = {row(ChatRole::assistant, "Hi")}}).is_null());
    QVERIFY(!bodyOf({.messages = {row(ChatRole::user, QString(900'000, u'猫'))}}).is_null());
    QVERIFY(bodyOf({.messages = {row(ChatRole::user, QString(970'000, u'猫'))}}).is_null());
}

void TestClaudeRequest::describesSchemaLimits() {
    const ChatToolDef tool{.name = "edit_word",
        .description = "Edit.",
        .parameters = {{"type", "object"},
            {"properties",
                {{"wordId", {{"type", "string"}, {"maxLength", 30}, {"description", "The word."}}},
                    {"jlptLevel",
                        {{"type", {"integer", "null"}}, {"minimum", 1}, {"maximum", 5}}}}},
            {"required", {"wordId"}}},
        .write = true};
    const Json expected{{"name", "edit_word"}, {"description", "Edit."}, {"strict", true},
        {"input_schema",
            {{"type", "object"},
                {"properties",
                    {{"wordId",
                         {{"type", "string"}, {"description", "The word. At most 30 characters."}}},
                        {"jlptLevel",
                            {{"type", "integer"}, {"description", "At least 1. At most 5."}}}}},
                {"required", Json::array({"wordId"})}, {"additionalProperties", false}}}};
    QCOMPARE(QString::fromStdString(toClaudeTool(tool).dump(1)),
        QString::fromStdString(expected.dump(1)));
}

QTEST_APPLESS_MAIN(TestClaudeRequest)
#include "test_claude_request.moc"
