#include "devserver/providers/dictionary_questions.h"
#include "devserver/providers/sentence_words.h"
#include "devserver/providers/word_replies.h"
#include <QRegularExpression>

namespace dev {

/// Whether a question, with 語 for its Japanese, asks what that means or how it is used.
static bool isAboutUse(const QString &question) {
    static const QRegularExpression asking(
        "^[^\\p{L}]*語[^\\p{L}]*$|\\bmean|\\bwhat('s| is| are)\\b|\\bhow "
        ".*\\buse|\\bexplain|\\bgrammar|"
        "뜻|의미|무슨|뭐|뭔|무엇|문법|설명|[써쓰]",
        QRegularExpression::CaseInsensitiveOption);
    return question.contains(asking);
}

std::optional<ModelReply> aboutEnding(const Question &question, bool korean) {
    static const QRegularExpression marks("[~〜～…]");
    const QString asked = QString::fromStdString(question.text);
    const std::string ending = japaneseIn(asked).remove(marks).toStdString();
    if (ending.empty() || !isAboutUse(withoutJapanese(asked))) return {};
    const Json found = question.call->with({{"ending", ending}}).row(R"(
        select * from dictionary.endings where instr(',' || pattern || ',', ',' || :ending || ','))");
    if (found.is_null()) return {};
    const auto told = [&](const char *english, const char *inKorean) {
        return found[korean ? inKorean : english].get<std::string>();
    };
    return ModelReply{.text = "「" + ending + "」 — " + told("en", "ko") +
            (korean ? "\n\n### 이렇게 써요\n- " : "\n\n### In a sentence\n- ") +
            found["ja"].get<std::string>() + "  \n  " + told("sentenceEn", "sentenceKo")};
}

}  // namespace dev
