#pragma once
#include <QStringList>
#include <string>
#include <vector>

namespace dev {

/// Features: part of speech with three subtypes, inflection type and form, base form, reading,
/// pronunciation. Unknown words have no base form and reading.
struct Morpheme {
    QString written;
    qsizetype start;
    QStringList features;
    std::string baseReading = {};  // if the phrase tells it
    QString kana = {};             // or what else the original has for it
};

/// A part of a text that is one word with these features.
struct WholeWord {
    qsizetype start, end;
    const char *features = "*";
};

/// No word goes on behind the `breaks`: ははは　いしゃです has no はいしゃ.
std::vector<Morpheme> morphemesOf(
    const QString &text, const QList<qsizetype> &breaks = {}, const QList<WholeWord> &whole = {});

/// The likeliest ways to split a text, the best first.
std::vector<std::vector<Morpheme>> likelyMorphemesOf(const std::string &text, int count);

/// How unusual a text is.
int costOf(const QString &text);
/// By how much the cost of what somebody says falls if it is written as it is meant.
constexpr int moreUsual = 2300;

bool isUnknown(const QStringList &features);

/// Whether a word only adds to the one before.
bool isEnding(const QStringList &features);

/// Whether the text consists of hiragana and katakana.
bool isKana(const QString &text);

std::string hiragana(const QString &katakana);

}  // namespace dev
