#pragma once
#include "chosen_day_start.h"
#include "data/api/quelta_api_client.h"
#include "data/api/study_api.h"
#include "data/local/pending_review_store.h"
#include "retry_unanswered.h"

/// Quiz settings, the deck of the day and statistics. A study day is the date of a `DateTime`.
class StudyRepository : public QObject {
    Q_OBJECT
public:
    StudyRepository(QueltaApiClient &api, Preferences &preferences, const QString &userId)
        : api_(api), dayStart_(preferences, userId) {}

    /// Gets the settings, after moving the start of the study day if that is due.
    Task<QuizSettingsResponse> syncSettings();
    /// Whether summer time has begun or ended, so that the server's study day is wrong until
    /// `syncSettings` has completed.
    bool movesDayStart() const;
    Task<QuizSettingsResponse> updateSettings(UpdateQuizSettingsRequest changes);
    Task<QuizDeckResponse> quizDeck() {
        return api_.studyController().getQuizDeck(api_.language());
    }
    Task<QuizDeckResponse> resolveQuizDeck(DateTime studyDate, QStringList wordIds);

    /// Nothing for new words.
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
    /// Deletes all progress, including unsent ratings, which would otherwise arrive after the
    /// reset. Without a response the server may have done it, so that everything is loaded again:
    /// then it refuses the unsent ratings.
    Task<> reset(PendingReviewStore &unsent);

signals:
    void settingsChanged(const QuizSettingsResponse &settings);
    /// Counts and history are stale. Ratings of the quiz are signalled by
    /// `QuizRepository::studied`.
    void studied();
    void forgotten();

private:
    QueltaApiClient &api_;
    ChosenDayStart dayStart_;
    NewestChanges newest_;
};
