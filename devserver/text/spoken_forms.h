#pragma once
#include <QString>

namespace dev {

/// Writes out what people shorten, repeat or say politely, so that it has the words of a plain
/// sentence. Removes the places of the letters that are left out, and repeats those of added ones.
void writeOut(QString &text, QList<qsizetype> &places);

}  // namespace dev
