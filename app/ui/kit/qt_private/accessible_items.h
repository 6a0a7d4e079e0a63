#pragma once
#include <QAccessible>

class QQuickItem;

/// Factory for `QAccessible`. Its interfaces only offer what can be used: nothing invisible, and
/// nothing below a sheet. They tell which controls are disabled, and hide passwords. Qt's own do
/// none of that.
QAccessibleInterface *makeAccessible(const QString &type, QObject *object);
/// The next items below this one that assistive technology can use.
QObjectList accessiblePartsOf(QQuickItem *item);
