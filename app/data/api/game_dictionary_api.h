#pragma once
#include "dictionary_api.h"

struct DictionaryResolveRequest {
    VALUE(DictionaryResolveRequest)
    FIELD(QString, locale);
    FIELD(QStringList, terms);
};

struct DictionaryResolveResponse {
    VALUE(DictionaryResolveResponse)
    OPTIONAL(Keyed<QString>, failed);              // error codes by term
    FIELD(Keyed<QList<DictionaryResult>>, found);  // by term
    FIELD(QStringList, missing);
    OPTIONAL(QString, stopReason);  // a reason to send no further requests for now
};

/// Dictionary lookups for text that changes every few seconds.
struct GameDictionaryClient {
    HttpClient &http;
    /// Returns only cached entries.
    Task<DictionaryBatchResponse> cachedBatch(DictionaryBatchRequest body) {
        return call<DictionaryBatchResponse>(
            http, "POST", {"dictionary", "cached-batch"}, {}, body);
    }
    /// Generates missing entries, which may take minutes.
    Task<DictionaryResolveResponse> resolveBatch(DictionaryResolveRequest body) {
        return call<DictionaryResolveResponse>(
            http, "POST", {"dictionary", "resolve-batch"}, {}, body);
    }
};
