#pragma once
#include "notices.h"

class Router;
class Texts;

/// What a view model needs to speak with the learner: pages and questions, notices, and the texts
/// of them all.
struct Ui {
    Router &router;
    Notices &notices;
    const Texts &texts;

    void say(const QString &text) const { notices.show(text); }
    void warn(const QString &text) const { notices.show(text, Notices::Warning); }
};
