#pragma once
#include <QAccessible>

/// Not the change of a text that hasn't the focus. If it gets it at once, as in a form that opens,
/// Orca would take the change for the focus, and say neither which field nor which page it is.
bool isWorthTelling(const QAccessibleEvent &event);
/// Handler for `QAccessible`, which passes on what is worth telling.
void tellScreenReader(QAccessibleEvent *event);
