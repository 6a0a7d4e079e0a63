#pragma once
#include "server_call.h"

/// A wordbook that the learner owns or subscribes to.
struct WordbookResponse {
    VALUE(WordbookResponse)
    QML_VALUE_TYPE(wordbookResponse)
    FIELD(DateTime, createdAt);
    OPTIONAL(QString, description);
    FIELD(QString, id);
    FIELD(int, importCount);
    FIELD(QString, name);
    FIELD(bool, shared);
    FIELD(bool, system);  // provided by the service
    FIELD(QStringList, tags);
    FIELD(DateTime, updatedAt);
    FIELD(QString, userId);
    FIELD(int, wordCount);
};

struct WordbookListResponse {
    VALUE(WordbookListResponse)
    FIELD(QList<WordbookResponse>, wordbooks);
};

/// A wordbook that its owner shares publicly.
struct SharedWordbookResponse {
    VALUE(SharedWordbookResponse)
    QML_VALUE_TYPE(sharedWordbookResponse)
    FIELD(DateTime, createdAt);
    OPTIONAL(QString, description);
    FIELD(QString, id);
    FIELD(int, importCount);
    FIELD(QString, name);
    FIELD(QString, ownerId);
    OPTIONAL(QString, ownerNickname);
    FIELD(bool, system);
    FIELD(QStringList, tags);
    FIELD(int, wordCount);
};

struct SharedWordbookListResponse {
    VALUE(SharedWordbookListResponse)
    FIELD(QList<SharedWordbookResponse>, wordbooks);
};

/// Membership of a word in a wordbook.
struct WordbookItemResponse {
    VALUE(WordbookItemResponse)
    FIELD(DateTime, addedAt);
    FIELD(QString, id);
    FIELD(QString, wordId);
    FIELD(QString, wordbookId);
};

struct SubscriptionResponse {
    VALUE(SubscriptionResponse)
    FIELD(DateTime, createdAt);
    FIELD(QString, id);
    FIELD(QString, subscriberId);
    FIELD(QString, wordbookId);
};

struct AddWordRequest {
    VALUE(AddWordRequest)
    FIELD(QString, wordId);
};

struct AddWordsRequest {
    VALUE(AddWordsRequest)
    FIELD(QStringList, wordIds);
};

struct AddWordsResponse {
    VALUE(AddWordsResponse)
    FIELD(int, added);
};

struct CreateWordbookRequest {
    VALUE(CreateWordbookRequest)
    OPTIONAL(QString, description);
    FIELD(QString, name);
    FIELD(bool, shared);
    FIELD(QStringList, tags);
};

/// Missing fields stay unchanged.
struct UpdateWordbookRequest {
    VALUE(UpdateWordbookRequest)
    OPTIONAL(QString, description);
    OPTIONAL(QString, name);
    OPTIONAL(bool, shared);
    OPTIONAL(QStringList, tags);
};

struct CopyWordbookRequest {
    VALUE(CopyWordbookRequest)
    OPTIONAL(QString, description);
    FIELD(QString, name);
};

struct ReportWordbookRequest {
    VALUE(ReportWordbookRequest)
    FIELD(QString, reason);
};

struct WordListResponse;  // defined in word.h

struct WordbookControllerClient {
    HttpClient &http;
    Task<WordbookListResponse> list1() {
        return call<WordbookListResponse>(http, "GET", {"wordbooks"});
    }
    Task<WordbookListResponse> subscribed() {
        return call<WordbookListResponse>(http, "GET", {"wordbooks", "subscribed"});
    }
    Task<SharedWordbookListResponse> shared() {
        return call<SharedWordbookListResponse>(http, "GET", {"wordbooks", "shared"});
    }
    Task<WordbookResponse> get2(QString id) {
        return call<WordbookResponse>(http, "GET", {"wordbooks", id});
    }
    Task<WordbookListResponse> forWord(QString wordId) {
        return call<WordbookListResponse>(http, "GET", {"words", wordId, "wordbooks"});
    }
    Task<WordListResponse> getWords(
        QString id, std::optional<int> limit, int offset, std::optional<QString> locale) {
        return call<WordListResponse>(http, "GET", {"wordbooks", id, "words"},
            {{"limit", limit}, {"sort", "newest"}, {"offset", offset}, {"locale", locale}});
    }
    Task<WordbookItemResponse> addWord(QString id, AddWordRequest body) {
        return call<WordbookItemResponse>(http, "POST", {"wordbooks", id, "words"}, {}, body);
    }
    Task<AddWordsResponse> addWords(QString id, AddWordsRequest body) {
        return call<AddWordsResponse>(http, "POST", {"wordbooks", id, "words", "batch"}, {}, body);
    }
    Task<> removeWord(QString id, QString wordId) {
        return call(http, "DELETE", {"wordbooks", id, "words", wordId});
    }
    Task<WordbookResponse> create1(CreateWordbookRequest body) {
        return call<WordbookResponse>(http, "POST", {"wordbooks"}, {}, body);
    }
    Task<WordbookResponse> update2(QString id, UpdateWordbookRequest body) {
        return call<WordbookResponse>(http, "PATCH", {"wordbooks", id}, {}, body);
    }
    Task<> delete1(QString id) { return call(http, "DELETE", {"wordbooks", id}); }
    Task<SubscriptionResponse> subscribe(QString id) {
        return call<SubscriptionResponse>(http, "POST", {"wordbooks", id, "subscribe"});
    }
    Task<> unsubscribe(QString id) { return call(http, "POST", {"wordbooks", id, "unsubscribe"}); }
    Task<WordbookResponse> copy(QString id, CopyWordbookRequest body) {
        return call<WordbookResponse>(http, "POST", {"wordbooks", id, "copy"}, {}, body);
    }
    Task<> report(QString id, ReportWordbookRequest body) {
        return call(http, "POST", {"wordbooks", id, "report"}, {}, body);
    }
};
