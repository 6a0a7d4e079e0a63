#pragma once
#include "data/api/dictionary_api.h"

/// What the dictionary has for the items of a text.
using EntriesByItem = Keyed<QList<DictionaryResult>>;

// For the items of a list, such as おきます, often without kanji. The server knows the base form of
// other terms; if the dictionary lacks that, use deinflection.h.

/// The entries that sound like a word in kana or, for one that has `pos`, are said as that.
QList<DictionaryResult> soundingLike(const SegmentedTerm &word, const EntriesByItem &entries);

/// Whether the dictionary has the word with these kana.
bool isRead(const QString &word, const QString &kana, const EntriesByItem &entries);

/// The verbs that a polite or plain form may be from, and their kind: おきます gives おきる,
/// ichidan, and おく, godan.
QList<SegmentedTerm> possibleVerbs(const QString &form);

/// These, adjectives, what する, だ or です may be added to, and days of the week: せんたくする
/// gives せんたく, and 月 月曜日.
QList<SegmentedTerm> possibleWords(const QString &form);

/// Those of them that the dictionary has as such words: する for した, which is not 下 in a table.
QStringList wordsOfForm(const QString &item, const EntriesByItem &entries);

/// Whether an item is rather the form of a word that is taught than this entry: いって is hardly
/// 一手, nor 押して an adverb.
bool isRatherForm(const QString &item, const DictionaryResult &entry, const EntriesByItem &entries);

/// Whether an item is the polite form of a usual verb, and no word itself, as すみません is.
bool isPoliteVerb(const QString &item, const EntriesByItem &entries);
