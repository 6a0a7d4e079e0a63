#pragma once
#include <QAccessible>

/// False for events that would keep Orca from saying which page has opened:
/// - the properties of each new item, since of too many events it drops some, also messages
/// - the change of a text that gets the focus right after, since it takes that for the focus
bool isWorthTelling(const QAccessibleEvent &event);
/// Handler for `QAccessible`, which passes on what is worth telling.
void tellScreenReader(QAccessibleEvent *event);
