#pragma once
#include "server_call.h"
#include <QJsonObject>

enum class FeedbackRequestCategory {
    wordsWordbooks,
    quiz,
    assistant,
    dictionary,
    ttsWriting,
    other,
    unknown
};
WIRE_NAMES(FeedbackRequestCategory, "words_wordbooks", "quiz", "assistant", "dictionary",
    "tts_writing", "other")

struct FeedbackRequest {
    VALUE(FeedbackRequest)
    OPTIONAL(FeedbackRequestCategory, category);
    FIELD(QString, message);
};

enum class AuthoredFeedbackKind {
    dictionary,
    wordbook,
    aiResponse,
    appFeedback,
    wordRequest,
    survey,
    unknown
};
WIRE_NAMES(AuthoredFeedbackKind, "dictionary", "wordbook", "ai_response", "app_feedback",
    "word_request", "survey")

enum class AuthoredFeedbackStatus { pending, complete, rejected, unknown };
WIRE_NAMES(AuthoredFeedbackStatus, "pending", "complete", "rejected")

/// Feedback that the learner sent, with its processing status.
struct AuthoredFeedbackHistoryItem {
    VALUE(AuthoredFeedbackHistoryItem)
    FIELD(DateTime, createdAt);
    OPTIONAL(QString, detail);
    FIELD(QString, id);
    FIELD(AuthoredFeedbackKind, kind);
    OPTIONAL(QString, note);
    OPTIONAL(QString, reading);
    FIELD(AuthoredFeedbackStatus, status);
    OPTIONAL(QString, subject);
};

struct AuthoredFeedbackHistoryPage {
    VALUE(AuthoredFeedbackHistoryPage)
    FIELD(QList<AuthoredFeedbackHistoryItem>, items);
    OPTIONAL(QString, nextCursor);  // missing on the last page
};

/// Milestones are numbers of active days.
struct SurveyStatusResponse {
    VALUE(SurveyStatusResponse)
    FIELD(int, activeDays);
    FIELD(QList<int>, answered);
    OPTIONAL(int, due);
};

enum class SurveySubmitRequestPurchaseIntent { yes, maybe, no, unknown };
WIRE_NAMES(SurveySubmitRequestPurchaseIntent, "yes", "maybe", "no")

enum class SurveySubmitRequestPriceBucket { free, lt2500, lt5000, lt7000, gte7000, unknown };
WIRE_NAMES(SurveySubmitRequestPriceBucket, "free", "lt2500", "lt5000", "lt7000", "gte7000")

enum class SurveySubmitRequestPrice499Intent { yes, maybe, no, unknown };
WIRE_NAMES(SurveySubmitRequestPrice499Intent, "yes", "maybe", "no")

/// Satisfaction ranges from 1 to 5. Unanswered questions are missing.
struct SurveySubmitRequest {
    VALUE(SurveySubmitRequest)
    OPTIONAL(QString, comment);
    OPTIONAL(QString, featureRequests);
    OPTIONAL(QString, painPoints);
    OPTIONAL(SurveySubmitRequestPrice499Intent, price499Intent);
    OPTIONAL(SurveySubmitRequestPriceBucket, priceBucket);
    OPTIONAL(SurveySubmitRequestPurchaseIntent, purchaseIntent);
    OPTIONAL(int, satAssistant);
    OPTIONAL(int, satDictionary);
    OPTIONAL(int, satQuiz);
    OPTIONAL(int, satTtsWriting);
    OPTIONAL(int, satWordsWordbooks);
};

struct SurveyResponse {
    VALUE(SurveyResponse)
    OPTIONAL(QString, comment);
    OPTIONAL(QString, featureRequests);
    FIELD(int, milestone);
    OPTIONAL(QString, painPoints);
    OPTIONAL(QString, price499Intent);
    OPTIONAL(QString, priceBucket);
    OPTIONAL(QString, purchaseIntent);
    OPTIONAL(int, satAssistant);
    OPTIONAL(int, satDictionary);
    OPTIONAL(int, satQuiz);
    OPTIONAL(int, satTtsWriting);
    OPTIONAL(int, satWordsWordbooks);
};

struct RegisterPushTokenRequest {
    VALUE(RegisterPushTokenRequest)
    FIELD(QString, locale);
    FIELD(QString, platform);
    FIELD(QString, token);
};

struct OkResponse {
    VALUE(OkResponse)
    FIELD(bool, ok);
};

/// A usage event of the assistant. Never contains the text of a conversation.
struct AiTelemetryEventRequest {
    VALUE(AiTelemetryEventRequest)
    OPTIONAL(QString, appVersion);
    FIELD(QString, event);
    FIELD(QString, modelVariant);
    FIELD(QJsonObject, payload);
    FIELD(QString, platform);
    FIELD(QString, scope);
};

struct FeedbackControllerClient {
    HttpClient &http;
    Task<> submitFeedback(FeedbackRequest body) {
        return call(http, "POST", {"feedback"}, {}, body);
    }
    Task<AuthoredFeedbackHistoryPage> listAuthoredFeedbackHistory(std::optional<QString> before,
        std::optional<AuthoredFeedbackKind> kind, std::optional<QString> q) {
        return call<AuthoredFeedbackHistoryPage>(http, "GET", {"feedback", "history"},
            {{"before", before}, {"q", q}, {"kind", kind}, {"limit", 20}});
    }
};

struct SurveyControllerClient {
    HttpClient &http;
    Task<SurveyStatusResponse> status() {
        return call<SurveyStatusResponse>(http, "GET", {"survey"});
    }
    Task<SurveyResponse> submitByMilestone(int milestone, SurveySubmitRequest body) {
        return call<SurveyResponse>(http, "PUT", {"survey", QString::number(milestone)}, {}, body);
    }
};

struct NotificationControllerClient {
    HttpClient &http;
    Task<OkResponse> registerToken(RegisterPushTokenRequest body) {
        return call<OkResponse>(http, "POST", {"notifications", "push-tokens"}, {}, body);
    }
    Task<> unregisterToken(QString token) {
        return call(http, "DELETE", {"notifications", "push-tokens"}, {{"token", token}});
    }
};

struct TelemetryControllerClient {
    HttpClient &http;
    Task<> recordAiEvent(AiTelemetryEventRequest body) {
        return call(http, "POST", {"telemetry", "ai"}, {}, body);
    }
};
