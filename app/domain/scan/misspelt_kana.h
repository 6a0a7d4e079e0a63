#pragma once
#include "list_items.h"
#include "listed_forms.h"

/// As a word is spelt if somebody has missed its small kana or heard its long vowels: べんきょう
/// for べんきよう, and りょうり for りょおり.
QString correctedKana(QString kana);

/// Corrects items that are no words unless they are spelt so.
ItemRows withCorrectedKana(ItemRows rows, const EntriesByItem &entries);
