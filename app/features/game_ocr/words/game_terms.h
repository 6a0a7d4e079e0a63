#pragma once
#include "data/api/dictionary_api.h"

/// Normalizes text for the lookup: character variants and redundant spaces.
QString normalizeGameOcrText(const QString &text);
/// A key for comparing texts without spaces and line breaks.
QString gameOcrTextIdentity(const QString &text);
inline bool isSameText(const QString &a, const QString &b) {
    return gameOcrTextIdentity(a) == gameOcrTextIdentity(b);
}

/// All meanings of an entry, in the learner's language if available.
QString gameEntryMeaning(const DictionaryResult &entry, const QString &language);

bool isUuid(const QString &id);
/// Whether the entry has all data for a word.
bool isUsable(const DictionaryResult &entry);

/// Truncates a text to the length that messages between windows may have, without splitting a
/// surrogate pair.
QString cut(const QString &text, qsizetype most);
