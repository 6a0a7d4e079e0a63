#include "study_repository.h"
#include "domain/study/study_day.h"

Task<QuizDeckResponse> StudyRepository::resolveQuizDeck(DateTime studyDate, QStringList wordIds) {
    return api_.studyController().resolveQuizDeck(language_(), {localDateString(studyDate.date()), wordIds});
}

Task<std::optional<StudyProgressResponse>> StudyRepository::progress(QString wordId) {
    try {
        co_return co_await api_.studyController().progress(wordId);
    } catch (const HttpFailure &failure) {
        if (failure.status() != 404) throw;
    }
    co_return std::nullopt;
}

Task<QList<DailyStatsResponse>> StudyRepository::recentDailyStats(int days) {
    const auto answer = co_await api_.studyController().recentDailyStats(days);
    co_return answer.stats;
}

Task<int> StudyRepository::streakDays() {
    const auto answer = co_await api_.studyController().streak();
    co_return answer.streakDays;
}

Task<int> StudyRepository::totalReviewed() {
    const auto answer = co_await api_.studyController().totalReviewed();
    co_return answer.total;
}

Task<QList<AchievementResponse>> StudyRepository::achievements() {
    const auto answer = co_await api_.studyController().achievements();
    co_return answer.achievements;
}

Task<QList<QuizHistoryDayResponse>> StudyRepository::history() {
    const auto answer = co_await api_.studyController().history();
    co_return answer.days;
}

Task<QuizHistoryDetailResponse> StudyRepository::historyDetail(DateTime day) {
    return api_.studyController().historyDetail(localDateString(day.date()), language_());
}
