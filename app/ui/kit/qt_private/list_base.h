#pragma once
#include "core/list_view_model.h"
#include <private/qquicklistview_p.h>

/// A list view with three improvements: Tab enters it at a single row, the last one that had the
/// focus, and leaves it after that row. It loads more rows whenever the end is near, not only after
/// scrolling. And the visible rows stay in place when rows above them change their height.
class ListBase : public QQuickListView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(ListViewModel *source READ source WRITE setSource NOTIFY sourceChanged FINAL)
public:
    ListViewModel *source() const { return source_; }
    void setSource(ListViewModel *source);

    /// The first control of the row after or before that of `item`.
    Q_INVOKABLE QQuickItem *beside(QQuickItem *item, bool after) const;
    /// The first control of the completely visible row that is nearest to `y`, or null if `y` is
    /// visible.
    Q_INVOKABLE QQuickItem *nearestInSight(qreal y) const;
    /// An item inside the list has got the focus. Null forgets it, so that Tab enters at the top.
    Q_INVOKABLE void visit(QQuickItem *item);

signals:
    void sourceChanged();

protected:
    void viewportMoved(Qt::Orientations along) override;
    void updatePolish() override;

private:
    QQuickItem *firstInSight() const;
    QList<QQuickItem *> rowsWithControls() const;
    void arrange();
    void chooseTabStop();
    void fetchMoreAtEnd();

    QPointer<ListViewModel> source_;
    QPointer<QQuickItem> visited_;  // the last row that had the focus
    qreal visitedAt_ = 0;
};
