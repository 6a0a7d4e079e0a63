#pragma once
#include "listed_words.h"

/// Tells words that sound alike by the meaning beside them: はし is 橋 in "はし bridge".
ListedWords asTranslated(
    ListedWords listed, const EntriesByItem &entries, const QStringList &lines);
