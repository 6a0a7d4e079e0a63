#pragma once
#include <QString>

/// A word as the dictionary is asked for it.
inline QString normalizeGameTerm(const QString &term) {
    return term.trimmed().normalized(QString::NormalizationForm_KC);
}

/// Whether a text can be one Japanese word.
bool validGameTerm(const QString &term);
