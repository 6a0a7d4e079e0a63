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

/// The words that a reply lists beside the one that it explains. Conversations keep no readings
/// there.
static std::vector<Json> othersIn(const Question &question, const std::string &reply) {
    static const QRegularExpression other(
        "^- (\\S+)(?: \\([^)]+\\))? — (.+)$", QRegularExpression::MultilineOption);
    const std::string reading = explainedIn(reply).reading;
    std::vector<Json> others;
    for (const auto &match : other.globalMatch(QString::fromStdString(reply))) {
        const std::string term = match.captured(1).toStdString();
        Json entry = question.call->with({{"term", term}, {"reading", reading}}).row(R"(
            select :term as term, term as spelling, reading, line from dictionary.entries
            where term = :term or inKana and reading = :term order by reading = :reading desc, taught is null, rowid limit 1)");
        if (entry.is_null()) continue;
        entry["meaning"] = match.captured(2).toStdString();
        others.push_back(entry);
    }
    return others;
}

/// The words of the latest replies of which the learner may mean another, those that weren't
/// explained yet first.
static std::vector<Json> othersTold(const Question &question) {
    std::vector<std::string> explained;
    for (const Exchange &exchange : question.earlier | std::views::reverse) {
        explained.push_back(explainedIn(exchange.reply).term);
        std::vector<Json> others, before;
        for (const Json &other : othersIn(question, exchange.reply))
            (std::ranges::count(explained, textOf(other, "term")) ? before : others)
                .push_back(other);
        others.insert(others.end(), before.begin(), before.end());
        if (!others.empty() || explained.back().empty()) return others;
    }
    return {};
}

/// Explains another word of the last replies, if the learner says that it is meant.
static std::optional<ModelReply> aboutOther(const Question &question, bool korean) {
    static const QRegularExpression
        correcting = anyCase(
            "^(?:(?:no|nope|sorry|actually|oh|well|wait|and)\\b[^\\p{L}]+)*(?:i (?:mean|meant|was "
            "asking)\\b|not\\b|as in\\b|(?:the|what about|how about|an?)\\b(?= (?:[\\p{L}]+ "
            "?){1,4}[^\\p{L}]*$)|(?:the )?other|another|something else)|"
            "말고|말이[야에요]|말인데|말한 ?거|^아니|다른 "
            "?(?:거|것|게|건|뜻|말|단어)|[동명]사|형용사"),
        next = anyCase("\\b(?:other|another|else|different)\\b|다른|말고[^\\p{L}]*$"),
        notMeant = anyCase("^.*말고|\\bnot (?:the )?\\w+");
    const QString text = QString::fromStdString(question.text);
    if (!wordTold(question) || !text.contains(correcting)) return {};
    const auto others = othersTold(question);
    auto meant = meantBy(QString(text).remove(notMeant), others);
    if (meant.empty() && text.contains(next)) meant = others;
    if (!meant.empty()) return aboutWord(question, oneOf(meant), korean);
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
