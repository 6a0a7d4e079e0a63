#pragma once
#include <QString>

namespace dev {

/// A number below a hundred million, such as 五十八.
struct Number {
    QString written;  // empty for other texts
    int value = 0;
};

/// The number that is all of a text in kana, as ごじゅうはち.
Number numberIn(const QString &kana);

/// How a number below 100,000,000 is read: にじゅういち.
QString readingOfNumber(int value);

}  // namespace dev
