#include "quiz_history.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/word_repository.h"
#include "domain/quiz/accuracy.h"
#include "session.h"

QuizHistory::QuizHistory(Session &session) : study_(session.service<StudyRepository>()) {
    refreshAfter(session.service<QuizRepository>(), &QuizRepository::studied);
    refreshAfter(study_, &StudyRepository::studied);
    // deleting a word also deletes its cards
    refreshAfter(session.service<WordRepository>(), &WordRepository::removed);
}

Task<QuizHistory::Page> QuizHistory::fetch(int, int) {
    Page page;
    for (const QuizHistoryDayResponse &day : co_await study_.history())
        page.rows += {.id = localDateString(day.studyDate.date()),
            .cards = day.newCount + day.reviewCount,
            .accuracy = computeWeightedAccuracy(ratingsOf(day))};
    page.total = int(page.rows.size());
    co_return page;
}
