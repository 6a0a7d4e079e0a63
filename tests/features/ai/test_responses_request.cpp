#include "features/ai/chat/tokens.h"
#include "features/ai/openai/responses_input.h"
#include "features/ai/openai/strict_tools.h"
#include <QtTest>

/// Requests to OpenAI. Only tests what the validation of the development server can't detect.
class TestResponsesRequest : public QObject {
    Q_OBJECT
private slots:
    void encodesConversation();
    void encodesAttachments();
    void sendsBackReasoningItems();
    void searchesWithoutPrivateData();
    void encodesStrictTools();
    void rejectsUnsupportedSchemas();
    void countsTokens();
    void trimsWholeQuestions();
};

static ChatMessage row(
    ChatRole role, const QString &text, ChatMessageStatus status = ChatMessageStatus::complete) {
    return {.id = text, .role = role, .content = {TextBlock{text}}, .status = status};
}
static ChatMessage result(
    const QString &call, const Json &given, const Json &args = Json::object()) {
    return {.id = call,
        .role = ChatRole::tool,
        .content = {ToolResultBlock{
            .toolName = "list_words", .toolCallId = call, .result = given, .args = args}}};
}
static Json bodyOf(const ChatTurnRequest &question) {
    return buildResponsesRequest(question, AiModel::openaiSol).value_or(Json());
}
static void compare(const Json &found, const Json &expected) {
    QCOMPARE(QString::fromStdString(found.dump(1)), QString::fromStdString(expected.dump(1)));
}

void TestResponsesRequest::encodesConversation() {
    using enum ChatRole;
    const Json body = bodyOf({.systemPrompt = "Be kind.",
        .scopeBlock = "WORD 猫",
        .messages = {row(user, "a"), result("call_1", 7), result("call_1", 8),
            result("call_2", 9, {}), row(assistant, "**漢字**（かんじ）"), row(user, "b"),
            row(assistant, "lost", ChatMessageStatus::failed), row(system, "猫"),
            row(assistant, "half", ChatMessageStatus::cancelled), row(user, "c")},
        .toolsAllowed = false,
        .note = "Be brief.",
        .maxOutputTokens = 1024,
        .effort = "low"});
    compare(body,
        {{"model", "gpt-6.2-sol"}, {"instructions", "Be kind.\n\nBe brief.\n\nWORD 猫"},
            {"input",
                {{{"role", "user"}, {"content", "a"}},
                    {{"role", "assistant"}, {"content", "**漢字**"}},
                    {{"role", "user"}, {"content", "b"}},
                    {{"role", "assistant"}, {"content", "half"}},
                    {{"role", "user"}, {"content", "c"}}}},
            {"tools", Json::array()}, {"tool_choice", "none"}, {"reasoning", {{"effort", "low"}}},
            {"max_output_tokens", 1024}, {"truncation", "auto"}, {"store", false},
            {"include", Json::array({"reasoning.encrypted_content"})}, {"stream", true}});
    QVERIFY(bodyOf({.messages = {row(assistant, "a")}}).is_null());
}

void TestResponsesRequest::encodesAttachments() {
    ChatMessage question = row(ChatRole::user, "Look.");
    question.content +=
        {ImageBlock{"photo"}, ImageBlock{"gone"}, FileBlock{.id = "notes", .name = "notes.txt"},
            FileBlock{.id = "lost", .name = "lost.pdf"}, ImageBlock{""}};
    const Json body = bodyOf({.messages = {question},
        .attachments = {{"photo", AttachedImage{"image/png", "iVBO"}},
            {"notes", AttachedText{"notes.txt", "猫"}}}});
    compare(body["input"][0]["content"],
        {{{"type", "input_text"}, {"text", "Look."}},
            {{"type", "input_image"}, {"image_url", "data:image/png;base64,iVBO"}},
            {{"type", "input_text"},
                {"text", "[An attached image is no longer available on this device.]"}},
            {{"type", "input_text"}, {"text", "파일: notes.txt\n猫"}},
            {{"type", "input_text"},
                {"text",
                    "[The attached file \"lost.pdf\" is no longer available on this device.]"}}});
}

void TestResponsesRequest::sendsBackReasoningItems() {
    const Json thought{{"id", "rs_1"}, {"type", "reasoning"}, {"encrypted_content", "…"}};
    const auto call = [](const char *id) {
        return Json{{"id", "fc"}, {"type", "function_call"}, {"call_id", id},
            {"name", "list_words"}, {"arguments", "{}"}};
    };
    ChatTurnRequest question{
        .messages = {row(ChatRole::user, "a"), result("call_1", {{"total", 3}})},
        .continuation = ChatContinuation{
            AiProvider::openai, "a", {Json::array({thought, call("call_1"), call("call_2")})}}};
    compare(bodyOf(question)["input"],
        {{{"role", "user"}, {"content", "a"}}, thought, call("call_1"), call("call_2"),
            {{"type", "function_call_output"}, {"call_id", "call_1"}, {"output", "{\"total\":3}"}},
            {{"type", "function_call_output"}, {"call_id", "call_2"},
                {"output", "{\"status\":\"cancelled\",\"note\":\"Not executed.\"}"}}});
    // another question, to which the continuation doesn't belong
    question.messages += row(ChatRole::user, "b");
    QCOMPARE(bodyOf(question)["input"].size(), 4u);
}

void TestResponsesRequest::searchesWithoutPrivateData() {
    const Json body = bodyOf({.systemPrompt = "Be kind.",
        .scopeBlock = "WORD 猫",
        .tools = {{.name = "list_words"}},
        .messages = {row(ChatRole::user, "a"), result("call_1", 7)},
        .webSearch = true});
    QVERIFY(QString::fromStdString(body["instructions"])
                .startsWith("Be kind.\n\nUse the hosted web search") &&
        !QString::fromStdString(body["instructions"]).contains("WORD"));
    QCOMPARE(body["input"].size(), 1u);
    compare(body["tools"], Json::array({{{"type", "web_search"}}}));
    QCOMPARE(body["tool_choice"], "required");
    QCOMPARE(body["max_tool_calls"], 3);
}

void TestResponsesRequest::encodesStrictTools() {
    const Json item{{"type", "object"}, {"required", {"meaning"}},
        {"properties",
            {{"meaning", {{"type", "string"}}},
                {"book", {{"type", "string"}, {"description", "Null for none."}}}}}};
    const ChatToolDef tool{.name = "list_words",
        .description = "List.",
        .parameters = {{"type", "object"}, {"required", {"items"}},
            {"properties",
                {{"items", {{"type", "array"}, {"description", "Many."}, {"items", item}}},
                    {"kind", {{"type", "string"}, {"enum", {"a"}}, {"maxLength", 30}}},
                    {"limit", {{"type", "integer"}, {"maximum", 20}}}}}}};
    const Json strictItem{{"type", "object"},
        {"properties",
            {{"meaning", {{"type", "string"}}},
                {"book", {{"type", {"string", "null"}}, {"description", "Null for none."}}}}},
        {"required", {"meaning", "book"}}, {"additionalProperties", false}};
    compare(toStrictResponsesTool(tool),
        {{"type", "function"}, {"name", "list_words"}, {"description", "List."}, {"strict", true},
            {"parameters",
                {{"type", "object"},
                    {"properties",
                        {{"items",
                             {{"type", "array"}, {"description", "Many."}, {"items", strictItem}}},
                            {"kind",
                                {{"type", {"string", "null"}},
                                    {"enum", Json::array({"a", nullptr})},
                                    {"description", "At most 30 characters."}}},
                            {"limit", {{"type", {"integer", "null"}}, {"maximum", 20}}}}},
                    {"required", {"items", "kind", "limit"}}, {"additionalProperties", false}}}});
}

void TestResponsesRequest::rejectsUnsupportedSchemas() {
    const auto tool = [](const Json &property, const Json &required) {
        return ChatToolDef{.name = "t",
            .parameters = {
                {"type", "object"}, {"required", required}, {"properties", {{"p", property}}}}};
    };
    QVERIFY_THROWS_EXCEPTION(std::logic_error,
        (void)toStrictResponsesTool(
            tool({{"type", "array"}, {"items", {{"type", "string"}}}}, Json::array())));
    QVERIFY_THROWS_EXCEPTION(
        std::logic_error, (void)toStrictResponsesTool(tool({{"type", "object"}}, {"p"})));
    QVERIFY_THROWS_EXCEPTION(std::logic_error,
        (void)toStrictResponsesTool(tool({{"type", "string"}, {"pattern", "a"}}, {"p"})));
}

void TestResponsesRequest::countsTokens() {
    for (const auto &[text, tokens] :
        {std::pair("", 0), {"four", 1}, {"fives", 2}, {"ねこだ", 3}, {"𠮟る!", 3}, {"a猫b", 2}})
        QCOMPARE(estimateTokens(text), tokens);
}

void TestResponsesRequest::trimsWholeQuestions() {
    const QList<ChatMessage> rows{row(ChatRole::user, "1"), row(ChatRole::user, "30"),
        row(ChatRole::assistant, "5"), row(ChatRole::user, "4"), row(ChatRole::assistant, "4")};
    const auto kept = [&](int budget) {
        return trimHistoryToBudget(rows, budget, [](const ChatMessage &row) {
            return row.text().toInt();
        }).size();
    };
    for (const auto &[budget, count] :
        {std::pair(44, 5), {43, 4}, {42, 2}, {8, 2}, {7, 0}, {-1, 0}})
        QCOMPARE(kept(budget), count);
}

QTEST_APPLESS_MAIN(TestResponsesRequest)
#include "test_responses_request.moc"
