#include "browser.h"
#include <QtTest>

using dev::Json;

/// The emulated providers reject what the real ones reject. Otherwise invalid requests would pass
/// all tests.
class TestDevserverProviders : public QObject {
    Q_OBJECT
private slots:
    void openAiRejectsInvalidRequests_data();
    void openAiRejectsInvalidRequests();
    void claudeRejectsInvalidRequests_data();
    void claudeRejectsInvalidRequests();
    void refinementOnlyDropsParticles();
    void makesUpNoTextOfPictures();

private:
    Browser::Page askOpenAi(const Json &body) {
        return browser_.post("/openai/v1/responses", body);
    }
    Browser::Page askClaude(const Json &body) { return browser_.post("/claude/v1/messages", body); }

    DevServer server_;
    Browser browser_{server_};
};

using Change = std::function<void(Json &body)>;

static const Json callingCats{
    {"role", "user"}, {"content", "/call search_words {\"query\": \"猫\"}\n/then\n/say Found."}};

void TestDevserverProviders::openAiRejectsInvalidRequests_data() {
    QTest::addColumn<Change>("change");
    QTest::addColumn<int>("status");
    QTest::addColumn<QString>("code");
    const auto add = [](const char *name, int status, QString code, Change change) {
        QTest::newRow(name) << change << status << code;
    };
    add("nothing", 200, "", [](Json &) {});
    add("unknown model", 400, "model_not_found", [](Json &body) { body["model"] = "gpt-1"; });
    add("unknown parameter", 400, "unknown_parameter", [](Json &body) { body["max_tokens"] = 5; });
    add("optional argument of a strict tool", 400, "invalid_function_parameters",
        [](Json &body) { body["tools"][0]["parameters"]["required"] = Json::array(); });
    add("no question", 400, "missing_required_parameter", [](Json &body) { body.erase("input"); });
    add("message without content", 400, "",
        [](Json &body) { body["input"].push_back({{"role", "user"}}); });
    add("thoughts without their seal", 404, "",
        [](Json &body) { body["input"][1].erase("encrypted_content"); });
    add("thoughts without what followed", 400, "", [](Json &body) { body["input"].erase(2); });
    add("call without result", 400, "", [](Json &body) { body["input"].erase(3); });
    add("text file as a PDF", 400, "unsupported_file", [](Json &body) {
        body["input"].push_back({{"role", "user"},
            {"content",
                {{{"type", "input_file"}, {"filename", "a"},
                    {"file_data", "data:text/plain;base64,YQ=="}}}}});
    });
}

void TestDevserverProviders::openAiRejectsInvalidRequests() {
    browser_.headers = {{"Authorization", "Bearer sk-abcdefgh1234"}};
    const Json schema{{"type", "object"}, {"properties", {{"query", {{"type", "string"}}}}},
        {"required", {"query"}}, {"additionalProperties", false}};
    Json body{{"model", "gpt-6-luna"}, {"input", {callingCats}}, {"store", false},
        {"include", {"reasoning.encrypted_content"}},
        {"tools",
            {{{"type", "function"}, {"name", "search_words"}, {"strict", true},
                {"parameters", schema}}}}};
    const Json said = askOpenAi(body).json()["output"];
    for (const Json &item : said) body["input"].push_back(item);
    body["input"].push_back({{"type", "function_call_output"},
        {"call_id", body["input"][2]["call_id"]}, {"output", "[]"}});

    QFETCH(Change, change);
    change(body);
    const auto page = askOpenAi(body);
    QTEST(page.status, "status");
    if (page.status == 200) QCOMPARE(page.json()["output"][1]["content"][0]["text"], "Found.\n");
    else
        QTEST(QString::fromStdString(
                  page.json()["error"]["code"].is_null() ? "" : page.json()["error"]["code"]),
            "code");
}

void TestDevserverProviders::claudeRejectsInvalidRequests_data() {
    QTest::addColumn<Change>("change");
    QTest::addColumn<int>("status");
    QTest::addColumn<QString>("message");
    const auto add = [](const char *name, int status, QString message, Change change) {
        QTest::newRow(name) << change << status << message;
    };
    add("nothing", 200, "", [](Json &) {});
    add("unknown model", 404, "model", [](Json &body) { body["model"] = "claude-1"; });
    add("thoughts under another system text", 400, "signature",
        [](Json &body) { body["system"] = "Be brief."; });
    add("no question", 400, "at least one message", [](Json &body) { body.erase("messages"); });
    add("blank text", 400, "non-empty", [](Json &body) {
        body["messages"][1]["content"].push_back({{"type", "text"}, {"text", " "}});
    });
    add("call without result", 400, "tool_result",
        [](Json &body) { body["messages"][2]["content"] = "And?"; });
    add("words put into its mouth", 400, "prefill",
        [](Json &body) { body["messages"].push_back({{"role", "assistant"}, {"content", "I"}}); });
    add("huge picture", 400, "5 MB", [](Json &body) {
        body["messages"][2]["content"].push_back({{"type", "image"},
            {"source",
                {{"type", "base64"}, {"media_type", "image/png"},
                    {"data", std::string(8 << 20, 'a')}}}});
    });
}

void TestDevserverProviders::claudeRejectsInvalidRequests() {
    browser_.headers = {{"x-api-key", "sk-ant-abcdefgh1234"}, {"anthropic-version", "2023-06-01"}};
    Json body{{"model", "claude-haiku-5-5"}, {"max_tokens", 100}, {"system", "Be kind."},
        {"messages", {callingCats}},
        {"tools", {{{"name", "search_words"}, {"input_schema", {{"type", "object"}}}}}}};
    const Json said = askClaude(body).json()["content"];
    body["messages"].push_back({{"role", "assistant"}, {"content", said}});
    body["messages"].push_back({{"role", "user"},
        {"content",
            {{{"type", "tool_result"}, {"tool_use_id", said.back()["id"]}, {"content", "[]"}}}}});

    QFETCH(Change, change);
    change(body);
    const auto page = askClaude(body);
    QTEST(page.status, "status");
    QFETCH(QString, message);
    if (page.status == 200) QCOMPARE(page.json()["content"].back()["text"], "Found.\n");
    else QVERIFY(QString::fromStdString(page.json()["error"]["message"]).contains(message));
}

void TestDevserverProviders::refinementOnlyDropsParticles() {
    browser_.headers = {{"Authorization", "Bearer sk-abcdefgh1234"}};
    const Json said = askOpenAi(
        {{"model", "gpt-6-luna"}, {"store", false},
            {"input",
                {{{"role", "user"}, {"content", R"(Candidates: ["猫","が","図書館","で","本"])"}}}},
            {"text", {{"format", {{"type", "json_schema"}}}}}})
                          .json()["output"];
    QCOMPARE(said.back()["content"][0]["text"], R"({"terms":["猫","図書館","本"]})");
}

/// Learners would look up the words of a line that their game doesn't show.
void TestDevserverProviders::makesUpNoTextOfPictures() {
    browser_.headers = {{"Authorization", "Bearer sk-abcdefgh1234"},
        {"x-api-key", "sk-ant-abcdefgh1234"}, {"anthropic-version", "2023-06-01"}};
    const std::string order = "Transcribe the visible Japanese text in this selected game image.";
    const auto page = askOpenAi({{"model", "gpt-6-luna"}, {"instructions", order}, {"input", "…"}});
    QCOMPARE(page.json()["error"]["code"], "model_not_found");
    QCOMPARE(askClaude({{"model", "claude-haiku-5-5"}, {"max_tokens", 100}, {"system", order},
                           {"messages", {{{"role", "user"}, {"content", "…"}}}}})
                 .status,
        404);
}

QTEST_GUILESS_MAIN(TestDevserverProviders)
#include "test_devserver_providers.moc"
