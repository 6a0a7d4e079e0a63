#pragma once
#include "data/api/dictionary_api.h"

/// Blanks out the names of the columns above a list, such as 単語|読み|意味, without moving the
/// rest.
QStringList withoutHeader(QStringList lines);

/// Blanks out who wrote each message of a chat or says each line of a dialogue, "21:05 田中
/// 着いたよ" or "さくら: 着いたよ", and its dates.
QStringList withoutSenders(QStringList lines);

/// What stands between the blanks and marks of each row: in a list the words and their readings,
/// otherwise parts of sentences. `end` includes a full stop.
using ItemRows = QList<QList<TermSpan>>;
ItemRows listItems(const QStringList &lines);

/// Adds what the items may be if text recognition took a letter for a similar one: 牛丼 for 牛井.
QList<TermSpan> withSimilarLetters(const QList<TermSpan> &items);
