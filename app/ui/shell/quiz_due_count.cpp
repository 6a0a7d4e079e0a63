#include "quiz_due_count.h"
#include "data/repositories/quiz_repository.h"
#include "quiz_pool.h"
#include "session.h"
#include <QGuiApplication>

QuizDueCount::QuizDueCount(Session &session)
    : quiz_(session.the<QuizRepository>()), unsent_(session.the<PendingReviewStore>()) {
    connect(&session.the<QuizPool>(), &QuizPool::changed, this, &QuizDueCount::refresh);
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this,
        [this](Qt::ApplicationState state) {
            if (state == Qt::ApplicationActive) refresh();
        });
    // The tabs are always in sight.
    connect(this, &QuizDueCount::changed, this, &QuizDueCount::catchUp);
    catchUp();
}

/// Cards that were rated while nobody answered are due no more: now that somebody does, the ratings
/// go out.
Task<> QuizDueCount::load(Run) {
    int count = co_await quiz_.dueCount();
    if (!unsent_.isEmpty()) {
        co_await quiz_.sendRest(unsent_);
        count = co_await quiz_.dueCount();
    }
    publish({.count = count});
}
