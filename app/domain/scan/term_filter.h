#pragma once
#include "core/japanese.h"
#include <QHash>
#include <QStringList>
#include <optional>

/// Whether to look up the term: at most 20 characters, at least one of them Japanese.
inline bool isLookupSafeTerm(const QString &term) {
    return term.size() <= 20 && std::ranges::any_of(term, isJapanese);
}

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
std::optional<RejectionReason> rejectionReason(const QString &term);
inline bool isNoWord(const QString &term) { return rejectionReason(term).has_value(); }

/// Whether a term has a typical shape of recognition and segmentation errors. Some words have it
/// too, such as コーヒー and 特に, so only the dictionary can tell.
bool isDoubtfulTerm(const QString &term);

/// How often each term occurs.
QHash<QString, int> termCounts(const QStringList &terms);

/// Whether a term recognized in an image is reliable. Short katakana is often misread, so it must
/// occur more than once.
bool shouldKeepOcrTerm(const QString &term, const QHash<QString, int> &counts);
