#pragma once
#include "dictionary_api.h"

struct DictionaryResolveRequest {
    VALUE(DictionaryResolveRequest)
    FIELD(QString, locale);
    FIELD(QStringList, terms);
};

struct DictionaryResolveResponse {
    VALUE(DictionaryResolveResponse)
    OPTIONAL(Keyed<QString>, failed);              // why, by term
    FIELD(Keyed<QList<DictionaryResult>>, found);  // by term
    FIELD(QStringList, missing);
    OPTIONAL(QString, stopReason);  // it is no use to ask for more now
};

/// What the server does for texts that change every few seconds.
struct GameDictionaryClient {
    HttpClient &http;
    /// Only what is at hand.
    Task<DictionaryBatchResponse> cachedBatch(DictionaryBatchRequest body) {
        return call<DictionaryBatchResponse>(
            http, "POST", {"dictionary", "cached-batch"}, {}, body);
    }
    /// Entries that are missing are written, which may take minutes.
    Task<DictionaryResolveResponse> resolveBatch(DictionaryResolveRequest body) {
        return call<DictionaryResolveResponse>(
            http, "POST", {"dictionary", "resolve-batch"}, {}, body);
    }
};
