#pragma once
#include "async_area.h"
#include "learner.h"

inline QList<const QQuickItem *> visibleIn(const QQuickItem &top) {
    QList<const QQuickItem *> items;
    for (const QQuickItem *item : top.childItems())
        if (item->isVisible()) items += QList{item} + visibleIn(*item);
    return items;
}

/// Whether the open page has loaded its content.
inline bool isLoaded(const Learner &learner) {
    return std::ranges::none_of(visibleIn(*learner.app->view()), [](const QQuickItem *item) {
        const auto *area = qobject_cast<const AsyncArea *>(item);
        return area && area->of() && area->of()->status() == ViewModel::Loading;
    });
}
