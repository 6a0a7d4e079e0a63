#pragma once
#include <QSet>
#include <QString>

namespace dev {

/// The names in katakana that a text tells: of people who are addressed, as マイクさん, or who say
/// who they are. Many sound like words, such as ミンジ, 民事.
QSet<QString> namesIn(const QString &text);

/// The whole word in katakana around this place of a text.
QString loanwordAt(const QString &text, qsizetype place);

}  // namespace dev
