#pragma once
#include "core/task.h"
#include <map>

/// Lets a page in a tab have a say before its tab returns to the first page: a form with unsaved text asks first.
class NavGuards {
public:
    using Ask = std::function<Task<bool>()>;

    /// Asks as long as it lives. A newer guard of the same tab is asked instead until it has gone.
    class Registration {
    public:
        Registration(NavGuards &guards, int tab, Ask ask) : guards_(guards), place_(guards.all_.emplace(tab, std::move(ask))) {}
        ~Registration() { guards_.all_.erase(place_); }
        Registration(const Registration &) = delete;

    private:
        NavGuards &guards_;
        std::multimap<int, Ask>::iterator place_;
    };

    /// The guard of a tab, or nothing.
    Ask guardFor(int tab) const {
        const auto after = all_.upper_bound(tab);
        return after != all_.begin() && std::prev(after)->first == tab ? std::prev(after)->second : Ask();
    }

private:
    std::multimap<int, Ask> all_;
};
