#pragma once
#include "server_call.h"

struct CreateWordRequest {
    VALUE(CreateWordRequest)
    FIELD(QString, dictionaryEntryId);
    OPTIONAL(int, jlptLevel);
    FIELD(QString, meaning);
    OPTIONAL(QString, notes);
    OPTIONAL(QString, partOfSpeech);
    FIELD(QString, reading);
    FIELD(QStringList, tags);
    FIELD(QString, term);
};

/// Missing fields stay unchanged.
struct UpdateWordRequest {
    VALUE(UpdateWordRequest)
    OPTIONAL(int, jlptLevel);
    OPTIONAL(QString, meaning);
    OPTIONAL(QString, notes);
    OPTIONAL(QString, partOfSpeech);
    OPTIONAL(QString, reading);
    OPTIONAL(QStringList, tags);
    OPTIONAL(QString, term);
};

struct SetMasteredRequest {
    VALUE(SetMasteredRequest)
    FIELD(bool, mastered);
};

struct ExistingTermsRequest {
    VALUE(ExistingTermsRequest)
    FIELD(QStringList, terms);
};

struct ExistingTermsResponse {
    VALUE(ExistingTermsResponse)
    FIELD(QStringList, existing);
};

struct WordListResponse;  // defined in word.h
struct WordResponse;

struct WordControllerClient {
    HttpClient &http;
    /// `sort` is "newest", "alphabetical" or "random", `scope` is "all", "active" or "mastered".
    Task<WordListResponse> list(QString sort, std::optional<int> limit = {}, QString scope = "all",
        int offset = 0, QString locale = "ko") {
        return call<WordListResponse>(http, "GET", {"words"},
            {{"limit", limit}, {"scope", scope}, {"sort", sort}, {"offset", offset},
                {"locale", locale}});
    }
    Task<WordResponse> get1(QString id, QString locale) {
        return call<WordResponse>(http, "GET", {"words", id}, {{"locale", locale}});
    }
    Task<WordListResponse> search(QString q, QString locale) {
        return call<WordListResponse>(
            http, "GET", {"words", "search"}, {{"q", q}, {"locale", locale}});
    }
    Task<ExistingTermsResponse> existingTerms(ExistingTermsRequest body) {
        return call<ExistingTermsResponse>(http, "POST", {"words", "existing-terms"}, {}, body);
    }
    Task<WordResponse> create(QString locale, CreateWordRequest body) {
        return call<WordResponse>(http, "POST", {"words"}, {{"locale", locale}}, body);
    }
    Task<WordResponse> update1(QString id, QString locale, UpdateWordRequest body) {
        return call<WordResponse>(http, "PATCH", {"words", id}, {{"locale", locale}}, body);
    }
    Task<WordResponse> setMastered(QString id, QString locale, SetMasteredRequest body) {
        return call<WordResponse>(
            http, "PATCH", {"words", id, "mastered"}, {{"locale", locale}}, body);
    }
    Task<> delete_(QString id) { return call(http, "DELETE", {"words", id}); }
};
