#pragma once
#include "study_cards.h"

/// The subject of a conversation. Only the ID that belongs to the scope is set.
struct AiContextRequest {
    VALUE(AiContextRequest)
    OPTIONAL(QString, quizSessionId);
    FIELD(QString, scope);  // "general", "quiz", "word" or "wordbook"
    FIELD(QString, sessionKey);
    OPTIONAL(QString, wordId);
    OPTIONAL(QString, wordbookId);
};

struct AiQuizSessionDetail {
    VALUE(AiQuizSessionDetail)
    FIELD(QuizHistoryDetailResponse, detail);
    FIELD(QString, id);
};

struct AiQuizSessionRow {
    VALUE(AiQuizSessionRow)
    FIELD(QString, id);
    FIELD(int, incorrect);  // rated Hard or Again
    FIELD(DateTime, studyDate);
    FIELD(int, total);
};

struct AiQuizSessionList {
    VALUE(AiQuizSessionList)
    FIELD(QList<AiQuizSessionRow>, sessions);
};

struct AiQuizMistakeRow {
    VALUE(AiQuizMistakeRow)
    FIELD(int, incorrect);
    FIELD(int, total);
    FIELD(WordResponse, word);
};

struct AiQuizMistakeList {
    VALUE(AiQuizMistakeList)
    FIELD(QList<AiQuizMistakeRow>, mistakes);
    OPTIONAL(int, nextOffset);  // missing on the last page
};

enum class AiFeedbackRequestRating { helpful, unhelpful };
WIRE_NAMES(AiFeedbackRequestRating, "helpful", "unhelpful")

struct AiFeedbackRequest {
    VALUE(AiFeedbackRequest)
    FIELD(AiFeedbackRequestRating, rating);
};

enum class AiFeedbackResponseRating { helpful, unhelpful, unknown };
WIRE_NAMES(AiFeedbackResponseRating, "helpful", "unhelpful")

struct AiFeedbackResponse {
    VALUE(AiFeedbackResponse)
    FIELD(QString, messageId);
    FIELD(AiFeedbackResponseRating, rating);
};

enum class AiReportRequestDetail { incorrect, reading, irrelevant, inappropriate, other, unknown };
WIRE_NAMES(AiReportRequestDetail, "incorrect", "reading", "irrelevant", "inappropriate", "other")

enum class AiReportRequestEngine { device, openai, claude };
WIRE_NAMES(AiReportRequestEngine, "DEVICE", "OPENAI", "CLAUDE")

struct AiReportRequest {
    VALUE(AiReportRequest)
    FIELD(AiReportRequestDetail, detail);
    FIELD(AiReportRequestEngine, engine);
    FIELD(QString, messageId);
    FIELD(QString, note);
    OPTIONAL(QString, question);
    FIELD(QString, response);
};

struct AiContextControllerClient {
    HttpClient &http;
    Task<AiContextRequest> bindAiContext(AiContextRequest body) {
        return call<AiContextRequest>(http, "POST", {"ai", "contexts"}, {}, body);
    }
    Task<AiQuizSessionDetail> getAiQuizSession(QString id) {
        return call<AiQuizSessionDetail>(http, "GET", {"ai", "quiz-sessions", id});
    }
    Task<AiQuizSessionDetail> resolveAiQuizSessionOn(QString date) {
        return call<AiQuizSessionDetail>(http, "POST", {"ai", "quiz-sessions", "by-date", date});
    }
    Task<AiQuizSessionList> listAiQuizSessions(std::optional<QString> before, int limit) {
        return call<AiQuizSessionList>(
            http, "GET", {"ai", "quiz-sessions"}, {{"before", before}, {"limit", limit}});
    }
    Task<AiQuizMistakeList> listAiQuizMistakes(int limit, int offset) {
        return call<AiQuizMistakeList>(
            http, "GET", {"ai", "quiz-mistakes"}, {{"limit", limit}, {"offset", offset}});
    }
};

struct AiFeedbackControllerClient {
    HttpClient &http;
    Task<AiFeedbackResponse> rateAiResponse(QString messageId, AiFeedbackRequest body) {
        return call<AiFeedbackResponse>(http, "PUT", {"ai", "feedback", messageId}, {}, body);
    }
    Task<> removeAiFeedback(QString messageId) {
        return call(http, "DELETE", {"ai", "feedback", messageId});
    }
    Task<QList<AiFeedbackResponse>> getAiFeedback() {
        return call<QList<AiFeedbackResponse>>(http, "GET", {"ai", "feedback"});
    }
};

struct AiReportControllerClient {
    HttpClient &http;
    Task<> reportAiResponse(AiReportRequest body) {
        return call(http, "POST", {"ai", "reports"}, {}, body);
    }
};
