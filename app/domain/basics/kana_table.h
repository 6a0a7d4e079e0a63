#pragma once
#include "core/value.h"

/// A kana, or a digraph such as きゃ, with its readings.
struct Kana {
    VALUE(Kana)
    QML_VALUE_TYPE(kana)
    FIELD(QString, text);
    FIELD(QString, romaji);
    FIELD(QString, hangul);
    FIELD(QString, strokes);  // stroke order image, or empty
    // key of the text that explains the difference to similar kana, or empty
    FIELD(QString, advice);
};

/// A section of the kana chart, row by row. Empty cells have no text.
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

/// All sections of the kana chart of a script.
struct KanaTable {
    VALUE(KanaTable)
    QML_VALUE_TYPE(kanaTable)
    FIELD(KanaGrid, seion);
    FIELD(KanaGrid, dakuten);
    FIELD(KanaGrid, youon);
    FIELD(KanaGrid, extensions);  // for loanwords, katakana only
    static const KanaTable &of(KanaScript script);
    QList<Kana> all() const;
};

/// Katakana that are easily confused.
QList<Kana> confusableKana();
/// The kana that this one is easily confused with.
QList<Kana> confusablePartners(const Kana &kana);
