#pragma once
#include <private/qquickflickable_p.h>

/// Keyboard navigation among the rows of a scrolling view. Tab enters them at a single one, the
/// last that had the focus, and leaves them after it.
class RowFocus : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickFlickable *view MEMBER view_ FINAL)
    Q_PROPERTY(QQuickItem *column MEMBER column_ FINAL)  // contains the rows
public:
    RowFocus() = default;
    explicit RowFocus(QQuickFlickable &view) : view_(&view), column_(view.contentItem()) {}

    /// The row that contains the item, or null.
    Q_INVOKABLE QQuickItem *rowOf(QQuickItem *item) const;
    /// The first control of the row after or before that of `item`.
    Q_INVOKABLE QQuickItem *beside(QQuickItem *item, bool after) const;
    /// The first control of the completely visible row that is nearest to `y`, or of one that is
    /// taller than the view. Null if `y` is visible.
    Q_INVOKABLE QQuickItem *nearestInSight(qreal y) const;
    /// An item inside a row has got the focus. Null forgets it, so that Tab enters at the top.
    Q_INVOKABLE void visit(QQuickItem *item);
    /// To be called after rows were added or have moved.
    Q_INVOKABLE void chooseTabStop();

private:
    QList<QQuickItem *> rowsWithControls() const;

    QQuickFlickable *view_ = nullptr;
    QQuickItem *column_ = nullptr;
    QPointer<QQuickItem> visited_;  // the last row that had the focus
    qreal visitedAt_ = 0;
};
