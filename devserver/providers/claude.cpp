#include "devserver/providers/providers.h"
#include "devserver/providers/question_reader.h"
#include "devserver/core/secrets.h"
#include <set>

namespace dev {

namespace {

/// Returns an error in the format of Anthropic.
[[noreturn]] void refuse(int status, const char *type, const std::string &message) {
    throw Response(status,
        Json{{"type", "error"}, {"error", {{"type", type}, {"message", message}}},
            {"request_id", newName("req")}}
            .dump(),
        "application/json");
}
[[noreturn]] void refuse(const std::string &message) {
    refuse(400, "invalid_request_error", message);
}

const std::set<std::string> models{"claude-haiku-5-5", "claude-sonnet-5-5", "claude-opus-5-5"};
const std::set<std::string> parameters{"model", "max_tokens", "system", "messages", "tools",
    "tool_choice", "output_config", "cache_control", "stream"};
constexpr size_t largestImage = 5 << 20;

void checkKey(const Request &request) {
    const auto key = request.header("x-api-key");
    if (!key.starts_with("sk-ant-") || key.size() < 16 || holds(key, "wrong"))
        refuse(401, "authentication_error", "invalid x-api-key");
    if (holds(key, "abroad")) refuse(403, "permission_error", "Request not allowed");
    if (holds(key, "narrow"))
        refuse(403, "permission_error",
            "Your API key does not have permission to use the specified resource.");
    if (request.header("anthropic-version") != "2023-06-01")
        refuse("anthropic-version: header is required");
}

/// Signs thinking blocks together with all previous content.
std::string signatureOf(const Json &body, size_t messages) {
    const auto &all = body["messages"];
    return hashOf(body.value("system", Json()).dump() + body.value("tools", Json()).dump() +
        Json(Json::array_t(all.begin(), all.begin() + long(messages))).dump());
}

Json blocksOf(const Json &message) {
    const auto &content = message["content"];
    return content.is_string() ? Json::array({{{"type", "text"}, {"text", content}}}) : content;
}

void checkBlock(const Json &body, size_t at, const Json &block) {
    const auto where = "messages." + std::to_string(at) + ".content: ";
    const std::string type = block["type"];
    if (type == "text" && QString::fromStdString(block["text"]).trimmed().isEmpty())
        refuse("messages: text content blocks must be non-empty");
    if (type == "thinking" && block["signature"] != signatureOf(body, at))
        refuse(where + "Invalid `signature` in `thinking` block");
    if (type == "image" &&
        block["source"]["data"].get_ref<const std::string &>().size() * 3 / 4 > largestImage)
        refuse(where + "image exceeds 5 MB maximum");
    if (type == "document" && block["source"]["media_type"] != "application/pdf")
        refuse(where + "The PDF could not be processed");
}

/// Each tool call needs its result in the next message.
void checkMessages(const Json &body) {
    if (!body.contains("messages") || body["messages"].empty())
        refuse("messages: at least one message is required");
    const auto &messages = body["messages"];
    if (messages[0]["role"] != "user") refuse("messages: first message must use the \"user\" role");
    std::set<std::string> calls;
    for (size_t at = 0; at < messages.size(); ++at) {
        std::set<std::string> next;
        for (const auto &block : blocksOf(messages[at])) {
            checkBlock(body, at, block);
            if (block["type"] == "tool_use") next.insert(block["id"]);
            if (block["type"] == "tool_result" && !calls.erase(block["tool_use_id"]))
                refuse("messages." + std::to_string(at) +
                    ": unexpected `tool_use_id` found in `tool_result` blocks");
        }
        if (!calls.empty())
            refuse("messages." + std::to_string(at) +
                ": `tool_use` ids were found without `tool_result` blocks immediately after: " +
                *calls.begin());
        calls = next;
    }
    const auto last = blocksOf(messages.back());
    const bool pauses = !last.empty() && last.back()["type"] == "server_tool_use";
    if (!calls.empty() || (messages.back()["role"] != "user" && !pauses))
        refuse(
            "This model does not support assistant message prefill. The conversation must end with "
            "a user message.");
}

void check(const Json &body) {
    for (const auto &[name, value] : body.items())
        if (!parameters.contains(name)) refuse(name + ": Extra inputs are not permitted");
    if (!models.contains(body.value("model", "")))
        refuse(404, "not_found_error", "model: " + body.value("model", ""));
    if (!body.contains("max_tokens")) refuse("max_tokens: Field required");
    for (const auto &tool : body.value("tools", Json::array()))
        if (tool.value("strict", false) && tool["input_schema"].value("additionalProperties", true))
            refuse("tools: `additionalProperties` must be false in strict tools");
    checkMessages(body);
}

std::string systemOf(const Json &body) {
    const auto system = body.value("system", Json(""));
    if (system.is_string()) return system;
    std::string text;
    for (const auto &block : system) text += block["text"].get<std::string>() + "\n\n";
    return text;
}

/// A question that got no reply is in the same message as the next one. A note, which ends a
/// message, is none.
void readMessage(const Json &message, bool hasNote, QuestionReader &reader) {
    Json blocks = blocksOf(message);
    if (hasNote) blocks.erase(blocks.size() - 1);
    int files = 0;
    for (const Json &block : blocks) {
        const std::string type = block["type"];
        if (type == "image" || type == "document") ++files;
        else if (type == "thinking") reader.think();
        else if (type == "tool_use") reader.call(block["id"], {block["name"], block["input"]});
        else if (type == "tool_result") reader.answer(block["tool_use_id"], block["content"]);
        else if (type == "text" && message["role"] == "assistant") reader.reply(block["text"]);
        else if (type == "text") reader.ask(block["text"], std::exchange(files, 0));
    }
    if (files) reader.ask("", files);
}

/// Whether a tool is the provider's own search of the web.
bool isSearch(const Json &tool) { return tool.value("type", "").starts_with("web_search"); }

Question questionOf(const Json &body) {
    Question question{.instructions = systemOf(body),
        .wantsTerms = body.value("output_config", Json::object()).contains("format")};
    QuestionReader reader(question);
    const Json &messages = body["messages"];
    for (const Json &message : messages)
        readMessage(message, body.contains("tool_choice") && &message == &messages.back(), reader);
    for (const auto &tool : body.value("tools", Json::array())) {
        if (isSearch(tool)) question.searches = true;
        else if (!body.contains("tool_choice")) question.tools.push_back(tool["name"]);
    }
    return question;
}

/// Generates the events of a streaming message.
class Writer {
public:
    Writer(const Json &body, const ModelReply &reply)
        : reply_(reply),
          signature_(signatureOf(body, body["messages"].size())),
          searches_(std::ranges::any_of(body.value("tools", Json::array()), isSearch)),
          read_(int(body.dump().size() / 4)) {
        message_ = {{"model", body["model"]}, {"id", newName("msg")}, {"type", "message"},
            {"role", "assistant"}, {"content", Json::array()}, {"stop_reason", nullptr},
            {"stop_sequence", nullptr}, {"usage", usage()}};
    }

    Response written() {
        tell("message_start", {{"message", message_}});
        if (reply_.ending != ModelReply::Declined) writeBlocks();
        if (reply_.ending == ModelReply::BrokenOff) return answer_;
        if (reply_.ending == ModelReply::Overloaded) {
            tell("error",
                {{"error",
                    {{"details", nullptr}, {"type", "overloaded_error"},
                        {"message", "Overloaded"}}}});
            return answer_;
        }
        message_["stop_reason"] = reply_.ending == ModelReply::Declined ? "refusal"
            : reply_.ending == ModelReply::TooLong                      ? "max_tokens"
            : reply_.calls.empty()                                      ? "end_turn"
                                                                        : "tool_use";
        message_["usage"] = usage();
        tell("message_delta",
            {{"delta", {{"stop_reason", message_["stop_reason"]}, {"stop_sequence", nullptr}}},
                {"usage", usage()}});
        tell("message_stop", Json::object());
        return answer_;
    }
    /// The message without streaming.
    Json whole() {
        written();
        return message_;
    }

private:
    Json usage() const {
        return {{"input_tokens", read_ / 2}, {"cache_creation_input_tokens", 0},
            {"cache_read_input_tokens", read_ - read_ / 2}, {"output_tokens", said_}};
    }
    void tell(const char *type, const Json &data, std::chrono::milliseconds pause = {}) {
        Json event{{"type", type}};
        event.update(data);
        answer_.stream.push_back(
            {"event: " + std::string(type) + "\ndata: " + event.dump() + "\n\n", pause});
    }
    void add(const Json &begun, const Json &done, const std::function<void()> &write = [] {}) {
        tell("content_block_start",
            {{"index", message_["content"].size()}, {"content_block", begun}});
        write();
        if (reply_.ending == ModelReply::BrokenOff || reply_.ending == ModelReply::Overloaded)
            return;
        tell("content_block_stop", {{"index", message_["content"].size()}});
        message_["content"].push_back(done);
    }
    void grow(const char *type, const char *field, const Json &piece) {
        tell("content_block_delta",
            {{"index", message_["content"].size()}, {"delta", {{"type", type}, {field, piece}}}},
            reply_.pause);
    }

    void writeBlocks() {
        add({{"type", "thinking"}, {"thinking", ""}, {"signature", ""}},
            {{"type", "thinking"}, {"thinking", ""}, {"signature", signature_}},
            [&] { grow("signature_delta", "signature", signature_); });
        tell("ping", Json::object(), reply_.pause * 8);
        const auto passages = passagesOf(reply_.text);
        if (searches_) search(passages);
        for (const auto &passage : passages) say(passage);
        for (const auto &each : reply_.calls) call(each);
    }
    void search(const std::vector<Passage> &passages) {
        const std::string id = newName("srvtoolu");
        Json found = Json::array();
        for (const auto &passage : passages)
            if (!passage.url.empty())
                found.push_back(
                    {{"type", "web_search_result"}, {"url", passage.url}, {"title", passage.title},
                        {"encrypted_content", hashOf(passage.url)}, {"page_age", nullptr}});
        add({{"type", "server_tool_use"}, {"id", id}, {"name", "web_search"},
                {"input", Json::object()}},
            {{"type", "server_tool_use"}, {"id", id}, {"name", "web_search"},
                {"input", {{"query", "…"}}}},
            [&] { grow("input_json_delta", "partial_json", "{\"query\": \"…\"}"); });
        const Json result{
            {"type", "web_search_tool_result"}, {"tool_use_id", id}, {"content", found}};
        tell("ping", Json::object(), reply_.pause * 40);
        add(result, result);
    }
    void say(const Passage &passage) {
        const Json citation{{"type", "web_search_result_location"}, {"cited_text", passage.title},
            {"url", passage.url}, {"title", passage.title}, {"encrypted_index", "…"}};
        Json done{{"type", "text"}, {"text", passage.text}};
        if (!passage.url.empty()) done["citations"] = Json::array({citation});
        add({{"type", "text"}, {"text", ""}}, done, [&] {
            if (!passage.url.empty()) grow("citations_delta", "citation", citation);
            const auto pieces = inPieces(passage.text);
            const bool stops =
                reply_.ending == ModelReply::BrokenOff || reply_.ending == ModelReply::Overloaded;
            for (size_t i = 0; i < (stops ? (pieces.size() + 1) / 2 : pieces.size()); ++i, ++said_)
                grow("text_delta", "text", pieces[i]);
        });
    }
    void call(const ModelCall &call) {
        const std::string id = newName("toolu"),
                          input = call.input.empty() ? "" : call.input.dump();
        add({{"type", "tool_use"}, {"id", id}, {"name", call.name}, {"input", Json::object()}},
            {{"type", "tool_use"}, {"id", id}, {"name", call.name}, {"input", call.input}}, [&] {
                grow("input_json_delta", "partial_json", "");
                for (const auto &piece : inPieces(input.substr(0,
                         reply_.ending == ModelReply::TooLong ? input.size() / 2 : input.size())))
                    grow("input_json_delta", "partial_json", piece);
                said_ += int(input.size() / 4);
            });
    }

    const ModelReply &reply_;
    const std::string signature_;
    const bool searches_;
    const int read_;
    int said_ = 1;
    Json message_;
    Response answer_{200, {}, "text/event-stream; charset=utf-8"};
};

void refuseAsOrdered(const std::string &refusal) {
    if (refusal == "busy")
        refuse(429, "rate_limit_error",
            "This request would exceed your account's rate limit. Please try again later.");
    if (refusal == "credit") refuse("Your credit balance is too low to access the Anthropic API.");
    if (refusal == "blind") refuse(404, "not_found_error", "This model can't see.");
    if (refusal == "overloaded") refuse(529, "overloaded_error", "Overloaded");
}

}  // namespace

Response askClaude(Call &call) {
    try {
        checkKey(call.request);
        const auto body = call.request.json();
        check(body);
        Question question = questionOf(body);
        question.call = &call;
        auto reply = replyTo(question);
        refuseAsOrdered(reply.refusal);
        return sent<Writer>(call, body, std::move(reply));
    } catch (const Response &refusal) { return refusal; }
}

}  // namespace dev
