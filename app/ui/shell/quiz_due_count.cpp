#include "quiz_due_count.h"
#include <QGuiApplication>

QuizDueCount::QuizDueCount(QueltaApiClient &api) : quiz_(api) {
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state == Qt::ApplicationActive) refresh();
    });
    // The tabs are always in sight, so somebody always looks.
    connect(this, &QuizDueCount::changed, this, &QuizDueCount::status);
    status();
}

Task<> QuizDueCount::load(Run) {
    publish({.count = co_await quiz_.dueCount()});
}
