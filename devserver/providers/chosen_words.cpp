#include "devserver/providers/chosen_words.h"
#include "devserver/providers/any_case.h"

namespace dev {

/// Whether the text has this name, by itself or before a particle.
static bool hasName(const QString &text, const QString &name) {
    static const QString particles = "만|은|는|이|가|을|를|도|랑|하고|과|와|と|や";
    return !name.isEmpty() &&
        text.contains(anyCase("(?<=^|\\P{L}|と|や)" + QRegularExpression::escape(name) +
            "(?=$|\\P{L}|" + particles + ")"));
}

static bool isNamed(const QString &text, const SentenceWord &word) {
    static const QRegularExpression between("[,;] "), infinitive("^to ");
    QStringList names = QString::fromStdString(word.meaning).replace(infinitive, "").split(between);
    names += {QString::fromStdString(word.base), QString::fromStdString(word.reading)};
    return std::ranges::any_of(names, [&](const QString &name) { return hasName(text, name); });
}

/// Whether the text counts the word in this place, as "the last one" and "the first two".
static bool isCounted(const QString &text, qsizetype place, qsizetype count) {
    static const QStringList numbers{"two", "three", "four", "five", "두", "세", "네", "다섯"},
        ordinals{"\\bfirst\\b|첫|처음", "\\bsecond\\b|두 ?번째", "\\bthird\\b|세 ?번째",
            "\\bfourth\\b|네 ?번째", "\\bfifth\\b|다섯 ?번째"};
    static const QRegularExpression several = anyCase("(?:(last|마지막)|first|첫|처음|앞)의? ?(" +
                                        numbers.join('|') + ")(?!\\p{L}| ?번째)"),
                                    last = anyCase("\\blast\\b|마지막");
    const auto counted = several.match(text);
    if (counted.hasMatch()) {
        const qsizetype most = 2 + numbers.indexOf(counted.captured(2).toLower()) % 4;
        return (counted.hasCaptured(1) ? count - 1 - place : place) < most;
    }
    return text.contains(anyCase(ordinals.value(place, "$^"))) ||
        (place == count - 1 && text.contains(last));
}

std::vector<SentenceWord> chosenFrom(
    const std::vector<SentenceWord> &words, const QString &request) {
    static const QRegularExpression
        others = anyCase(
            "(?:\\b(?:without|except|excluding|apart from|(?:all|them|every\\w*|words)\\b.* "
            "but|but not)|, "
            "not) (.+)|(.+?) "
            "?(?:빼고|제외하고|말고)"),
        only = anyCase(
            "\\bonly (.+)|\\b(?:add|save) (?:just (.+)|(the "
            "(?:first|second|third|fourth|fifth|last)\\b.*))|(.+)만(?= )|"
            "(.*(?:번째|마지막|처음|첫|앞의?)(?: ?[두세네]| ?다섯)? ?(?:개|거|것|단어))"),
        unsaved = anyCase(
            "\\b(?:new|unknown|don['’]?t know|in|of|from)\\b|모르는|새로운|새 |없는|안 "
            "배운|나온|있는");
    const auto left = others.match(request), kept = only.match(request);
    if (!left.hasMatch() && !kept.hasMatch()) return words;
    const QString named = (left.hasMatch() ? left : kept).capturedTexts().last();
    std::vector<SentenceWord> chosen, rest;
    for (size_t i = 0; i < words.size(); ++i)
        (isNamed(named, words[i]) || isCounted(named, i, words.size()) ? chosen : rest)
            .push_back(words[i]);
    if (chosen.empty() && kept.hasMatch() && named.contains(unsaved)) return words;
    if (chosen.empty()) return {};
    return left.hasMatch() ? rest : chosen;
}

}  // namespace dev
