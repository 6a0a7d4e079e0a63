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

/// Why a term can't be a word to learn, or nothing.
std::optional<RejectionReason> extractedTermRejectionReason(const QString &term);
inline bool shouldRejectExtractedTerm(const QString &term) {
    return extractedTermRejectionReason(term).has_value();
}

/// Whether a term has a typical shape of recognition and segmentation errors. Some words have it
/// too, such as コーヒー and 特に, so only the dictionary can tell.
bool isDoubtfulTerm(const QString &term);

/// How often each term occurs.
QHash<QString, int> buildTermFrequencyMap(const QStringList &terms);

/// Whether a term recognized in an image is reliable. Short katakana is often misread, so it must
/// occur more than once.
bool shouldKeepOcrTerm(const QString &term, const QHash<QString, int> &counts);
