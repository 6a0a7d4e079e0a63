#pragma once
#include "listed_words.h"

/// What a list counts with in several rows: 時 in さんじ よじ ごじ.
QString counterOf(const ListedWords &listed, const EntriesByItem &entries);

/// What the meaning says is counted, 명 or "people", if the list only counts something there.
QString counterBeside(const TermSpan &item, const QString &line);

/// Whether the entry is what the list counts with: 二時 for にじ 2시, and 五本 for 다섯 자루.
bool isCounted(const DictionaryResult &entry, const QString &counter);

/// Whether it counts hundreds or thousands, of which the dictionary has few: ごせん 5,000 isn't
/// 互選.
bool isLargeNumber(const QString &kana, const QString &counter);

/// Takes what stands beside its number for that: にじゅう 20 isn't 二重.
void addNumbers(ListedWords &listed, const ItemRows &rows, const EntriesByItem &entries,
    const QStringList &lines);
