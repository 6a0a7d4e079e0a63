#pragma once
#include "core/list_view_model.h"
#include <private/qquicklistview_p.h>

/// A list through which Tab walks from row to row. The one it stands on puts a row that comes back into sight behind all others.
/// It asks its source for more whenever its end is near: after scrolling, but also when few rows are left or the window has grown.
/// What the learner reads stays where it is while the rows above it grow or shrink; a list that is `following` stays at its end instead.
/// Where one `standsLow`, rows that don't fill it stand at its lower edge.
class ListBase : public QQuickListView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(ListViewModel *source READ source WRITE setSource NOTIFY sourceChanged FINAL)
    Q_PROPERTY(bool following READ following WRITE setFollowing NOTIFY followingChanged FINAL)
    Q_PROPERTY(bool standsLow MEMBER standsLow_ FINAL)
public:
    ListViewModel *source() const { return source_; }
    void setSource(ListViewModel *source);
    bool following() const { return following_; }
    void setFollowing(bool following);

    /// What can be pressed first in the row after that of an item, or in the row before it.
    Q_INVOKABLE QQuickItem *beside(QQuickItem *item, bool after) const;
    /// The item itself while most of its row is in sight, otherwise what can be pressed first in the nearest row that is there as a whole.
    Q_INVOKABLE QQuickItem *nearestInSight(QQuickItem *item) const;

signals:
    void sourceChanged();
    void followingChanged();
    /// The end has moved on, and what stands before it has moved up so far.
    void followed(qreal way);
    /// The learner has scrolled, perhaps down to the end.
    void scrolled(bool toEnd);

protected:
    void componentComplete() override;
    void viewportMoved(Qt::Orientations along) override;
    void updatePolish() override;
    void itemChange(ItemChange change, const ItemChangeData &data) override;
    void geometryChange(const QRectF &now, const QRectF &before) override;

private:
    QList<qreal> shape() const { return {height(), topMargin(), originY(), contentHeight()}; }
    bool isWhole() const;
    qreal end() const;
    void followEnd(qreal before);
    QQuickItem *firstInSight() const;
    QList<QQuickItem *> rowsWithControls() const;
    void arrange();
    void askForMore();

    QPointer<ListViewModel> source_;
    bool following_ = false, standsLow_ = false, arranging_ = false;
    qreal seenAt_ = 0, leastAbove_ = 0;
    QList<qreal> shape_;
};
