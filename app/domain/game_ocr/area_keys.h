#pragma once
#include <QRectF>

/// Selects an area with the keyboard: the arrow keys move it within `whole`, or its lower right
/// corner with Shift. The first of them, or Enter, shows it where most games have their text. Other
/// keys don't change it.
QRectF areaAfterKey(const QRectF &area, const QRectF &whole, int key, Qt::KeyboardModifiers held);
