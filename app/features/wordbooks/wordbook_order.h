#pragma once
#include <QtQml/qqmlregistration.h>

/// The order of wordbooks that the user chose. `ImportCount` has the most wanted ones first.
namespace SortOrder {
Q_NAMESPACE
QML_ELEMENT
enum Value { Newest, Name, ImportCount };
Q_ENUM_NS(Value)
}  // namespace SortOrder

/// Sorts names as people do: "Set 2" comes before "Set 10".
QString nameKey(const QString &name);

void sortWordbooks(auto &wordbooks, int order) {
    if (order == SortOrder::Name)
        std::ranges::sort(wordbooks, {},
            [](const auto &wordbook) { return std::tuple(nameKey(wordbook.name), wordbook.id); });
    else if (order == SortOrder::ImportCount)
        std::ranges::sort(wordbooks, {}, [](const auto &wordbook) {
            return std::tuple(-wordbook.importCount, nameKey(wordbook.name), wordbook.id);
        });
    else
        std::ranges::sort(wordbooks, std::greater(), [](const auto &wordbook) {
            return std::tuple(wordbook.createdAt.moment(), wordbook.id);
        });
}

/// Position of a system wordbook: JLPT levels first, beginning with the hardest, then three topics,
/// then the others.
int systemWordbookRank(const QString &name);
