#pragma once
#include "core/value.h"

/// The reading of a word in a reply, from `start` up to `end` in UTF-16 code units.
struct ChatReading {
    VALUE(ChatReading)
    QML_VALUE_TYPE(chatReading)
    FIELD(int, start);
    FIELD(int, end);
    FIELD(QString, term);
    FIELD(QString, reading);
};

// Models often write readings in brackets, as in 漢字（かんじ）, although Quelta displays furigana.

/// Removes readings in brackets, so that a model doesn't imitate its own earlier replies. If the
/// text gives several readings for a word, they are its subject and stay.
QString withoutGeneratedPronunciations(const QString &text);

/// The furigana of a text, and the positions of brackets that repeat them.
struct ReadingsAbove {
    QList<ChatReading> readings;
    QList<std::pair<int, int>> brackets;
};
/// If a bracket contradicts the reading of its word, the text is about readings: that word keeps
/// all brackets and gets no furigana.
ReadingsAbove readingsAbove(const QString &text, const QList<ChatReading> &readings);
/// Removes the brackets that repeat these readings.
QString withoutRedundantReadings(QString text, const QList<ChatReading> &readings);
