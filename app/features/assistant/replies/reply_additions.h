#pragma once
#include "domain/assistant/reading_annotations.h"
#include "features/ai/chat/web_source.h"

/// Delimiters of placeholders for furigana, the brackets that repeat them, and citations: each
/// placeholder is a number between two private use characters.
namespace ReplyLetter {
inline constexpr QChar reading(0xE000), endOfReading(0xE001), bracket(0xE002), endOfBracket(0xE003),
    citation(0xE004), endOfCitation(0xE005);
}

/// Inserts placeholders into the Markdown of a reply: the index of the reading replaces its word,
/// that of a bracket the bracket, and the indices of the sources follow their passage, counted
/// from 0.
QString withAdditions(
    const QString &text, const ReadingsAbove &above, const QList<WebSource> &sources);
