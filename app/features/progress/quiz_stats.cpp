#include "quiz_stats.h"
#include "core/waiting.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/word_repository.h"
#include "quiz_due_count.h"
#include "session.h"

using namespace std::chrono_literals;

QuizStats::QuizStats(Session &session)
    : study_(session.service<StudyRepository>()),
      words_(session.service<WordRepository>()),
      quiz_(session.service<QuizRepository>()),
      unsent_(session.service<PendingReviewStore>()) {
    refreshAfter(quiz_, &QuizRepository::studied);
    refreshAfter(study_, &StudyRepository::studied);
    refreshAfter(session.service<QuizDueCount>(), &QuizDueCount::dayBegan);
    refreshAfter(
        words_, &WordRepository::added, &WordRepository::changed, &WordRepository::removed);
}

/// After days offline, the streak would seem lost until the server has their ratings.
Task<> QuizStats::load(Run) {
    if (!unsent_.isEmpty()) co_await waitWithTimeout(*this, 5s, quiz_.sendPending(unsent_));
    const auto days = study_.recentDailyStats();
    const auto streak = study_.streakDays();
    const auto reviews = study_.totalReviewed();
    const auto cards = study_.cardStateDistribution();
    const auto mastered = words_.count(WordListScope::Mastered);

    QuizStatsData next;
    next.setDays(co_await days);
    next.streakDays = co_await streak;
    next.totalReviewed = co_await reviews;
    next.setCards(co_await cards);
    next.masteredCount = co_await mastered;
    publish(next);
}
