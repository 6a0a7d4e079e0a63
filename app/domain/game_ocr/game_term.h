#pragma once
#include <QString>

/// Normalizes a word for the lookup.
inline QString normalizeGameTerm(const QString &term) {
    return term.trimmed().normalized(QString::NormalizationForm_KC);
}

/// Whether the text could be a single Japanese word.
bool validGameTerm(const QString &term);
