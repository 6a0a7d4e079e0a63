#pragma once
#include "core/list_view_model.h"
#include "row_focus.h"
#include <private/qquicklistview_p.h>

/// A list view with three improvements: Tab enters it at a single row. It loads more rows whenever
/// the end is near, not only after scrolling. And the visible rows stay in place when rows above
/// them change their height.
class ListBase : public QQuickListView {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(ListViewModel *source READ source WRITE setSource NOTIFY sourceChanged FINAL)
    Q_PROPERTY(RowFocus *rowFocus READ rowFocus CONSTANT FINAL)
public:
    ListViewModel *source() const { return source_; }
    void setSource(ListViewModel *source);

    RowFocus *rowFocus() { return &rowFocus_; }
    /// After a scroll to the top: stays there in the next layout, which may still move rows.
    Q_INVOKABLE void stayAtTop() {
        staysAtTop_ = true;
        polish();
    }

signals:
    void sourceChanged();

protected:
    void itemChange(ItemChange change, const ItemChangeData &data) override;
    void viewportMoved(Qt::Orientations along) override;
    void updatePolish() override;

private:
    QQuickItem *firstInSight() const;
    void arrange();
    void fetchMoreAtEnd();

    QPointer<ListViewModel> source_;
    RowFocus rowFocus_{*this};
    bool staysAtTop_ = false;
};
