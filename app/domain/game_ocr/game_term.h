#pragma once
#include "core/japanese.h"

/// Normalizes a word for the lookup.
inline QString normalizeGameTerm(const QString &term) { return nfkc(term.trimmed()); }

/// Whether the text could be a single Japanese word.
bool validGameTerm(const QString &term);
