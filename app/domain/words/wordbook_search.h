#pragma once
#include "core/japanese.h"

/// Whether name or tags of a wordbook match a search.
bool isFound(const auto &wordbook, const QString &query) {
    return searchKey((QStringList(wordbook.name) + wordbook.tags).join('\n'))
        .contains(searchKey(query));
}
