#pragma once
#include "listed_forms.h"

/// A meaning, and the remark in brackets with it: "to take (a photo)".
struct Meaning {
    QString words, remark;
};

/// The meanings in what stands beside a word, such as " - fire, flame".
QList<Meaning> meaningsIn(const QString &text);

/// The entry that means what the text says, with that meaning first. Many have no Korean meaning,
/// but the dictionary finds them by it: 過程 by 과정.
std::optional<DictionaryResult> entryByMeaning(
    const QString &text, const QList<DictionaryResult> &entries, const EntriesByItem &known);

/// Whether any sense of the entry shares a meaning with the other word's.
bool haveSameMeaning(const DictionaryResult &entry, const DictionarySense &other);

/// The entry with the meaning first that the text tells, if any, and its main one beside it: 朝 is
/// "breakfast, morning".
DictionaryResult withMeaningFirst(const QString &text, const DictionaryResult &entry);

/// The same for a search, where another sense only explains why the word was found, and comes
/// behind the main one: どこ is "where, how much".
DictionaryResult withMeaningShown(const QString &text, const DictionaryResult &entry);
