#pragma once
#include <QStringList>
#include <optional>

/// The level that a dictionary's tags such as "jlpt-n5" name: 1 (hardest) to 5. Only the first tag
/// counts.
std::optional<int> parseJlpt(const QStringList &tags);
