#pragma once
#include "list_items.h"

/// The rows that only say what the list below them is about: 第3課 買い物, "Unit 2: 家族", or
/// 日付の 読み方 above words that all have their reading or meaning beside them.
QList<TermSpan> listHeadings(const ItemRows &rows, const QStringList &lines);
