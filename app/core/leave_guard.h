#pragma once
#include "page_stack.h"

/// Stands in a page and has a say before the learner leaves it.
class LeaveGuard : public QObject {
    Q_OBJECT
    QML_ANONYMOUS
    Q_PROPERTY(bool when MEMBER when FINAL)
public:
    virtual Task<bool> agrees() = 0;
    bool when = false;
};

/// Stands in a page and takes the way back for itself, such as that out of an edit mode. The page
/// stays.
class BackHandler : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool when MEMBER when FINAL)
public:
    bool when = true;

signals:
    void taken();
};

/// What speaks up in a page at the moment, or nothing.
template <class T>
T *activeGuardIn(const Page &page) {
    const auto all = page.item()->findChildren<T *>();
    const auto found = std::ranges::find_if(all, &T::when);
    return found == all.end() ? nullptr : *found;
}

/// The lowest page that would lose something speaks for all that lie above it.
inline LeaveGuard *leaveGuardOf(const PageStack &stack, int from = 0) {
    for (int i = from; i < stack.depth(); ++i)
        if (auto *guard = activeGuardIn<LeaveGuard>(stack.at(i))) return guard;
    return nullptr;
}
