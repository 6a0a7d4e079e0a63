#pragma once
#include "list_items.h"

/// The choices below questions of exams, of which all but one are wrong: 1 かんじ 2 かんし 3 がんじ
/// below 漢字を書く。 `found` tells how the words of the questions are read.
QList<TermSpan> answerChoices(const SegmentResponse &found, const QStringList &lines);

/// Whether a term stands in these places only.
bool isOnlyIn(const QList<TermSpan> &choices, const QString &term, const QList<TermSpan> &places);
