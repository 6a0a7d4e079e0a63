#pragma once
#include "core/value.h"

/// A word of a reply and how it is read. It stands from `start` up to `end`, counted as QString
/// counts.
struct ChatReading {
    VALUE(ChatReading)
    QML_VALUE_TYPE(chatReading)
    FIELD(int, start);
    FIELD(int, end);
    FIELD(QString, term);
    FIELD(QString, reading);
};

// Models write readings in brackets behind words, as in 漢字（かんじ）, although Quelta shows
// readings above them.

/// The text without the readings behind words with kanji, so that a model doesn't learn the habit
/// from its own replies. A word to which the text gives several readings keeps them: the text is
/// about them.
QString withoutGeneratedPronunciations(const QString &text);

/// What can stand above the words of a text, and which brackets say no more than that: from the
/// first place up to the second.
struct ReadingsAbove {
    QList<ChatReading> readings;
    QList<std::pair<int, int>> brackets;
};
/// Where a bracket says something else the text is about how its word is read: that word keeps all
/// brackets, and nothing stands above it.
ReadingsAbove readingsAbove(const QString &text, const QList<ChatReading> &readings);
/// The text as it is read with these readings above it.
QString withoutRedundantReadings(QString text, const QList<ChatReading> &readings);
