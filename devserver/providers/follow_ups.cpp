#include "devserver/providers/follow_ups.h"
#include "devserver/providers/any_case.h"
#include "devserver/providers/senses.h"
#include "devserver/providers/tool_results.h"
#include <ranges>

namespace dev {

/// The word that a reply explains. Empty if it explains none.
static SoughtWord explainedIn(const std::string &reply) {
    static const QRegularExpression heading(
        "^\\*\\*([^*]+)\\*\\* — .*(?:\\n\\n- (?:읽는 법|Read): (.+))?",
        QRegularExpression::MultilineOption);
    const auto found = heading.match(QString::fromStdString(reply));
    const std::string term = found.captured(1).toStdString();
    return {.term = term, .spelling = term, .reading = found.captured(2).toStdString()};
}

std::optional<SoughtWord> wordTold(const Question &question) {
    if (question.earlier.empty()) return {};
    const SoughtWord told = explainedIn(question.earlier.back().reply);
    return told.term.empty() ? std::nullopt : std::optional(told);
}

/// The words that a reply explains or lists beside that, with what tells them apart. Conversations
/// keep no readings in the list.
static std::vector<Json> wordsIn(const Question &question, const Exchange &exchange) {
    static const QRegularExpression word(
        "^(?|- (\\S+)(?: \\([^)]+\\))?|\\*\\*([^*]+)\\*\\*) — (.+)$",
        QRegularExpression::MultilineOption);
    const std::string reading = explainedIn(exchange.reply).reading;
    std::vector<Json> words;
    for (const auto &match : word.globalMatch(QString::fromStdString(exchange.reply))) {
        const std::string term = match.captured(1).toStdString();
        const std::string meaning = match.captured(2).toStdString();
        Json entry = question.call
                         ->with({{"term", term}, {"reading", reading}, {"meaning", meaning},
                             {"question", exchange.question}})
                         .row(R"(
            select :term as term, term as spelling, reading, line, coalesce((
                select sense from dictionary.senses where entry = e.rowid and instr(lower(:question), asked)), :meaning) as meaning
            from dictionary.entries e
            where term = :term or inKana and reading = :term order by reading = :reading desc, taught is null, rowid limit 1)");
        if (!entry.is_null()) words.push_back(entry);
    }
    return words;
}

/// Words among which the learner may choose, and the question that they answered.
struct Choice {
    QString question;
    std::vector<Json> words;
};

/// The words of the latest reply with several. Those that were explained already come last.
static Choice latestChoice(const Question &question) {
    std::vector<std::string> explained;
    for (const Exchange &exchange : question.earlier | std::views::reverse) {
        explained.push_back(explainedIn(exchange.reply).term);
        if (explained.back().empty()) break;
        std::vector<Json> words, known;
        for (const Json &word : wordsIn(question, exchange))
            (std::ranges::count(explained, textOf(word, "term")) ? known : words).push_back(word);
        words.insert(words.end(), known.begin(), known.end());
        if (words.size() > 1) return {QString::fromStdString(exchange.question), words};
    }
    return {};
}

/// How people say that another word is meant, how they ask for any other, and what they name that
/// isn't meant.
static const QRegularExpression
    correcting = anyCase(
        "\\bi (?:mean|meant)\\b|^(?:no\\b.*)?\\b(?:not|the other|another|something else)\\b|"
        "말고|말이[야에요]|말인데|[다라]는 뜻(?!.*\\?)|다른 ?(?:거|것|게|건|뜻|말|단어)"),
    any = anyCase("\\b(?:other|another|else|different|not that)\\b|다른|말고[^\\p{L}]*$"),
    notMeant = anyCase("^.*말고|\\bnot (?:the )?\\w+");

static ModelReply choiceAgain(std::vector<Json> words, bool korean) {
    const Json first = words[0];
    words.erase(words.begin());
    return {.text = (korean ? "어느 말이에요?\n\n**" : "Which one do you mean?\n\n**") +
            textOf(first, "term") + "** — " + textOf(first, "meaning") + "\n" +
            alternatives(words, korean)};
}

/// Explains another word of the last replies, if the learner says that it is meant, or only what it
/// means: "the bridge".
static std::optional<ModelReply> aboutOther(const Question &question, bool korean) {
    static const QRegularExpression brief("^[^\\p{L}]*(?:[\\p{L}'’]+[^\\p{L}]*){1,5}$");
    const QString text = QString::fromStdString(question.text);
    const auto told = wordTold(question);
    const bool isCorrection = text.contains(correcting);
    if (!told || !(isCorrection || text.contains(brief))) return {};
    auto [asked, words] = latestChoice(question);
    if (!isCorrection)
        for (Json &word : words) word["line"] = "";  // what the learner hasn't read
    const QString hint = QString(text).remove(notMeant);
    auto meant = meantBy(clueIn(hint, asked), words);
    if (meant.empty() && text.contains(any)) {
        meant = words;
        std::erase_if(meant, [&](const Json &word) { return textOf(word, "term") == told->term; });
    }
    if (!meant.empty()) return aboutWord(question, oneOf(meant), korean);
    const bool isNamedAgain = !meantBy(hint, words).empty();  // "you are right", for "right"
    if (isNamedAgain) return choiceAgain(words, korean);
    if (!isCorrection) return {};
    return ModelReply{.text = korean
            ? "그 말에 맞는 다른 단어는 못 찾았어요. “다리가 일본어로 뭐예요?”처럼 뜻으로 물어봐 "
              "주세요."
            : "I have found no other word for that. Ask for it by its meaning, such as “How do "
              "you say bridge?”"};
}

/// Whether the question asks for another example, or just for "another one" after some.
static bool asksForExample(const QString &question, const std::string &reply) {
    static const QRegularExpression
        named = anyCase(
            "\\b(?:another|more|other|different|new)\\b.*\\b(?:examples?|sentences?)\\b|"
            "(?:더|하나|다른|또).*예문|예문.*(?:더|하나|다른|또)"),
        further = anyCase(
            "^(?:(?:and|ok|please|give me|show me|can i have)\\b[, ]*)*(?:another|more|"
            "one more)(?: one)?(?:,? please)?[^\\p{L}]*$|^(?:하나|또|한 개) ?(?:만 )?더");
    const bool hasExample =
        holds(reply, "\n### In a sentence") || holds(reply, "\n### 이렇게 써요");
    return question.contains(named) || (hasExample && question.contains(further));
}

std::optional<ModelReply> aboutLastReply(const Question &question, bool korean) {
    static const QRegularExpression easier =
        anyCase("\\b(?:easier|simpler|simplify)\\b|더 쉬[운게]|쉽게");
    const QString text = QString::fromStdString(question.text);
    if (question.earlier.empty()) return {};
    if (text.contains(easier))
        return ModelReply{.text = korean
                ? "더 쉽게 말하는 건 진짜 모델이 할 수 있는 일이에요. 예문은 쉬운 것부터 보여 "
                  "드려요."
                : "To say it in an easier way takes a real model. Of the examples, the easiest "
                  "come first."};
    if (!asksForExample(text, question.earlier.back().reply)) return aboutOther(question, korean);
    auto word = wordTold(question);
    if (!word)
        return ModelReply{.text = korean ? "그 말의 예문은 더 찾지 못했어요."
                                         : "I know no other example of that."};
    word->isTold = true;
    return aboutWord(question, *word, korean);
}

}  // namespace dev
