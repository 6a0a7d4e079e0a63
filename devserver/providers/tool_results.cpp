/*
 * Reads the results that tool calls left in a question and turns them into lists, tables and stock
 * sentences for the replies. The lookups all go through resultsOf, which parses the stored text
 * anew each time. A failed call shows up as a missing list or an empty text, not as an exception.
 */
#include "devserver/providers/tool_results.h"

namespace dev {

/// The results of all calls of this tool.
static std::vector<Json> resultsOf(const Question &question, const char *tool) {
    std::vector<Json> found;
    // With exceptions switched off, text that isn't JSON becomes a discarded value. That isn't
    // null, but it contains no list either.
    for (const auto &result : question.results)
        if (result["name"] == tool)
            found.push_back(Json::parse(result["result"].get<std::string>(), nullptr, false));
    return found;
}

Json resultOf(const Question &question, const char *tool) {
    const auto found = resultsOf(question, tool);
    return found.empty() ? Json() : found.back();
}

std::optional<Json> listFrom(const Question &question, const char *tool, const char *list) {
    const auto found = resultOf(question, tool);
    // A tool that was never called gives null, so it counts as failed too.
    return found.contains(list) ? std::optional(found[list]) : std::nullopt;
}

ModelReply callTool(std::string name, Json input, std::string text) {
    return {.text = std::move(text), .calls = {{std::move(name), std::move(input)}}};
}

Json allOf(const Question &question, const char *tool, const char *list) {
    Json all = Json::array();
    for (const Json &page : resultsOf(question, tool))
        if (page.contains(list)) all.insert(all.end(), page[list].begin(), page[list].end());
    return all;
}

std::string textOf(const Json &value, const char *name) {
    // For anything but an object find() returns end(), so null gives an empty text, as does a
    // field that is a number.
    const auto found = value.find(name);
    return found != value.end() && found->is_string() ? found->get<std::string>() : std::string();
}

std::string tableOf(const Json &words, bool korean) {
    // One word with a reading gives the whole table a third column, and the separator line must
    // have as many.
    const bool isRead = std::ranges::any_of(
        words, [](const Json &word) { return !textOf(word, "reading").empty(); });
    const auto row = [&](const std::string &term, const std::string &reading,
                         const std::string &meaning) {
        return "| " + term + (isRead ? " | " + reading : "") + " | " + meaning + " |\n";
    };
    std::string table = korean ? row("단어", "읽는 법", "뜻") : row("Word", "Reading", "Meaning");
    table += isRead ? "|:--|:--|:--|\n" : "|:--|:--|\n";
    for (const auto &word : words)
        table += row(
            "**" + textOf(word, "term") + "**", textOf(word, "reading"), textOf(word, "meaning"));
    return table;
}

std::string failure(bool korean) {
    return korean ? "지금은 찾아볼 수가 없어요. 조금 뒤에 다시 물어봐 주세요."
                  : "I can't look that up just now. Please ask again in a moment.";
}

std::string restOf(size_t count, size_t most, bool korean) {
    // With 25 words and a limit of 20 it speaks of the first 20; with exactly 20 it says nothing.
    if (count <= most) return {};
    const std::string told = std::to_string(most);
    return korean
        ? "\n앞의 " + told + "단어예요. 나머지는 따로 보내 주세요."
        : "\nThese are the first " + told + " words. Send me the rest of the text by itself.";
}

}  // namespace dev
