/*
 * Keeps the server's answer in due_, apart from the published state, so that update() can hide or
 * show the invitation again without another request.
 */
#include "surveys.h"
#include "quiz_due_count.h"
#include "session.h"

Surveys::Surveys(Session &session)
    : feedback_(session.service<FeedbackRepository>()), dismissals_(*session.platform.preferences) {
    refreshAfter(session.service<QuizDueCount>(), &QuizDueCount::dayBegan);
}

Task<> Surveys::load(Run) {
    const SurveyStatusResponse status = co_await feedback_.surveyStatus();
    due_ = status.due;
    update();
    finishLoading();
}

void Surveys::update() {
    const bool shown = due_ && !dismissals_.isSuppressed(*due_);
    change([&](auto &s) { s.due = shown ? due_ : std::nullopt; });
}

void Surveys::dismiss() {
    if (due_) dismissals_.dismiss(*due_).detach();
    update();
}

/// Hides the invitation once the answers are saved, even if the page is closed.
Task<> Surveys::submit(int milestone, SurveySubmitRequest answers) {
    // A failed request throws here, so refresh() isn't reached and the invitation stays.
    co_await feedback_.submitSurvey(milestone, answers);
    refresh();
}
