#pragma once
#include <QStringList>

class QRegularExpression;

/// Replaces what the pattern finds by blanks, so that the rest keeps its place. `only` limits that
/// to these texts.
void blankOut(QStringList &lines, const QRegularExpression &pattern, const QStringList &only = {});
