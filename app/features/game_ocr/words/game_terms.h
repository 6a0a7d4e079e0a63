#pragma once
#include "data/api/dictionary_api.h"

/// A text as it is searched for words: letters in one form, blanks only where they part something.
QString normalizeGameOcrText(const QString &text);
/// Texts that are the same but for blanks and line ends have one identity.
QString gameOcrTextIdentity(const QString &text);
/// Puts words together again that a text box has cut at the end of a row. Menus and names keep
/// their rows.
QString joinWrappedRows(const QString &text);

/// All meanings of an entry, in the learner's language where the dictionary knows it.
QString gameEntryMeaning(const DictionaryResult &entry, const QString &language);
