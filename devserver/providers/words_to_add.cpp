#include "devserver/providers/words_to_add.h"
#include "devserver/providers/any_case.h"
#include "devserver/providers/chosen_words.h"
#include "devserver/providers/dictionary_questions.h"
#include <ranges>

namespace dev {

/// Those of the table in a reply, or else the first ones that it names, with their readings and
/// meanings if it tells them.
static std::vector<SentenceWord> wordsIn(const std::string &reply) {
    static const QRegularExpression inTable(
        "^\\| \\*\\*([^*]+)\\*\\* \\| ([ぁ-ゖァ-ヺー]*)(?: \\| (.*) \\|$)?",
        QRegularExpression::MultilineOption),
        named("\\*\\*[^*]*[\\p{sc:Han}ぁ-ヺ][^*]*\\*\\*(?:, \\*\\*[^*]+\\*\\*)*"),
        reading("\n- (?:읽는 법|Read): (.*)");
    const QString text = QString::fromStdString(reply);
    std::vector<SentenceWord> words;
    for (const auto &word : inTable.globalMatch(text))
        words.push_back({word.captured(1).toStdString(), word.captured(2).toStdString(),
            word.captured(3).toStdString()});
    if (!words.empty()) return words;
    for (const QString &name :
        named.match(text).captured().remove('*').split(", ", Qt::SkipEmptyParts))
        words.push_back({name.toStdString()});
    if (words.size() == 1) words[0].reading = reading.match(text).captured(1).toStdString();
    return words;
}

/// What was asked about counts only if the reply has told nothing of it, as after a failed lookup.
static std::vector<SentenceWord> wordsIn(const Question &question, const Exchange &exchange) {
    const auto told = wordsIn(exchange.reply);
    return told.empty() ? wordsOf(question, japaneseIn(QString::fromStdString(exchange.question)))
                        : told;
}

static bool hasTable(const Exchange &exchange) { return holds(exchange.reply, "\n|"); }

/// Whether the learner has sent a text of several sentences or lines, and not only quoted it.
static bool isText(const Exchange &exchange) {
    static const QRegularExpression goesOn(
        "[\\p{sc:Han}ぁ-ヺー][^\\p{L}]*[。！？!?\n][^\\p{L}]*[\\p{sc:Han}ぁ-ヺー]");
    return QString::fromStdString(exchange.question).contains(goesOn);
}

static bool isSentence(const Exchange &exchange) {
    const QString japanese = japaneseIn(QString::fromStdString(exchange.question));
    return !japanese.isEmpty() && !japanese.contains('\n');
}

static bool isAny(const Exchange &) { return true; }

/// Those of the latest exchange of this kind that has several, among them what the request chooses.
static std::vector<SentenceWord> severalWords(
    const Question &question, const QString &request, bool (*isMeant)(const Exchange &)) {
    for (const Exchange &exchange : question.earlier | std::views::reverse) {
        const auto words =
            isMeant(exchange) ? wordsIn(question, exchange) : std::vector<SentenceWord>();
        const auto chosen = chosenFrom(words, request);
        if (words.size() > 1 && !chosen.empty()) return chosen;
    }
    return {};
}

/// The words that were explained one by one.
static std::vector<SentenceWord> singleWords(const Question &question) {
    std::vector<SentenceWord> all;
    for (const Exchange &exchange : question.earlier)
        for (const SentenceWord &word : wordsIn(question, exchange))
            if (std::ranges::find(all, word) == all.end()) all.push_back(word);
    return all;
}

std::vector<SentenceWord> wordsToAdd(const Question &question) {
    static const QRegularExpression
        text = anyCase(
            "\\b(e-?mails?|mails?|letter|messages?|text|article|story|passage|paragraph|sentences?|"
            "lyrics|dialogue|conversation)\\b|"
            "메일|편지|메시지|문자|본문|지문|기사|이야기|문장|문단|가사|대화|글(?!자)"),
        them = anyCase("\\b(them|these|those|both)\\b|둘|(것|거|단어)들"),
        several = anyCase(
            "\\b(only|all|every\\w*|words|ones|others?|rest|but|without|except|"
            "excluding|first|second|third|fourth|fifth|last)\\b|"
            "만 |전부|모두|모든|단어(?!장)|(^| )다 |빼고|제외하고|말고|나머지|번째|처음|마지막");
    const QString request = QString::fromStdString(question.text);
    const auto named = chosenFrom(wordsOf(question, japaneseIn(request)), request);
    if (!named.empty() || question.earlier.empty()) return named;
    const auto latest = [&](std::initializer_list<bool (*)(const Exchange &)> kinds) {
        std::vector<SentenceWord> words;
        for (const auto kind : kinds)
            if (words.empty()) words = severalWords(question, request, kind);
        return words;
    };
    if (request.contains(text)) return latest({isText, isSentence});
    const bool isAboutLast = request.contains(them);
    if (!isAboutLast && !request.contains(several))
        return chosenFrom(wordsIn(question, question.earlier.back()), request);
    const auto words = isAboutLast ? latest({isAny}) : latest({hasTable, isAny});
    return words.empty() ? chosenFrom(singleWords(question), request) : words;
}

}  // namespace dev
