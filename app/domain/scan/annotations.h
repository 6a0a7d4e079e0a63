#pragma once
#include <QStringList>

/// Blanks out what stands beside the words of a list or text, without moving the rest: the names of
/// columns, who says each line, and readings that would be taken for words.
QStringList withoutAnnotations(QStringList lines);

/// Whether it may be a number with its counter, such as ごにん.
bool canBeCounted(const QString &kana);
