#pragma once
#include "list_items.h"
#include "listed_forms.h"

/// How a word may be spelt if somebody has missed its small kana or heard its long vowels, or text
/// recognition has found a letter twice: べんきょう for べんきよう, りょうり for りょおり,
/// しょくどう for しょよくどう, and ほんや for ほにゃ.
QStringList correctedKana(const QString &kana);

/// Corrects items that are no words unless they are spelt so.
ItemRows withCorrectedKana(ItemRows rows, const EntriesByItem &entries);
