#pragma once
#include "list_items.h"
#include "dictionary_forms.h"

/// As a word is spelt if somebody has missed its small kana or heard its long vowels: べんきょう
/// for べんきよう, and りょうり for りょおり.
QString respelt(QString kana);

/// Corrects items that are no words unless they are spelt so.
ItemRows withRespelt(ItemRows rows, const EntriesByItem &entries);
