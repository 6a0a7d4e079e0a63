#include "quiz_streak.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/study_repository.h"
#include "session.h"

QuizStreak::QuizStreak(Session &session) : study_(session.service<StudyRepository>()) {
    connect(&session.service<QuizRepository>(), &QuizRepository::studied, this, &QuizStreak::count);
}

void QuizStreak::refresh() {
    counted_.clear();
    load(loads_.start()).detach();
}

void QuizStreak::count(const QString &day) {
    if (counted_.contains(day)) return;
    counted_ += day;
    load(loads_.start()).detach();
}

Task<> QuizStreak::load(Run) {
    try {
        days_ = co_await study_.streakDays();
        emit changed();
    } catch (const std::exception &) {
        // asked again with the next session
    }
}
