/*
 * Translates the events of a Responses API stream into calls of the base class. Text deltas extend
 * the reply as they arrive, finished items deliver tool calls, and the closing event brings the
 * token usage and the whole output. Citations come both from events during the stream and from the
 * final output. Either way their positions are converted from one message to the whole reply, and
 * `finish` merges the two lists.
 */
#include "responses_stream_parser.h"
#include "domain/text/letters.h"
#include "features/ai/chat/tool_input.h"
#include "openai_errors.h"

/// Places the citation after its passage. OpenAI counts code points within the message.
static Json located(Json citation, const QString &text, qsizetype offset) {
    const Json &end = entryOf(citation, "end_index");
    // `QString` counts UTF-16 units, so the end can't be added directly. For the text "😀ab", an
    // `end_index` of 2 covers "😀a", which is 3 units long, and with an offset of 10 the result is
    // 13.
    if (end.is_number_integer() && end >= 0)
        citation["end"] = offset + firstCharacters(text, end.get<qsizetype>()).size();
    return citation;
}

static bool isCitation(const Json &annotation) {
    return entryOf(annotation, "type") == "url_citation";
}

// Returns nothing for a count that wasn't reported, which keeps it apart from a reported 0.
static std::optional<qint64> count(const Json &usage, const char *name) {
    const Json &value = entryOf(usage, name);
    return value.is_number_integer() ? std::optional(value.get<qint64>()) : std::nullopt;
}

void ResponsesStreamParser::read(const std::string &type, const Json &data) {
    const Json &response = entryOf(data, "response");
    // A refusal is shown as ordinary reply text.
    if (type == "response.output_text.delta" || type == "response.refusal.delta") {
        if (const Json &text = entryOf(data, "delta"); text.is_string()) say(text);
    } else if (type == "response.output_item.added") {
        // Reasoning and tool calls are items too, but they must not start a paragraph.
        if (entryOf(entryOf(data, "item"), "type") != "message") return;
        startParagraph();
        // The 2 stands for the blank line between messages, as in `citationsIn`. After 100
        // characters the next message starts at 102.
        start_ = reply_.text.isEmpty() ? 0 : reply_.text.size() + 2;
    } else if (type == "response.output_text.annotation.added") {
        const Json &annotation = entryOf(data, "annotation");
        // The index refers to the current message only, so earlier messages are cut from the text
        // and added back as the offset.
        if (searchesWeb_ && isCitation(annotation) && citations_.size() < 48)
            citations_ += located(annotation, reply_.text.mid(start_), start_);
    } else if (type == "response.output_item.done") {
        readItem(entryOf(data, "item"));
    } else if (type == "response.completed") {
        finish(response, false);
    } else if (type == "response.incomplete") {
        const Json &reason = entryOf(entryOf(response, "incomplete_details"), "reason");
        // Only a reply that ran into the token limit is kept, marked as cut. Any other reason for
        // stopping makes the whole reply fail.
        if (reason == "max_output_tokens") finish(response, true);
        else fail(reason == "content_filter" ? AiError::contentFiltered : AiError::unexpected);
    } else if (type == "response.failed") {
        fail(openAiStreamError(entryOf(response, "error")));
    } else if (type == "error") {
        // The properties of the error may be nested under `error` or lie in the event itself.
        fail(openAiStreamError(entryOf(data, "error").is_object() ? entryOf(data, "error") : data));
    }
}

void ResponsesStreamParser::readItem(const Json &item) {
    if (entryOf(item, "type") != "function_call") return;
    const Json &arguments = entryOf(item, "arguments");
    // Arguments that may have been cut off aren't parsed. The call is still reported, but with
    // null as its input.
    const bool whole = entryOf(item, "status") == "completed" && arguments.is_string();
    call(entryOf(item, "call_id"), entryOf(item, "name"),
        whole ? parseToolInput(arguments) : Json());
}

void ResponsesStreamParser::finish(const Json &response, bool cut) {
    const Json &usage = entryOf(response, "usage"), &input = entryOf(usage, "input_tokens_details");
    reply_.usage = {.inputTokens = count(usage, "input_tokens"),
        .outputTokens = count(usage, "output_tokens"),
        .cachedInputTokens = count(input, "cached_tokens"),
        .cacheWriteInputTokens = count(input, "cache_write_tokens"),
        .reasoningOutputTokens =
            count(entryOf(usage, "output_tokens_details"), "reasoning_tokens")};
    Json output = Json::array();
    for (const Json &item : entryOf(response, "output"))
        if (item.is_object()) output += item;
    // The same citation can be in both lists; those of the final output come first.
    if (searchesWeb_) reply_.webSources = WebSource::parse(citationsIn(output) + citations_);
    end(cut, std::move(output));
}

// Rebuilds the positions by joining the output just as the stream did: parts follow each other
// directly, messages are two characters apart. After a message of 100 characters the next one
// starts at 102, and if its first part has 20 characters, the second part starts at 122.
QList<Json> ResponsesStreamParser::citationsIn(const Json &output) const {
    QList<Json> found;
    qsizetype offset = 0;
    for (const Json &item : output) {
        if (entryOf(item, "type") != "message") continue;
        if (offset) offset += 2;  // separates messages by a paragraph
        for (const Json &part : entryOf(item, "content")) {
            if (entryOf(part, "type") != "output_text" || !entryOf(part, "text").is_string())
                continue;
            const QString text = QString::fromStdString(part["text"]);
            for (const Json &annotation : entryOf(part, "annotations"))
                if (isCitation(annotation)) found += located(annotation, text, offset);
            offset += text.size();
        }
    }
    return found;
}
