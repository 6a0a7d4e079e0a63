#pragma once
#include "data/api/word.h"

/// Whether a search finds a wordbook, by its name or one of its tags.
bool isFound(const auto &wordbook, const QString &query) {
    return !(QStringList(wordbook.name) + wordbook.tags)
                .filter(query, Qt::CaseInsensitive)
                .isEmpty();
}
/// Whether it finds a word.
inline bool isFound(const WordResponse &word, const QString &query) {
    return !QStringList{word.term, word.reading, word.meaning}
                .filter(query, Qt::CaseInsensitive)
                .isEmpty();
}

/// The order of wordbooks that the user chose. `ImportCount` has the most wanted ones first.
namespace SortOrder {
Q_NAMESPACE
QML_ELEMENT
enum Value { Newest, Name, ImportCount };
Q_ENUM_NS(Value)
}  // namespace SortOrder

void sortWordbooks(auto &wordbooks, int order) {
    if (order == SortOrder::Name)
        std::ranges::sort(wordbooks, {},
            [](const auto &wordbook) { return std::tuple(wordbook.name.toLower(), wordbook.id); });
    else if (order == SortOrder::ImportCount)
        std::ranges::sort(wordbooks, std::greater(),
            [](const auto &wordbook) { return std::tuple(wordbook.importCount, wordbook.id); });
    else
        std::ranges::sort(wordbooks, std::greater(), [](const auto &wordbook) {
            return std::tuple(wordbook.createdAt.moment(), wordbook.id);
        });
}

/// Where a wordbook of the service stands among the others: the JLPT levels first, hardest first,
/// then three themes, then the rest.
int systemWordbookRank(const QString &name);
