#include "devserver/providers/word_replies.h"
#include "app/core/japanese.h"
#include "devserver/providers/tool_results.h"
#include "devserver/text/segments.h"
#include <QRegularExpression>

namespace dev {

static std::string examplesOf(const Question &question) {
    std::string list;
    const auto found = resultOf(question, "get_word_examples");
    if (!found.is_object()) return list;
    for (const auto &example : found.value("examples", Json::array()))
        list += "- " + textOf(example, "sentenceJa") + "  \n  " +
            textOf(example, "sentenceMeaning") + "\n";
    return list;
}

/// Other words that sound like this one, of which only the learner knows which is meant.
static std::string homophonesOf(const Json &word, bool korean) {
    static const size_t most = 4;
    const auto others = word.value("otherMatches", Json::array());
    std::string list;
    for (const auto &other : others | std::views::take(most)) {
        const auto term = textOf(other, "term"), reading = textOf(other, "reading");
        list += "- " + term + (term == reading ? "" : " (" + reading + ")") + " — " +
            textOf(other, "meaning") + "\n";
    }
    if (list.empty()) return list;
    return (korean ? "\n### 이런 말일 수도 있어요\n" : "\n### It may also be\n") + list;
}

static ModelReply lookUp(const Json &terms) {
    return callTool("lookup_word", {{"terms", terms}, {"includeKanjiReadings", nullptr}});
}

ModelReply aboutWord(const Question &question, const QString &word, bool korean) {
    if (question.rounds == 0) return lookUp({word.toStdString()});
    const auto all = resultOf(question, "lookup_word");
    if (!all.is_object()) return {.text = failure(korean)};
    const auto &found = all["results"][0];
    if (!found.value("found", false))
        return {.text = "**" + word.toStdString() + "**" +
                (korean ? "는 사전에서 찾지 못했어요. 표기를 한번 확인해 주세요."
                        : " isn't in the dictionary. Is it written that way?")};
    if (question.rounds == 1 && found.contains("dictRef"))
        return callTool("get_word_examples", {{"wordId", nullptr}, {"dictRef", found["dictRef"]}});
    const bool saved = textOf(found, "source") == "vocab";
    const auto examples = examplesOf(question);
    std::string reply = "**" + textOf(found, "term") + "** — " + textOf(found, "meaning") + "\n\n";
    reply += korean ? "- 읽는 법: " + textOf(found, "reading") + "\n- " +
            (saved ? "이미 단어장에 있어요 ✅" : "아직 저장하지 않은 단어예요") + "\n"
                    : "- Read: " + textOf(found, "reading") + "\n- " +
            (saved ? "Already among your words ✅" : "Not among your words yet") + "\n";
    if (!hasKanji(word)) reply += homophonesOf(found, korean);
    if (!examples.empty())
        reply += (korean ? "\n### 이렇게 써요\n" : "\n### In a sentence\n") + examples;
    if (!saved)
        reply +=
            korean ? "\n“추가해 줘”라고 하면 담아 드려요." : "\nSay “add it”, and I'll propose it.";
    return {.text = reply};
}

/// The words of a sentence with their readings: {"base", "reading"}.
static std::vector<Json> wordsOf(const QString &sentence) {
    static const size_t most = 20;
    std::vector<Json> words;
    for (const Json &word : wordsIn({sentence.toStdString()})) {
        const auto isSame = [&](const Json &known) { return known["base"] == word["base"]; };
        if (word["isTerm"] && words.size() < most && std::ranges::none_of(words, isSame))
            words.push_back({{"base", word["base"]}, {"reading", word["reading"]}});
    }
    return words;
}

/// What was found for a term, as the sentence reads it: 一日 is いちにち or ついたち. Null if it
/// has only other readings, as 十分 for ten minutes. Single kanji may sound changed, as ごみ袋.
static Json readAs(const std::string &reading, const Json &found) {
    if (!found.value("found", false)) return {};
    if (reading.empty()) return found;
    std::vector<Json> matches = found.value("otherMatches", std::vector<Json>());
    matches.insert(matches.begin(), found);
    for (const Json &match : matches)
        if (textOf(match, "reading") == reading) return match;
    const QString term = QString::fromStdString(textOf(found, "term"));
    return term.size() < 2 || !hasKanji(term) ? found : Json();
}

/// Tells the words of a sentence apart. Without kanji, that is a guess.
ModelReply aboutText(const Question &question, const QString &text, bool korean) {
    static const qsizetype longestTerm = 30;
    const std::vector<Json> parts = wordsOf(text);
    if (parts.size() < 2) return aboutWord(question, text, korean);
    const std::string asked = text.left(longestTerm).toStdString();
    Json terms = {asked};
    for (const Json &part : parts) terms.push_back(part["base"]);
    if (question.rounds == 0) return lookUp(terms);
    const auto all = resultOf(question, "lookup_word");
    if (!all.is_object()) return {.text = failure(korean)};
    const Json &whole = all["results"][0];
    if (textOf(whole, "term") == asked || textOf(whole, "reading") == asked)
        return aboutWord(question, text, korean);
    Json words = Json::array();
    for (size_t i = 0; i < parts.size(); ++i)
        if (const Json word = readAs(parts[i]["reading"], all["results"][i + 1]); !word.is_null())
            words.push_back(word);
    const std::string table = tableOf(words, korean);
    if (hasKanji(text))
        return {.text = (korean ? "이런 단어로 된 문장이에요.\n\n" : "These are its words.\n\n") +
                table};
    return {.text = korean ? "이런 말로 들려요.\n\n" + table +
                "\n가나만으로는 어디서 말이 나뉘는지 짐작할 뿐이에요. 다른 말이라면 한자로 쓰거나 "
                "띄어 써 주세요."
                           : "It sounds like these words.\n\n" + table +
                "\nWithout kanji I can only guess where words begin. If you heard others, write "
                "them with kanji or with blanks between them."};
}

/// Those of a table, or else the first one, with their readings if the reply tells them.
static std::vector<Json> wordsToAdd(const QString &reply) {
    static const QRegularExpression inTable(
        "^\\| \\*\\*([^*]+)\\*\\* \\| ([ぁ-ゖァ-ヺー]*)", QRegularExpression::MultilineOption),
        single("\\*\\*([^*]+)\\*\\*(?:.*\\n+- (?:읽는 법|Read): (.*))?");
    std::vector<Json> words;
    const auto add = [&](const QRegularExpressionMatch &word) {
        words.push_back({{"base", word.captured(1).toStdString()},
            {"reading", word.captured(2).toStdString()}});
    };
    for (const auto &word : inTable.globalMatch(reply)) add(word);
    if (const auto word = single.match(reply); words.empty() && word.hasMatch()) add(word);
    return words;
}

ModelReply addWords(const Question &question, const QString &, bool korean) {
    const std::vector<Json> words = wordsToAdd(QString::fromStdString(question.before));
    const ModelReply unclear = {
        .text = korean ? "어떤 단어를 추가할까요?" : "Which word shall I add?"};
    if (words.empty()) return unclear;
    Json terms = Json::array(), items = Json::array();
    for (const Json &word : words) terms.push_back(word["base"]);
    if (question.rounds == 0) return lookUp(terms);
    const auto all = resultOf(question, "lookup_word");
    if (!all.is_object()) return {.text = failure(korean)};
    std::string names;
    bool isSaved = false;
    for (size_t i = 0; i < words.size(); ++i) {
        const Json found = readAs(words[i]["reading"], all["results"][i]);
        isSaved |= !found.is_null() && textOf(found, "source") == "vocab";
        if (!found.contains("dictRef") || textOf(found, "source") == "vocab") continue;
        items.push_back({{"dictRef", found["dictRef"]}, {"meaning", found["meaning"]},
            {"wordbookId", nullptr}});
        names += (names.empty() ? "**" : ", **") + textOf(found, "term") + "**";
    }
    if (items.empty() && isSaved)
        return {.text = korean ? "이미 저장한 단어예요 ✅" : "It is among your words already ✅"};
    if (items.empty()) return unclear;
    if (question.rounds == 1) return callTool("add_word", {{"items", items}});
    return {.text = korean
            ? names + "을(를) 추가할게요. 아래에서 확인해 주세요."
            : "Confirm below, and " + names + (items.size() == 1 ? " is yours." : " are yours.")};
}

}  // namespace dev
