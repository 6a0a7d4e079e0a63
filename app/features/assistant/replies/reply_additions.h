#pragma once
#include "domain/assistant/reading_annotations.h"
#include "web_source.h"

/// Marks that Quelta puts into a reply: a letter of its own, a number, and another such letter. No
/// model writes them.
namespace ReplyLetter {
inline constexpr QChar reading(0xE000), endOfReading(0xE001), citation(0xE004),
    endOfCitation(0xE005);
}

/// The Markdown of a reply with its additions: in the place of each word that has a reading stands
/// the number of that reading, and behind each passage that comes from the web the numbers of its
/// sources, counted from 0.
QString withAdditions(
    const QString &text, const ReadingsAbove &above, const QList<WebSource> &sources);
