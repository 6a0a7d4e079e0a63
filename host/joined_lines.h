#pragma once
#include "picture_reader/picture_reader.h"

/// Joins columns in which a sentence goes on, and the words of a list with the furigana above them
/// and their meanings beside or below them.
QList<OcrLine> withJoinedLines(const QList<OcrLine> &lines);
