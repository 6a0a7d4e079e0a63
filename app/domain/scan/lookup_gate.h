#pragma once
#include "core/japanese.h"

/// Whether to look up the term: at most 20 characters, at least one of them Japanese.
inline bool isLookupSafeTerm(const QString &term) {
    return term.size() <= 20 && std::ranges::any_of(term, isJapanese);
}
