#pragma once
#include "devserver/core/message.h"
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

/// The counter of a text that is only an amount, such as 二万円 or にめいです: {"base", "reading",
/// "number"}. Null for others.
Json amountIn(const QString &text);

/// How a counter is read alone, or else as given: ほん for 本, though its number may make it ぽん.
QString readingOfCounter(const QString &counter, const QString &given);

}  // namespace dev
