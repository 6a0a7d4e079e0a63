#pragma once
#include <QHash>
#include <QStringList>
#include <optional>

enum class RejectionReason {
    Empty,
    NoJapanese,
    ContainsDigit,
    AffixOnly,
    InflectionOnly,
    FunctionWord,
    NoisePattern
};

/// Why a piece of a text is no word to learn. Nothing when it may be one.
std::optional<RejectionReason> extractedTermRejectionReason(const QString &term);
inline bool shouldRejectExtractedTerm(const QString &term) {
    return extractedTermRejectionReason(term).has_value();
}

/// Whether a term has a shape that misread or badly cut text often has, and some words too, as
/// コーヒー and 特に: only the dictionary can tell.
bool isDoubtfulTerm(const QString &term);

/// How often each term occurs.
QHash<QString, int> buildTermFrequencyMap(const QStringList &terms);

/// Whether a term that was read in a picture can be trusted. Short katakana is often misread, and
/// counts only when it occurs again.
bool shouldKeepOcrTerm(const QString &term, const QHash<QString, int> &counts);
