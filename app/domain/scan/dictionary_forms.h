#pragma once
#include "data/api/dictionary_api.h"

/// What the dictionary has for the items of a text.
using EntriesByItem = Keyed<QList<DictionaryResult>>;

/// The verbs that a polite form may be from: おきます gives おきる and おく. None for other words.
QList<SegmentedTerm> verbsOfPoliteForm(const QString &form);

/// What する, だ or です may be added to: せんたくする, らくだ, あついです. None for other words.
QList<SegmentedTerm> wordsBeforeEnding(const QString &form);

/// Whether an item is the polite form of a usual verb, and no word itself, as すみません is.
bool isPoliteVerb(const QString &item, const EntriesByItem &entries);
