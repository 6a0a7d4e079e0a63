#pragma once
#include "core/japanese.h"

/// Whether the dictionary may be asked for the term: only a short one with a Japanese letter can be
/// a word.
inline bool isLookupSafeTerm(const QString &term) {
    return term.size() <= 20 && std::ranges::any_of(term, isJapanese);
}
