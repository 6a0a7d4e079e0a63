#pragma once
#include "core/list_view_model.h"
#include <private/qquicklistview_p.h>

/// A list through which Tab walks from row to row. The one it stands on puts a row that comes back
/// into sight behind all others. It asks its source for more whenever its end is near: after
/// scrolling, but also when few rows are left or the window has grown. What the learner reads stays
/// where it is while the rows above it grow or shrink.
class ListBase : public QQuickListView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(ListViewModel *source READ source WRITE setSource NOTIFY sourceChanged FINAL)
public:
    ListViewModel *source() const { return source_; }
    void setSource(ListViewModel *source);

    /// What can be pressed first in the row after that of an item, or in the row before it.
    Q_INVOKABLE QQuickItem *beside(QQuickItem *item, bool after) const;
    /// The item itself while most of its row is in sight, otherwise what can be pressed first in
    /// the nearest row that is there as a whole.
    Q_INVOKABLE QQuickItem *nearestInSight(QQuickItem *item) const;

signals:
    void sourceChanged();

protected:
    void viewportMoved(Qt::Orientations along) override;
    void updatePolish() override;

private:
    QQuickItem *firstInSight() const;
    QList<QQuickItem *> rowsWithControls() const;
    void arrange();
    void askForMore();

    QPointer<ListViewModel> source_;
};
