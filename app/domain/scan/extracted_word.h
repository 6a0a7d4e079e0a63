#pragma once
#include "core/value.h"

/// How a term of a text led to its dictionary entry: it is written so, read so, an inflected form,
/// or one half of a longer word.
enum class MatchSource { Exact, Reading, Inflection, Split };

/// A word that was found in a text. Without an entry the dictionary doesn't know it.
struct ExtractedWord {
    VALUE(ExtractedWord)
    QML_VALUE_TYPE(extractedWord)
    FIELD(QString, term);
    FIELD(QString, reading);
    FIELD(QString, meaning);
    OPTIONAL(int, jlpt);
    OPTIONAL(QString, entryId);
    std::optional<MatchSource> matchSource = {};

    bool isKnown() const { return entryId.has_value(); }
    Q_PROPERTY(bool adjusted READ isAdjusted FINAL)
    /// It stands otherwise in the text.
    bool isAdjusted() const { return matchSource && matchSource != MatchSource::Exact; }
};
