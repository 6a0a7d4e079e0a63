#pragma once
#include <QStringList>
#include <optional>

/// The level from dictionary tags such as "jlpt-n5": 1 (hardest) to 5. Only the first tag counts.
std::optional<int> parseJlpt(const QStringList &tags);
