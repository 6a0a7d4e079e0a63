#include "due_count.h"
#include "data/repositories/quiz_repository.h"
#include <QGuiApplication>

QuizDueCount::QuizDueCount(QuizRepository &quiz) : quiz_(quiz) {
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state == Qt::ApplicationActive) refresh();
    });
}

Task<> QuizDueCount::load(Run) { publish({.count = co_await quiz_.dueCount()}); }
