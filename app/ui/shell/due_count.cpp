/*
 * Fetches the number of due cards from the study API and publishes it, again whenever the
 * application becomes active.
 */
#include "due_count.h"
#include "data/api/quelta_api_client.h"
#include "data/api/study_api.h"
#include <QGuiApplication>

QuizDueCount::QuizDueCount(QueltaApiClient &api) : api_(api) {
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state == Qt::ApplicationActive) refresh();
    });
    // The tabs are always in sight, so somebody always looks.
    connect(this, &QuizDueCount::changed, this, &QuizDueCount::status);
    // Called after the connections are made, so a change that it causes is already heard.
    status();
}

Task<> QuizDueCount::load(Run) {
    const auto answer = co_await api_.studyController().dueCount();
    publish({.count = int(answer.count)});
}
