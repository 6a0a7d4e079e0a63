#include "grammar_tables.h"
#include "domain/scan/deinflection.h"

/// Example verb and ます stem ending for each godan ending.
constexpr std::pair<const char *, const char *> godanVerbs[] = {
    {"書く", "き"},
    {"泳ぐ", "ぎ"},
    {"話す", "し"},
    {"待つ", "ち"},
    {"死ぬ", "に"},
    {"遊ぶ", "び"},
    {"読む", "み"},
    {"買う", "い"},
    {"取る", "り"},
};

QList<VerbConjugationRow> godanConjugationTable() {
    QList<VerbConjugationRow> rows;
    for (const auto &[ending, te, ta] : godanTeTaEndings())
        for (const auto &[verb, beforeMasu] : godanVerbs)
            if (const QString word = verb; word.endsWith(ending)) {
                const QString stem = word.chopped(1);
                rows.append({.dictionary = word,
                    .masu = stem + beforeMasu + "ます",
                    .te = stem + te,
                    .ta = stem + ta});
            }
    return rows;
}

QList<VerbConjugationRow> ichidanConjugationTable() {
    return {{"食べる", "食べます", "食べて", "食べた"}};
}

QList<VerbConjugationRow> irregularConjugationTable() {
    return {{"する", "します", "して", "した"},
        {"来る\nくる", "来ます\nきます", "来て\nきて", "来た\nきた"}};
}

QList<AdjectiveParadigm> adjectiveParadigms() {
    return {{"高い", "高い", "高くない", "高かった", "高くなかった", "高い"},
        {"静か", "静かだ", "静かではない", "静かだった", "静かではなかった", "静かな"}};
}
