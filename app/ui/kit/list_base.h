#pragma once
#include <private/qquicklistview_p.h>

/// A list through which Tab walks from row to row. The one it stands on puts a row that comes back into sight behind all others.
class ListBase : public QQuickListView {
    Q_OBJECT
    QML_ELEMENT
protected:
    void viewportMoved(Qt::Orientations along) override {
        QQuickListView::viewportMoved(along);
        arrange();
    }
    void updatePolish() override {
        QQuickListView::updatePolish();
        arrange();
    }

private:
    void arrange() {
        auto rows = contentItem()->childItems();
        if (std::ranges::is_sorted(rows, {}, &QQuickItem::y)) return;
        std::ranges::sort(rows, {}, &QQuickItem::y);
        for (qsizetype i = 1; i < rows.size(); ++i) rows[i]->stackAfter(rows[i - 1]);
    }
};
