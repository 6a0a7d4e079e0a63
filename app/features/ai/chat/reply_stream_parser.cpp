#include "reply_stream_parser.h"
#include "tool_input.h"

/// longer than any model's reply
constexpr qsizetype longestText = 500'000;

ReplyStreamParser::ReplyStreamParser(AiProvider from, const ChatTurnRequest &question)
    : searchesWeb_(question.searchesWeb()),
      before_(question.continued(from).value_or(
          ChatContinuation{.from = from, .userMessageId = question.questionId().value_or("")})),
      tools_(question.tools) {}

void ReplyStreamParser::take(const SseEvent &event) {
    if (ended_ || event.kind == SseEvent::Done) return;
    if (event.kind == SseEvent::Malformed) return fail(AiError::streamMalformed);
    const Json &type = entryOf(event.data, "type");
    try {
        read(type.is_string() ? type.get<std::string>() : event.name.toStdString(), event.data);
    } catch (const Json::exception &) { fail(AiError::streamInterrupted); }
}

void ReplyStreamParser::fail(AiError error) {
    if (std::exchange(ended_, true)) return;
    reply_.error = errorOf(before_.from, error);
}

void ReplyStreamParser::say(const std::string &text) {
    if (text.empty()) return;
    if (std::exchange(startsParagraph_, false)) reply_.text += "\n\n";
    reply_.text += QString::fromStdString(text);
    if (reply_.text.size() > longestText) fail(AiError::unexpected);
}

void ReplyStreamParser::call(const Json &id, const Json &name, const Json &input) {
    if (!id.is_string() || id.get_ref<const std::string &>().empty() || !name.is_string())
        return fail(AiError::streamMalformed);
    const QString tool = QString::fromStdString(name);
    const auto known = std::ranges::find(tools_, tool, &ChatToolDef::name);
    const Json given = !input.is_object() ? Json()
        : known == tools_.end()           ? input
                                          : withoutOptionalNulls(known->parameters, input);
    reply_.calls += {QString::fromStdString(id), tool, given};
}

void ReplyStreamParser::end(bool cut, Json response) {
    if (std::exchange(ended_, true)) return;
    reply_.finishReason = cut    ? ChatFinishReason::length
        : reply_.calls.isEmpty() ? ChatFinishReason::stop
                                 : ChatFinishReason::toolCall;
    reply_.continuation = before_.followedBy(std::move(response));
}
