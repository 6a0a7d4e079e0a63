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
};
