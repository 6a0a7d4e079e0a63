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

static Json wordsOf(const QString &sentence) {
    static const size_t most = 20;
    Json words = Json::array();
    for (const Json &word : wordsIn({sentence.toStdString()}))
        if (word["isTerm"] && words.size() < most &&
            std::ranges::find(words, word["base"]) == words.end())
            words.push_back(word["base"]);
    return words;
}

/// Tells the words of a sentence apart. Without kanji, that is a guess.
ModelReply aboutText(const Question &question, const QString &text, bool korean) {
    static const qsizetype longestTerm = 30;
    Json terms = wordsOf(text);
    if (terms.size() < 2) return aboutWord(question, text, korean);
    terms.insert(terms.begin(), text.left(longestTerm).toStdString());
    if (question.rounds == 0) return lookUp(terms);
    const auto all = resultOf(question, "lookup_word");
    if (!all.is_object()) return {.text = failure(korean)};
    const Json &whole = all["results"][0];
    const std::string asked = terms[0];
    if (textOf(whole, "term") == asked || textOf(whole, "reading") == asked)
        return aboutWord(question, text, korean);
    Json words = Json::array();
    for (const Json &word : all["results"] | std::views::drop(1))
        if (word.value("found", false)) words.push_back(word);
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

/// Those of a table, or else the first one.
static Json wordsToAdd(const QString &reply) {
    static const QRegularExpression inTable(
        "^\\| \\*\\*([^*]+)\\*\\* \\|", QRegularExpression::MultilineOption),
        bold("\\*\\*([^*]+)\\*\\*");
    Json words = Json::array();
    for (const auto &word : inTable.globalMatch(reply))
        words.push_back(word.captured(1).toStdString());
    if (const auto word = bold.match(reply); words.empty() && word.hasMatch())
        words.push_back(word.captured(1).toStdString());
    return words;
}

ModelReply addWords(const Question &question, const QString &, bool korean) {
    const Json words = wordsToAdd(QString::fromStdString(question.before));
    if (words.empty())
        return {.text = korean ? "어떤 단어를 추가할까요?" : "Which word shall I add?"};
    if (question.rounds == 0) return lookUp(words);
    const auto all = resultOf(question, "lookup_word");
    if (!all.is_object()) return {.text = failure(korean)};
    Json items = Json::array();
    std::string names;
    for (const Json &found : all["results"]) {
        if (!found.contains("dictRef") || textOf(found, "source") == "vocab") continue;
        items.push_back({{"dictRef", found["dictRef"]}, {"meaning", found["meaning"]},
            {"wordbookId", nullptr}});
        names += (names.empty() ? "**" : ", **") + textOf(found, "term") + "**";
    }
    if (items.empty())
        return {.text = korean ? "이미 저장한 단어예요 ✅" : "It is among your words already ✅"};
    if (question.rounds == 1) return callTool("add_word", {{"items", items}});
    return {.text = korean
            ? names + "을(를) 추가할게요. 아래에서 확인해 주세요."
            : "Confirm below, and " + names + (items.size() == 1 ? " is yours." : " are yours.")};
}

}  // namespace dev
