#pragma once
#include "data/api/dictionary_api.h"

/// A text as it is searched for words: letters in one form, blanks only where they part something.
QString normalizeGameOcrText(const QString &text);
/// Texts that are the same but for blanks and line ends have one identity.
QString gameOcrTextIdentity(const QString &text);
/// Puts words together again that a text box has cut at the end of a row. Menus and names keep their rows.
QString joinWrappedRows(const QString &text);

/// Which of the entries that were found for a term of a text it is: one that is written so, and where the text tells how it is read,
/// read so. The form in which it stands there comes first.
QList<DictionaryResult> entriesInText(const QString &term, const QString &reading, const QList<DictionaryResult> &entries);

/// All meanings of an entry, in the learner's language where the dictionary knows it.
QString gameEntryMeaning(const DictionaryResult &entry, const QString &language);
