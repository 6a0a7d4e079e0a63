#pragma once
#include <QString>

namespace dev {

struct PlainText {
    QString text;
    QList<qsizetype> places;  // of each letter in the original, and its end
};

/// What somebody shouts or stretches, as it is usually written: すごおおい！ is すごい！, うまっ！
/// うまい！ and たっかい 高い.
PlainText withoutShouts(const QString &text);

}  // namespace dev
