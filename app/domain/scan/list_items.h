#pragma once
#include "data/api/dictionary_api.h"

/// What stands between the blanks and marks of each row: in a list the words and their readings,
/// otherwise parts of sentences. `end` includes a full stop.
using ItemRows = QList<QList<TermSpan>>;
ItemRows listItems(const QStringList &lines);
