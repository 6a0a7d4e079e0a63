#pragma once
#include "reviews_api.h"

/// Who sets the share of new words: Quelta or the learner.
enum class NewMixMode { automatic, manual, unknown };
WIRE_NAMES(NewMixMode, "auto", "manual")

struct QuizSettingsResponse {
    VALUE(QuizSettingsResponse)
    QML_VALUE_TYPE(quizSettingsResponse)
    FIELD(QString, cardDirection);
    FIELD(QString, cardMixMode);
    FIELD(bool, exampleQuizEnabled);
    FIELD(int, exampleQuizRatio);  // ratios are percentages
    FIELD(int, followUpHours);
    OPTIONAL(int, jlptFilter);
    FIELD(int, leechThreshold);
    FIELD(int, maxReviewsPerDay);
    FIELD(QString, newCardOrder);  // "recent", "oldest" or "random"
    FIELD(int, newCardRatio);
    FIELD(NewMixMode, newMixMode) = NewMixMode::automatic;
    FIELD(int, newPerDay);
    FIELD(bool, notificationEnabled);
    FIELD(int, notificationHour);
    FIELD(int, notificationMinute);
    OPTIONAL(qint64, priorityFilter);
    FIELD(int, sessionSize);       // cards per study day
    FIELD(int, timeLimitSeconds);  // per card; no limit if 0 or less
    FIELD(QStringList, unavailableWordbookIds);
    FIELD(QString, userId);
    FIELD(QStringList, wordbookIds);
    FIELD(bool, writingQuizEnabled);
    FIELD(int, writingQuizRatio);
};

/// Missing fields stay unchanged. A `jlptFilter` of 0 removes the filter.
struct UpdateQuizSettingsRequest {
    VALUE(UpdateQuizSettingsRequest)
    OPTIONAL(QString, cardDirection);
    OPTIONAL(QString, cardMixMode);
    OPTIONAL(bool, exampleQuizEnabled);
    OPTIONAL(int, exampleQuizRatio);
    OPTIONAL(int, followUpHours);
    OPTIONAL(int, jlptFilter);
    OPTIONAL(int, leechThreshold);
    OPTIONAL(int, maxReviewsPerDay);
    OPTIONAL(QString, newCardOrder);
    OPTIONAL(int, newCardRatio);
    OPTIONAL(NewMixMode, newMixMode);
    OPTIONAL(int, newPerDay);
    OPTIONAL(bool, notificationEnabled);
    OPTIONAL(int, notificationHour);
    OPTIONAL(int, notificationMinute);
    OPTIONAL(qint64, priorityFilter);
    OPTIONAL(int, sessionSize);
    OPTIONAL(int, timeLimitSeconds);
    OPTIONAL(QStringList, wordbookIds);
    OPTIONAL(bool, writingQuizEnabled);
    OPTIONAL(int, writingQuizRatio);
};

struct StreakResponse {
    VALUE(StreakResponse)
    FIELD(int, streakDays);
};

struct TotalReviewedResponse {
    VALUE(TotalReviewedResponse)
    FIELD(int, total);
};

/// Number of words in each card state.
struct CardStateDistributionResponse {
    VALUE(CardStateDistributionResponse)
    FIELD(int, learning);
    FIELD(int, new_);
    FIELD(int, relearning);
    FIELD(int, review);
};

/// Statistics of a study day.
struct DailyStatsResponse {
    VALUE(DailyStatsResponse)
    QML_VALUE_TYPE(dailyStatsResponse)
    FIELD(int, againCount);
    FIELD(int, easyCount);
    FIELD(int, goodCount);
    FIELD(int, hardCount);
    FIELD(int, masteredInSessionCount);
    FIELD(int, newAgainCount);
    FIELD(int, newCount);
    FIELD(int, practiceCount);
    FIELD(int, practiceKnownCount);
    FIELD(int, reviewAgainCount);
    FIELD(int, reviewCount);  // reviews of words that were not new
    FIELD(DateTime, statDate);
    FIELD(int, writingCount);
    FIELD(int, writingKnownCount);
};

struct DailyStatsRangeResponse {
    VALUE(DailyStatsRangeResponse)
    FIELD(QList<DailyStatsResponse>, stats);  // unordered
};

struct IncrementPracticeRequest {
    VALUE(IncrementPracticeRequest)
    FIELD(bool, known);
};

struct IncrementWritingRequest {
    VALUE(IncrementWritingRequest)
    FIELD(bool, known);
};

struct QuizHistoryDayResponse {
    VALUE(QuizHistoryDayResponse)
    FIELD(int, againCount);
    FIELD(int, correctCount);
    FIELD(int, easyCount);
    FIELD(int, goodCount);
    FIELD(int, hardCount);
    FIELD(int, masteredInSessionCount);
    FIELD(int, newCount);
    FIELD(int, reviewCount);
    FIELD(DateTime, studyDate);
};

struct QuizHistoryResponse {
    VALUE(QuizHistoryResponse)
    FIELD(QList<QuizHistoryDayResponse>, days);
};

struct AchievementResponse {
    VALUE(AchievementResponse)
    FIELD(QString, id);
    FIELD(QString, type);
    FIELD(DateTime, unlockedAt);
};

struct AchievementsResponse {
    VALUE(AchievementsResponse)
    FIELD(QList<AchievementResponse>, achievements);
};

struct DueCardsResponse;  // defined in study_cards.h
struct NewPoolResponse;
struct QuizDeckResponse;
struct QuizHistoryDetailResponse;

struct StudyControllerClient {
    HttpClient &http;
    Task<DueCardsResponse> due(int limit, QString locale) {
        return call<DueCardsResponse>(
            http, "GET", {"study", "due"}, {{"limit", limit}, {"locale", locale}});
    }
    Task<NewPoolResponse> newPool(int count, QString locale) {
        return call<NewPoolResponse>(
            http, "GET", {"study", "new-pool"}, {{"count", count}, {"locale", locale}});
    }
    Task<DueCountResponse> dueCount() {
        return call<DueCountResponse>(http, "GET", {"study", "due-count"});
    }
    Task<RecordReviewResponse> review(RecordReviewRequest body) {
        return call<RecordReviewResponse>(http, "POST", {"study", "review"}, {}, body);
    }
    Task<RecordReviewResponse> correctReview(QString reviewId, CorrectReviewRequest body) {
        return call<RecordReviewResponse>(http, "PATCH", {"study", "review", reviewId}, {}, body);
    }
    Task<QuizDeckResponse> getQuizDeck(QString locale) {
        return call<QuizDeckResponse>(http, "GET", {"study", "quiz-deck"}, {{"locale", locale}});
    }
    Task<QuizDeckResponse> resolveQuizDeck(QString locale, CreateQuizDeckRequest body) {
        return call<QuizDeckResponse>(
            http, "POST", {"study", "quiz-deck"}, {{"locale", locale}}, body);
    }
    Task<StudyProgressResponse> progress(QString wordId) {
        return call<StudyProgressResponse>(http, "GET", {"study", "progress", wordId});
    }

    Task<QuizSettingsResponse> getSettings() {
        return call<QuizSettingsResponse>(http, "GET", {"study", "settings"});
    }
    Task<QuizSettingsResponse> updateSettings(UpdateQuizSettingsRequest body) {
        return call<QuizSettingsResponse>(http, "PATCH", {"study", "settings"}, {}, body);
    }
    Task<StreakResponse> streak() { return call<StreakResponse>(http, "GET", {"study", "streak"}); }
    Task<TotalReviewedResponse> totalReviewed() {
        return call<TotalReviewedResponse>(http, "GET", {"study", "total-reviewed"});
    }
    Task<CardStateDistributionResponse> cardStateDistribution() {
        return call<CardStateDistributionResponse>(
            http, "GET", {"study", "card-state-distribution"});
    }
    Task<DailyStatsRangeResponse> recentDailyStats(int days) {
        return call<DailyStatsRangeResponse>(
            http, "GET", {"study", "daily-stats"}, {{"days", days}});
    }
    Task<DailyStatsResponse> incrementPractice(IncrementPracticeRequest body) {
        return call<DailyStatsResponse>(
            http, "POST", {"study", "daily-stats", "practice"}, {}, body);
    }
    Task<DailyStatsResponse> incrementWriting(IncrementWritingRequest body) {
        return call<DailyStatsResponse>(
            http, "POST", {"study", "daily-stats", "writing"}, {}, body);
    }
    Task<QuizHistoryResponse> history() {
        return call<QuizHistoryResponse>(http, "GET", {"study", "history"}, {{"limit", 30}});
    }
    Task<QuizHistoryDetailResponse> historyDetail(QString date, QString locale) {
        return call<QuizHistoryDetailResponse>(
            http, "GET", {"study", "history", date}, {{"locale", locale}});
    }
    Task<AchievementsResponse> achievements() {
        return call<AchievementsResponse>(http, "GET", {"study", "achievements"});
    }
    Task<> reset() { return call(http, "POST", {"study", "reset"}); }
};
