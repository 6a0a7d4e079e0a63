#pragma once
#include "data/api/dictionary_api.h"

/// What the dictionary has for the items of a text.
using EntriesByItem = Keyed<QList<DictionaryResult>>;

/// The verbs that a polite form, or one with て, た or たい, may be from: おきます gives おきる and
/// おく.
QList<SegmentedTerm> verbsOfForm(const QString &form);

/// These, and what する, だ or です may be added to: せんたくする, らくだ, あついです.
QList<SegmentedTerm> wordsOfForm(const QString &form);

/// Whether an item is the polite form of a usual verb, and no word itself, as すみません is.
bool isPoliteVerb(const QString &item, const EntriesByItem &entries);
