#pragma once
#include "page_stack.h"

/// Part of a page that asks for confirmation before the learner leaves it. While the page is saving
/// its changes, leaving waits for the result.
class LeaveGuard : public QObject {
    Q_OBJECT
    QML_ANONYMOUS
    Q_PROPERTY(bool when MEMBER when FINAL)
    Q_PROPERTY(bool saving MEMBER saving NOTIFY savingChanged FINAL)
public:
    virtual Task<bool> confirmLeaving(bool signingOut = false) = 0;
    bool isActive() const { return when || saving; }
    bool when = false, saving = false;
    bool asksToSignOut = false;  // the latest question

signals:
    void savingChanged();
};

/// Part of a page that handles the back button itself, for example to leave an edit mode. The page
/// stays open.
class BackHandler : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool when MEMBER when FINAL)
public:
    bool isActive() const { return when; }
    bool when = true;

signals:
    void taken();
};

/// The active guard or handler in a page, or null.
template <class T>
T *activeGuardIn(const Page &page) {
    const auto all = page.item()->findChildren<T *>();
    const auto found = std::ranges::find_if(all, &T::isActive);
    return found == all.end() ? nullptr : *found;
}

/// The active guard of the lowest page from index `from` on. It asks on behalf of all pages above
/// it.
inline LeaveGuard *leaveGuardOf(const PageStack &stack, int from = 0) {
    for (int i = from; i < stack.depth(); ++i)
        if (auto *guard = activeGuardIn<LeaveGuard>(stack.at(i))) return guard;
    return nullptr;
}
