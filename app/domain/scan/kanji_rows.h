#pragma once
#include "list_items.h"

// Tables of kanji have their readings beside or below them: 読 ドク よ・む.

/// The kanji whose readings are in a row. Empty elsewhere.
QString kanjiOfRow(const ItemRows &rows, qsizetype row);

/// What this row and those around it have for the same kanji.
QList<TermSpan> itemsOfKanji(const ItemRows &rows, qsizetype row);

/// The words with an end in kana whose readings these may be: 読む for よむ or よ・む, where that
/// ends.
QList<TermSpan> wordsOfReadings(const ItemRows &rows, qsizetype row);

/// Whether it may be a reading that a kanji only has in compounds: せん, but not おとうさん.
bool canBeOnReading(const QString &kana);
