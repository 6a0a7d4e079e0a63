#pragma once
#include "server_call.h"

/// An example sentence of a dictionary entry.
struct WordExampleResponse {
    VALUE(WordExampleResponse)
    QML_VALUE_TYPE(wordExampleResponse)
    FIELD(DateTime, createdAt);
    FIELD(QString, dictionaryEntryId);
    FIELD(QString, id);
    FIELD(QString, sentenceJa);
    OPTIONAL(QString, sentenceMeaning);
    OPTIONAL(QString, sentenceReading);
    FIELD(QString, source);
};

struct WordExampleListResponse {
    VALUE(WordExampleListResponse)
    FIELD(QList<WordExampleResponse>, examples);
};

struct WordExampleBatchRequest {
    VALUE(WordExampleBatchRequest)
    FIELD(QStringList, dictionaryEntryIds);
};

struct WordExampleBatchResponse {
    VALUE(WordExampleBatchResponse)
    FIELD(Keyed<QList<WordExampleResponse>>, examplesByEntry);
};

struct WordExampleControllerClient {
    HttpClient &http;
    Task<WordExampleListResponse> listForEntry(QString entryId) {
        return call<WordExampleListResponse>(
            http, "GET", {"dictionary-entries", entryId, "examples"});
    }
    Task<WordExampleBatchResponse> batch1(WordExampleBatchRequest body) {
        return call<WordExampleBatchResponse>(
            http, "POST", {"dictionary-entries", "examples", "batch"}, {}, body);
    }
};
