#pragma once
#include <QStringList>

/// Blanks out what stands beside the words of a list or text, without moving the rest: the names of
/// columns, who says each line, and readings that would be taken for words.
QStringList withoutAnnotations(QStringList lines);

/// How a counter is usually read: にん for 人. Empty for other kanji.
QString readingOfCounter(const QString &kanji);

/// Whether it may be a number with its counter, such as ごにん.
bool canBeCounted(const QString &kana);
