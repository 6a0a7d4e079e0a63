#pragma once
#include <QSet>
#include <QString>

namespace dev {

/// The names that a text tells: of people who are addressed, as マイクさん, or who say who they
/// are. Many sound or look like words, such as ミンジ, 民事, and 山本, the foot of a mountain.
QSet<QString> namesIn(const QString &text);

/// Whether this part of a text belongs to one of these names.
bool isInName(const QSet<QString> &names, const QString &text, qsizetype start, qsizetype end);

}  // namespace dev
