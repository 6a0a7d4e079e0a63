#pragma once
#include "data/api/quelta_api_client.h"
#include "data/api/study_api.h"
#include "data/local/pending_review_store.h"

/// The learner's settings of the quiz, the deck of the day, and what was achieved so far.
/// A study day is the date that a `DateTime` shows.
class StudyRepository : public QObject {
    Q_OBJECT
public:
    explicit StudyRepository(QueltaApiClient &api) : api_(api) {}

    Task<QuizSettingsResponse> getSettings() { return api_.studyController().getSettings(); }
    Task<QuizSettingsResponse> updateSettings(UpdateQuizSettingsRequest changes);
    Task<QuizDeckResponse> quizDeck() {
        return api_.studyController().getQuizDeck(api_.language());
    }
    Task<QuizDeckResponse> resolveQuizDeck(DateTime studyDate, QStringList wordIds);
    /// Whether the quiz may still ask the word today.
    Task<bool> canAskToday(QString wordId);

    /// Nothing for a word that was never studied.
    Task<std::optional<StudyProgressResponse>> progress(QString wordId);
    Task<QList<DailyStatsResponse>> recentDailyStats(int days = 30) {
        co_return (co_await api_.studyController().recentDailyStats(days)).stats;
    }
    Task<int> streakDays() { co_return (co_await api_.studyController().streak()).streakDays; }
    Task<int> totalReviewed() { co_return (co_await api_.studyController().totalReviewed()).total; }
    Task<CardStateDistributionResponse> cardStateDistribution() {
        return api_.studyController().cardStateDistribution();
    }
    Task<QList<AchievementResponse>> achievements() {
        co_return (co_await api_.studyController().achievements()).achievements;
    }
    Task<QList<QuizHistoryDayResponse>> history() {
        co_return (co_await api_.studyController().history()).days;
    }
    Task<QuizHistoryDetailResponse> historyDetail(DateTime day);

    Task<DailyStatsResponse> incrementPractice();
    Task<DailyStatsResponse> incrementWriting();
    /// Forgets all that the learner studied, also ratings that wait to be sent or are on their way:
    /// they would undo the reset.
    Task<> reset(PendingReviewStore &unsent);

signals:
    void settingsChanged(const QuizSettingsResponse &settings);
    /// The counts and the history are others now. The quiz's own ratings are told by
    /// `QuizRepository::studied`.
    void studied();
    void forgotten();

private:
    QueltaApiClient &api_;
};
