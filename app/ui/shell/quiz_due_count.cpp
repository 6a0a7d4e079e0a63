#include "quiz_due_count.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/study_repository.h"
#include "domain/quiz/day_start.h"
#include "domain/study/study_day.h"
#include "quiz_source_observer.h"
#include "quiz_texts.h"
#include "session.h"
#include "ui.h"
#include <QGuiApplication>

using namespace std::chrono_literals;

QuizDueCount::QuizDueCount(Session &session)
    : quiz_(session.service<QuizRepository>()),
      unsent_(session.service<PendingReviewStore>()),
      study_(session.service<StudyRepository>()) {
    // once for many words that are added together
    connect(&session.service<QuizSourceObserver>(), &QuizSourceObserver::changed, &debounce_,
        qOverload<>(&QTimer::start));
    retry_.setInterval(1min);
    connect(&retry_, &QTimer::timeout, this, [this] {
        if (!unsent_.isEmpty()) refresh();
    });
    retry_.start();
    connect(&unsent_, &PendingReviewStore::superseded, this,
        [&ui = session.ui, userId = session.userId](const RecordReviewRequest &review) {
            if (review.reviewId != timeOutReviewId(userId, review))
                ui.say(QuizTexts(ui.texts).otherRatingsCount());
        });
    connect(&study_, &StudyRepository::settingsChanged, this,
        [this](const QuizSettingsResponse &settings) { dayStart_ = dayStartOf(settings); });
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this,
        [this](Qt::ApplicationState state) {
            if (state == Qt::ApplicationActive) refresh();
        });
    session.runBeforeSignOut([this] { return quiz_.sendPending(unsent_); });
    // the tabs are always visible, so load at once
    connect(this, &QuizDueCount::changed, this, &QuizDueCount::loadIfStale);
    loadIfStale();
}

/// Sends stored ratings and counts again, since the server still counts their cards as due.
Task<> QuizDueCount::load(Run) {
    int count = co_await quiz_.dueCount();
    if (!unsent_.isEmpty()) {
        co_await quiz_.sendPending(unsent_);
        count = co_await quiz_.dueCount();
    }
    publish({.count = count});
    if (!dayStart_ || study_.movesDayStart())
        dayStart_ = dayStartOf(co_await study_.syncSettings());
    // also after the computer has slept while it began
    const QString today = studyDayOf(momentNow(), *dayStart_);
    if (day_.isEmpty()) day_ = studyDayOf(started_, *dayStart_);
    if (std::exchange(day_, today) != today) emit dayBegan();
    // a minute later, since the server's clock decides
    const auto wait = nextStudyDay(momentNow(), *dayStart_) - momentNow() + 1min;
    nextDay_.start(std::chrono::ceil<std::chrono::seconds>(wait));
}
