#pragma once
#include "data/api/quelta_api_client.h"
#include "data/api/study_api.h"

/// The learner's settings of the quiz, the deck of the day, and what was achieved so far. `language` tells "ko" or "en" at the moment
/// of each call. Study days are told by the date that a `DateTime` shows.
class StudyRepository : public QObject {
public:
    StudyRepository(QueltaApiClient &api, std::function<QString()> language) : api_(api), language_(std::move(language)) {}

    Task<QuizSettingsResponse> getSettings() { return api_.studyController().getSettings(); }
    Task<QuizSettingsResponse> updateSettings(UpdateQuizSettingsRequest changes) { return api_.studyController().updateSettings(changes); }
    Task<QuizDeckResponse> quizDeck() { return api_.studyController().getQuizDeck(language_()); }
    Task<QuizDeckResponse> resolveQuizDeck(DateTime studyDate, QStringList wordIds);

    /// Nothing for a word that was never studied.
    Task<std::optional<StudyProgressResponse>> progress(QString wordId);
    Task<QList<DailyStatsResponse>> recentDailyStats(int days = 30);
    Task<int> streakDays();
    Task<int> totalReviewed();
    Task<CardStateDistributionResponse> cardStateDistribution() { return api_.studyController().cardStateDistribution(); }
    Task<QList<AchievementResponse>> achievements();
    Task<QList<QuizHistoryDayResponse>> history();
    Task<QuizHistoryDetailResponse> historyDetail(DateTime day);

    Task<DailyStatsResponse> incrementPractice() { return api_.studyController().incrementPractice({.known = false}); }
    Task<DailyStatsResponse> incrementWriting() { return api_.studyController().incrementWriting({.known = false}); }
    /// Forgets all that the learner studied.
    Task<> reset() { return api_.studyController().reset(); }

private:
    QueltaApiClient &api_;
    const std::function<QString()> language_;
};
