#pragma once
#include "core/value.h"

/// One kana, or two that are read together, and how it is read.
struct Kana {
    VALUE(Kana)
    QML_VALUE_TYPE(kana)
    FIELD(QString, text);
    FIELD(QString, romaji);
    FIELD(QString, hangul);
    FIELD(QString, strokes);  // the picture that shows how it is written, or nothing
    // names the text that tells it from the katakana it is taken for, or nothing
    FIELD(QString, advice);
};

/// A part of a chart, row by row. Empty cells have no text.
struct KanaGrid {
    VALUE(KanaGrid)
    QML_VALUE_TYPE(kanaGrid)
    FIELD(int, columns) = 0;
    FIELD(QList<Kana>, cells);
    QList<Kana> kana() const;
    /// The other kana of the same row.
    QList<Kana> neighbours(const Kana &kana) const;
};

enum class KanaScript { hiragana, katakana };
std::optional<KanaScript> kanaScriptFromParam(const QString &text);

/// All kana of a script.
struct KanaTable {
    VALUE(KanaTable)
    QML_VALUE_TYPE(kanaTable)
    FIELD(KanaGrid, seion);
    FIELD(KanaGrid, dakuten);
    FIELD(KanaGrid, youon);
    FIELD(KanaGrid, extensions);  // for loanwords, in katakana only
    static const KanaTable &of(KanaScript script);
    QList<Kana> all() const;
};

/// The katakana that learners take for one another.
QList<Kana> confusableKana();
/// Those of them that this one is taken for.
QList<Kana> confusablePartners(const Kana &kana);
