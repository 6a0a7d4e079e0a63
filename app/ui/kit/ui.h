#pragma once
#include "notices.h"

class Router;
class Texts;

/// Services that view models need for interacting with the learner.
struct Ui {
    Router &router;
    Notices &notices;
    const Texts &texts;

    void say(const QString &text) const { notices.show(text); }
    void tell(const QString &text) const { notices.tell(text); }
    void warn(const QString &text) const { notices.show(text, Notices::Warning); }
    /// Says that a change has `failed`, or that it may have been made if only the response got
    /// lost.
    void warn(std::exception_ptr failure, const QString &failed) const;
};
