#include "chat_tools.h"
#include "chat_repository.h"
#include "core/json/codec.h"
#include <QRegularExpression>

namespace {

const Json text{{"type", "string"}};
Json textUpTo(int longest) { return {{"type", "string"}, {"maxLength", longest}}; }
Json integerUpTo(int most) { return {{"type", "integer"}, {"maximum", most}}; }
Json integer(int least, int most) {
    return {{"type", "integer"}, {"minimum", least}, {"maximum", most}};
}
const Json offset{{"type", "integer"}, {"minimum", 0}};
const Json flag{{"type", "boolean"}};
const Json level{{"type", {"integer", "null"}}, {"minimum", 1}, {"maximum", 5}};
Json listOf(const Json &items, const char *limit) {
    return {{"type", "array"}, {"description", limit}, {"items", items}};
}
Json described(Json property, const char *description) {
    return property["description"] = description, property;
}

Json object(const Json &required, const Json &properties) {
    Json schema{{"type", "object"}};
    if (!required.empty()) schema["required"] = required;
    schema["properties"] = properties;
    return schema;
}

/// A call for each single word or wordbook.
const QList<ChatToolDef> &catalog() {
    static const Json none = Json::array();
    static const QList<ChatToolDef> tools{
        {"search_idioms", "Find idioms, proverbs or four-character expressions by ref or query.",
            object(none,
                {{"ref", text}, {"query", textUpTo(30)},
                    {"type",
                        {{"type", "string"}, {"enum", {"kanyouku", "kotowaza", "yojijukugo"}}}},
                    {"limit", integerUpTo(10)}})},
        {"search_words", "Search the user's vocab by term/reading/meaning (<=20 matches).",
            object({"query"}, {{"query", text}, {"limit", integerUpTo(20)}})},
        {"lookup_word",
            "Verify a Japanese term in my vocab and dictionary; returns wordRef/dictRef.",
            object({"term"}, {{"term", textUpTo(30)}})},
        {"add_word", "Propose adding a dictionary-backed word. Get dictRef from lookup_word first.",
            object({"dictRef", "meaning"},
                {{"dictRef", text}, {"meaning", text}, {"jlptLevel", level}}),
            true},
        {"set_mastered", "Toggle word mastered status (true=mastered, false=active).",
            object({"wordId", "mastered"}, {{"wordId", text}, {"mastered", flag}}), true},
        {"add_word_to_wordbook",
            "Add word to book. wordId/wordbookId may be @N for an earlier add_word/create_wordbook "
            "in this batch.",
            object({"wordId", "wordbookId"}, {{"wordId", text}, {"wordbookId", text}}), true},
        {"remove_word_from_wordbook", "Remove a word from a wordbook (keeps the word).",
            object({"wordId", "wordbookId"}, {{"wordId", text}, {"wordbookId", text}}), true},
        {"create_wordbook", "Create a new wordbook.",
            object({"name"}, {{"name", textUpTo(50)}, {"description", textUpTo(200)}}), true},
        {"edit_word", "Edit a word's reading/meaning/JLPT (not the kanji term).",
            object({"wordId"},
                {{"wordId", text}, {"reading", text}, {"meaning", text}, {"jlptLevel", level}}),
            true},
        {"edit_wordbook", "Rename or change a wordbook description.",
            object({"wordbookId"},
                {{"wordbookId", text}, {"name", textUpTo(50)}, {"description", textUpTo(200)}}),
            true},
        {"list_wordbooks", "Search my wordbook names; returns ids and nextOffset.",
            object(none, {{"query", text}, {"offset", offset}, {"limit", integer(1, 20)}})},
        {"list_words", "List my words; random=true samples my vocabulary.",
            object(none, {{"random", flag}, {"offset", offset}, {"limit", integer(1, 20)}})},
        {"list_quiz_sessions",
            "List my quiz ids, dates and counts of Hard/Again ratings; newest first.",
            object(none,
                {{"before", described(text, "Exclusive yyyy-MM-dd date cursor.")},
                    {"limit", integer(1, 10)}})},
        {"list_quiz_mistakes",
            "Rank words by how often they were rated Hard/Again across quiz history.",
            object(none, {{"offset", offset}, {"limit", integer(1, 20)}})},
        {"get_quiz_session",
            "Get quiz results by sessionId; paginated. Good/Easy are correct, Again/Hard are "
            "incorrect. Mistakes includes the incorrect cards on this "
            "page. Recorded answer evidence is separate.",
            object({"sessionId"},
                {{"sessionId", text}, {"offset", offset}, {"limit", integer(1, 20)}})},
        {"list_wordbook_words", "List words using wordbookId from list_wordbooks; paginated.",
            object({"wordbookId"},
                {{"wordbookId", text}, {"limit", integerUpTo(20)}, {"offset", offset}})},
        {"get_word_examples", "Get example sentences for a word already in view.",
            object(none, {{"wordId", text}, {"dictRef", text}})},
    };
    return tools;
}

/// Calls for many at once.
const QList<ChatToolDef> &listForms() {
    static const QList<ChatToolDef> tools{
        {"lookup_word",
            "Verify Japanese terms in my vocab and dictionary; one result per term, in order, each "
            "with wordRef/dictRef. Pass every term of a request in one call.",
            object({"terms"},
                {{"terms", listOf(textUpTo(30), "At most 100 terms.")},
                    {"includeKanjiReadings",
                        described(flag, "Include on and kun readings for single-kanji terms.")}})},
        {"add_word",
            "Propose adding dictionary-backed words, one item per word, each optionally into a "
            "wordbook in the same change. Get each dictRef from lookup_word first.",
            object({"items"},
                {{"items",
                    listOf(
                        object({"dictRef", "meaning"},
                            {{"dictRef", text}, {"meaning", text},
                                {"wordbookId",
                                    described(text,
                                        "The wordbook to put the word in: a real id from "
                                        "list_wordbooks, or the @N of a "
                                        "create_wordbook proposed in this turn. Null for none.")}}),
                        "At most 100 items.")}}),
            true},
        {"add_word_to_wordbook",
            "Add existing words to one wordbook. Each wordId is a real word id or the @N of an "
            "add_word item proposed in this turn; wordbookId likewise "
            "for create_wordbook.",
            object({"wordIds", "wordbookId"},
                {{"wordIds", listOf(text, "At most 100 words.")}, {"wordbookId", text}}),
            true},
        {"set_mastered", "Mark words mastered (true) or back to learning (false).",
            object({"wordIds", "mastered"},
                {{"wordIds", listOf(text, "At most 100 words.")}, {"mastered", flag}}),
            true},
    };
    return tools;
}

std::optional<ChatToolDef> named(const QList<ChatToolDef> &tools, const QString &name) {
    const auto found = std::ranges::find(tools, name, &ChatToolDef::name);
    return found == tools.end() ? std::nullopt : std::optional(*found);
}

}  // namespace

ChatToolDef publicSearchTool() {
    return {"search_public_web",
        "Find current public information, sources or images when a web lookup is needed. Use only "
        "a short, standalone query about a public topic.",
        object({"query"}, {{"query", text}})};
}

/// The same for every kind of conversation. Nothing is taken out of a wordbook.
QList<ChatToolDef> nativeToolsFor(ChatScopeKind) {
    QList<ChatToolDef> tools;
    for (const ChatToolDef &tool : catalog())
        if (tool.name != "remove_word_from_wordbook")
            tools += named(listForms(), tool.name).value_or(tool);
    return tools;
}

std::optional<ChatToolDef> getChatTool(const QString &name) {
    return name == publicSearchTool().name ? publicSearchTool() : named(catalog(), name);
}

std::optional<QList<Json>> nativeBatchItems(const QString &tool, const Json &args) {
    const bool ofItems = tool == "add_word";
    if (!ofItems && tool != "add_word_to_wordbook" && tool != "set_mastered") return {};
    const std::string key = ofItems ? "items" : "wordIds";
    const Json list = args.value(key, Json());
    if (!list.is_array() || list.empty())
        throw ToolRefusal(QString("Missing argument \"%1\": pass a list of at least one %2.")
                .arg(QString::fromStdString(key), ofItems ? "item" : "word id"));
    QList<Json> calls;
    for (const Json &item : list) {
        Json call = ofItems && item.is_object() ? item : Json::object();
        if (!ofItems) {
            call["wordId"] = item;
            for (const auto &[name, value] : args.items())
                if (name != key) call[name] = value;
        }
        calls += call;
    }
    return calls;
}

std::optional<QString> publicWebSearchQuery(const Json &query) {
    static const QRegularExpression unfit(
        "[\\x{0}-\\x{1f}\\x{7f}\\x{202a}-\\x{202e}\\x{2066}-\\x{2069}@]|://");
    if (!query.is_string()) return {};
    const QString text = decodeText(query).trimmed();
    if (text.isEmpty() || text.toUcs4().size() > 160 || unfit.match(text).hasMatch()) return {};
    return text;
}
