#include "devserver/providers/providers.h"
#include "devserver/providers/question_reader.h"
#include "devserver/core/secrets.h"
#include <set>

namespace dev {

namespace {

/// Returns an error in the format of OpenAI.
[[noreturn]] void refuse(int status, const std::string &message, const char *code = nullptr,
    const char *param = nullptr, const char *type = "invalid_request_error") {
    const Json error{{"message", message}, {"type", type}, {"param", param ? Json(param) : Json()},
        {"code", code ? Json(code) : Json()}};
    throw Response(status, Json{{"error", error}}.dump(2), "application/json");
}

const std::set<std::string> models{"gpt-6-luna", "gpt-6.1-terra", "gpt-6.2-sol"};
const std::set<std::string> parameters{"model", "instructions", "input", "tools", "tool_choice",
    "reasoning", "max_output_tokens", "truncation", "store", "include", "stream", "max_tool_calls",
    "text"};

void checkKey(const Request &request) {
    const auto given = request.header("authorization");
    const auto key = given.starts_with("Bearer ") ? given.substr(7) : std::string();
    if (key.empty()) refuse(401, "You didn't provide an API key.", nullptr);
    if (!key.starts_with("sk-") || key.starts_with("sk-ant-") || key.size() < 12 ||
        holds(key, "wrong"))
        refuse(401, "The API key is not valid.", "invalid_api_key");
    if (holds(key, "abroad"))
        refuse(403, "Country, region, or territory not supported",
            "unsupported_country_region_territory", nullptr, "request_forbidden");
    if (holds(key, "narrow")) refuse(403, "The key has no permission for this model.", nullptr);
}

/// In strict tools, all properties are required and no others are allowed.
void checkSchema(const std::string &tool, const Json &schema) {
    if (schema.value("type", Json()) == "array") return checkSchema(tool, schema["items"]);
    if (schema.value("type", Json()) != "object") return;
    std::set<std::string> named, required;
    for (const auto &[name, property] : schema["properties"].items()) {
        named.insert(name);
        checkSchema(tool, property);
    }
    for (const auto &name : schema.value("required", Json::array())) required.insert(name);
    if (named != required || schema.value("additionalProperties", true))
        refuse(400,
            "Invalid schema for function '" + tool +
                "': all properties are required, and there may be no others.",
            "invalid_function_parameters", "tools");
}

void checkContent(const Json &content) {
    if (!content.is_array()) return;
    for (const auto &part : content) {
        const std::string type = part["type"];
        if (type == "input_image" &&
            !part["image_url"].get<std::string>().starts_with("data:image/"))
            refuse(400, "The image could not be read.", "invalid_image", "input");
        if (type == "input_file" &&
            !part["file_data"].get<std::string>().starts_with("data:application/pdf;base64,"))
            refuse(400, "This type of file is not supported. Use a pdf instead.",
                "unsupported_file", "input");
    }
}

/// Validates the input. Since nothing is stored between requests, it must contain encrypted
/// reasoning with the items that followed it, and each call with its result.
void checkInput(const Json &input) {
    std::set<std::string> calls;
    for (size_t at = 0; at < input.size(); ++at) {
        const auto &item = input[at];
        const std::string type = item.value("type", "message");
        if (item.contains("content")) checkContent(item["content"]);
        if (type == "reasoning") {
            const std::string id = item["id"], seal = item.value("encrypted_content", "");
            if (seal.empty())
                refuse(404,
                    "Item with id '" + id +
                        "' not found. Items are not persisted when `store` is set to false.");
            const std::string next = at + 1 < input.size() ? input[at + 1].value("id", "") : "";
            if (seal != hashOf(id + next))
                refuse(400,
                    "Item '" + id +
                        "' of type 'reasoning' was provided without its required following item.");
        }
        if (type == "function_call") calls.insert(item["call_id"]);
        if (type == "function_call_output" && !calls.erase(item["call_id"]))
            refuse(400,
                "No tool call found for function call output with call_id " +
                    item["call_id"].get<std::string>() + ".",
                nullptr, "input");
    }
    if (!calls.empty())
        refuse(400, "No tool output found for function call " + *calls.begin() + ".", nullptr,
            "input");
}

void check(const Json &body) {
    for (const auto &[name, value] : body.items())
        if (!parameters.contains(name))
            refuse(400, "Unknown parameter: '" + name + "'.", "unknown_parameter", name.c_str());
    if (!models.contains(body.value("model", "")))
        refuse(400, "The requested model does not exist.", "model_not_found", "model");
    for (const auto &tool : body.value("tools", Json::array()))
        if (tool["type"] == "function") checkSchema(tool["name"], tool["parameters"]);
    if (!body.contains("input") || body["input"].empty())
        refuse(400, "One of 'input' is required.", "missing_required_parameter", "input");
    if (body["input"].is_array()) checkInput(body["input"]);
}

std::string textOf(const Json &content) {
    if (content.is_string()) return content;
    std::string text;
    for (const auto &part : content) text += part.value("text", "");
    return text;
}

int attachmentsIn(const Json &content) {
    if (!content.is_array()) return 0;
    return int(std::count_if(content.begin(), content.end(),
        [](const Json &part) { return part["type"] != "input_text"; }));
}

Question questionOf(const Json &body) {
    Question question{
        .instructions = body.value("instructions", ""), .wantsTerms = body.contains("text")};
    if (body["input"].is_string()) return question.text = body["input"], question;
    QuestionReader reader(question);
    for (const auto &item : body["input"]) {
        const std::string type = item.value("type", "message"), role = item.value("role", "");
        if (role == "user") reader.ask(textOf(item["content"]), attachmentsIn(item["content"]));
        else if (role == "assistant") reader.reply(textOf(item["content"]));
        else if (type == "reasoning") reader.think();
        else if (type == "function_call")
            reader.call(
                item["call_id"], {item["name"], Json::parse(item["arguments"].get<std::string>())});
        else if (type == "function_call_output") reader.answer(item["call_id"], item["output"]);
    }
    for (const auto &tool : body.value("tools", Json::array())) {
        if (tool["type"] == "web_search") question.searches = true;
        else if (body.value("tool_choice", Json()) != "none")
            question.tools.push_back(tool["name"]);
    }
    return question;
}

/// Generates the events of a streaming response.
class Writer {
public:
    Writer(const Json &body, const ModelReply &reply) : reply_(reply) {
        response_ = {{"id", newName("resp")}, {"object", "response"}, {"status", "in_progress"},
            {"error", nullptr}, {"incomplete_details", nullptr},
            {"instructions", body.value("instructions", Json())}, {"model", body["model"]},
            {"output", Json::array()}, {"store", false},
            {"tools", body.value("tools", Json::array())}, {"usage", nullptr}};
        read_ = int(body.dump().size() / 4);
        thinks_ = !body.value("include", Json()).is_null();
        searches_ = body.value("max_tool_calls", 0) > 0;
    }

    Response written() {
        tell("response.created", {{"response", response_}});
        tell("response.in_progress", {{"response", response_}});
        writeItems();
        if (reply_.ending == ModelReply::BrokenOff) return answer_;
        if (reply_.ending == ModelReply::Overloaded) {
            const Json error{{"type", "server_error"}, {"code", "server_is_overloaded"},
                {"message", "Our servers are currently overloaded. Please try again later."},
                {"param", nullptr}};
            tell("error", {{"error", error}});
            return answer_;
        }
        const bool whole = reply_.ending == ModelReply::Whole;
        response_["status"] = whole ? "completed" : "incomplete";
        if (!whole)
            response_["incomplete_details"] = {{"reason",
                reply_.ending == ModelReply::Declined ? "content_filter" : "max_output_tokens"}};
        response_["usage"] = {{"input_tokens", read_},
            {"input_tokens_details", {{"cached_tokens", read_ / 2}, {"cache_write_tokens", 0}}},
            {"output_tokens", said_}, {"output_tokens_details", {{"reasoning_tokens", thought_}}},
            {"total_tokens", read_ + said_}};
        tell(whole ? "response.completed" : "response.incomplete", {{"response", response_}});
        return answer_;
    }
    /// The response without streaming.
    Json whole() {
        written();
        return response_;
    }

private:
    void tell(const char *type, Json data, std::chrono::milliseconds pause = {}) {
        Json event{{"type", type}};
        event.update(data);
        event["sequence_number"] = answer_.stream.size();
        answer_.stream.push_back(
            {"event: " + std::string(type) + "\ndata: " + event.dump() + "\n\n", pause});
    }
    void add(const Json &begun, const Json &done, const std::function<void()> &write) {
        tell("response.output_item.added",
            {{"item", begun}, {"output_index", response_["output"].size()}});
        write();
        if (reply_.ending == ModelReply::BrokenOff || reply_.ending == ModelReply::Overloaded)
            return;
        tell("response.output_item.done",
            {{"item", done}, {"output_index", response_["output"].size()}});
        response_["output"].push_back(done);
    }

    void writeItems() {
        const std::string message = newName("msg");
        std::vector<std::string> calls;
        calls.reserve(reply_.calls.size());
        for (size_t i = 0; i < reply_.calls.size(); ++i) calls.push_back(newName("fc"));
        if (thinks_)
            think(searches_                ? "ws_" + message
                    : !reply_.text.empty() ? message
                    : calls.empty()        ? ""
                                           : calls[0]);
        if (searches_) search("ws_" + message);
        if (!reply_.text.empty()) say(message);
        for (size_t i = 0; i < reply_.calls.size(); ++i) call(calls[i], reply_.calls[i]);
    }
    /// Encrypted reasoning is only valid with the following item. While streaming, it has another
    /// value than at the end.
    void think(const std::string &next) {
        const std::string id = newName("rs");
        const auto sealed = [&](const std::string &seal) {
            return Json{{"id", id}, {"type", "reasoning"}, {"encrypted_content", seal},
                {"summary", Json::array()}};
        };
        tell("response.output_item.added", {{"item", sealed(newToken())}, {"output_index", 0}});
        tell("response.output_item.done", {{"item", sealed(newToken())}, {"output_index", 0}},
            reply_.pause * 8);
        response_["output"].push_back(sealed(hashOf(id + next)));
        said_ += thought_ = 64;
    }
    void search(const std::string &id) {
        const Json done{{"id", id}, {"type", "web_search_call"}, {"status", "completed"},
            {"action", {{"type", "search"}, {"query", "…"}}}};
        add({{"id", id}, {"type", "web_search_call"}, {"status", "in_progress"}}, done, [&] {
            tell("response.web_search_call.searching",
                {{"item_id", id}, {"output_index", response_["output"].size()}}, reply_.pause * 20);
            tell("response.web_search_call.completed",
                {{"item_id", id}, {"output_index", response_["output"].size()}}, reply_.pause * 20);
        });
    }
    void say(const std::string &id) {
        std::string text;
        Json annotations = Json::array();
        for (const auto &passage : passagesOf(reply_.text)) {
            text += passage.text;
            if (passage.url.empty()) continue;
            const std::string url = passage.url + "?utm_source=openai",
                              host = passage.url.substr(8, passage.url.find('/', 8) - 8);
            const auto start = QString::fromStdString(text += " ").toUcs4().size();
            text.append("([").append(host).append("](").append(url).append("))");
            annotations.push_back({{"type", "url_citation"}, {"start_index", start},
                {"end_index", QString::fromStdString(text).toUcs4().size()},
                {"title", passage.title}, {"url", url}});
        }
        const auto message = [&](const char *status, const Json &content) {
            return Json{{"id", id}, {"type", "message"}, {"status", status}, {"content", content},
                {"phase", "final_answer"}, {"role", "assistant"}};
        };
        const Json part{{"type", "output_text"}, {"annotations", annotations},
            {"logprobs", Json::array()}, {"text", text}};
        add(message("in_progress", Json::array()), message("completed", Json::array({part})), [&] {
            const auto pieces = inPieces(text);
            const bool stops =
                reply_.ending == ModelReply::BrokenOff || reply_.ending == ModelReply::Overloaded;
            for (size_t i = 0; i < (stops ? (pieces.size() + 1) / 2 : pieces.size()); ++i, ++said_)
                tell("response.output_text.delta",
                    {{"content_index", 0}, {"delta", pieces[i]}, {"item_id", id},
                        {"output_index", response_["output"].size()}},
                    reply_.pause);
        });
    }
    void call(const std::string &id, const ModelCall &call) {
        const std::string callId = newName("call"), arguments = call.input.dump();
        const bool whole = reply_.ending == ModelReply::Whole;
        const auto item = [&](const char *status, const std::string &known) {
            return Json{{"id", id}, {"type", "function_call"}, {"status", status},
                {"arguments", known}, {"call_id", callId}, {"name", call.name}};
        };
        add(item("in_progress", ""),
            item(whole ? "completed" : "incomplete",
                arguments.substr(0, whole ? arguments.size() : arguments.size() / 2)),
            [&] {
                for (const auto &piece : inPieces(arguments))
                    tell("response.function_call_arguments.delta",
                        {{"delta", piece}, {"item_id", id},
                            {"output_index", response_["output"].size()}},
                        reply_.pause);
                said_ += int(arguments.size() / 4);
            });
    }

    const ModelReply &reply_;
    Json response_;
    Response answer_{200, {}, "text/event-stream; charset=utf-8"};
    int read_ = 0, said_ = 0, thought_ = 0;  // tokens; `said_` includes `thought_`
    bool thinks_ = false, searches_ = false;
};

void refuseAsOrdered(const std::string &refusal) {
    if (refusal == "busy")
        refuse(429, "Rate limit reached. Please try again later.", "rate_limit_exceeded", nullptr,
            "requests");
    if (refusal == "credit")
        refuse(429, "The quota is used up. Check plan and billing details.", "insufficient_quota",
            nullptr, "insufficient_quota");
    if (refusal == "blind") refuse(400, "This model can't see.", "model_not_found", "model");
    if (refusal == "overloaded")
        refuse(503, "The engine is currently overloaded, please try again later.", nullptr, nullptr,
            "server_error");
}

}  // namespace

Response askOpenAi(Call &call) {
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
