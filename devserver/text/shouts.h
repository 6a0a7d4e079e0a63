#pragma once
#include "devserver/text/morphemes.h"

namespace dev {

/// Removes what somebody who shouts adds to words, as in やめろおおお！ and きたッ！, and cries of
/// pain. `places` are those of the letters in the original.
void removeShouts(QString &text, QList<qsizetype> &places);

/// Interjections that stand alone: おっと、 is no 夫.
QList<WholeWord> criesIn(const QString &text);

}  // namespace dev
