#pragma once
#include <QList>
#include <QString>

namespace dev {

/// Removes what somebody who shouts adds to words, as in やめろおおお！ and きたッ！, and cries of
/// pain. `places` are those of the letters in the original.
void removeShouts(QString &text, QList<qsizetype> &places);

}  // namespace dev
