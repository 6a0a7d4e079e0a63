#include "area_keys.h"

QRectF areaAfterKey(const QRectF &area, const QRectF &whole, int key, Qt::KeyboardModifiers held) {
    const double across = whole.width() / 100, down = whole.height() / 100,
                 x = across * ((key == Qt::Key_Right) - (key == Qt::Key_Left)),
                 y = down * ((key == Qt::Key_Down) - (key == Qt::Key_Up));
    const bool isEnter = key == Qt::Key_Return || key == Qt::Key_Enter;
    if (!x && !y && !isEnter) return area;
    if (area.isEmpty()) return whole.adjusted(10 * across, 70 * down, -10 * across, -5 * down);
    const bool isMoved = !(held & Qt::ShiftModifier);
    const QRectF next = area.adjusted(isMoved ? x : 0, isMoved ? y : 0, x, y) & whole;
    const bool isTooSmall = next.width() < across || next.height() < down;
    return isTooSmall || (isMoved && next.size() != area.size()) ? area : next;
}
