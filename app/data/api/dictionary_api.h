#pragma once
#include "server_call.h"

/// A spelling of a dictionary entry. `word` is missing if it has only kana.
struct JapaneseForm {
    VALUE(JapaneseForm)
    FIELD(QString, reading);
    OPTIONAL(QString, word);
};

struct DictionarySense {
    VALUE(DictionarySense)
    FIELD(QStringList, englishDefinitions);
    OPTIONAL(QStringList, koreanDefinitions);
    FIELD(QStringList, partsOfSpeech);
};

/// A dictionary entry. Its first form is the headword.
struct DictionaryResult {
    VALUE(DictionaryResult)
    OPTIONAL(QString, id);
    FIELD(QList<JapaneseForm>, japanese);
    FIELD(QStringList, jlpt);  // such as "jlpt-n3"
    FIELD(QList<DictionarySense>, senses);
    FIELD(QString, slug);
    // "openai" if a language model wrote the entry, "wordbooks" if these have the word
    OPTIONAL(QString, source);
    OPTIONAL(QStringList, tags);
};

struct DictionaryLookupResponse {
    VALUE(DictionaryLookupResponse)
    FIELD(QList<DictionaryResult>, data);  // sorted by relevance
};

struct DictionaryBatchRequest {
    VALUE(DictionaryBatchRequest)
    OPTIONAL(bool, aiFallback);
    OPTIONAL(bool, cacheOnly);
    OPTIONAL(QString, locale);
    FIELD(QStringList, terms);
};

struct DictionaryBatchResponse {
    VALUE(DictionaryBatchResponse)
    FIELD(Keyed<QList<DictionaryResult>>, found);  // by term
    FIELD(QStringList, missing);
};

struct SegmentRequest {
    VALUE(SegmentRequest)
    FIELD(QStringList, lines);
};

/// A word found in a text.
struct SegmentedTerm {
    VALUE(SegmentedTerm)
    FIELD(QString, base);  // dictionary form
    FIELD(QString, pos);
    FIELD(QString, reading);
    bool isReadingGiven = false;  // by the text, not a guess
    bool isReadingOpen = false;   // even the sentence doesn't tell it
};

/// Position of a word in a line: from `start` up to `end`, in UTF-16 code units.
struct TermSpan {
    VALUE(TermSpan)
    FIELD(int, end);
    FIELD(int, line);
    OPTIONAL(QString, reading);  // empty if the word is only a guess
    FIELD(int, start);
    FIELD(QString, term);
};

struct SegmentResponse {
    VALUE(SegmentResponse)
    FIELD(QList<TermSpan>, spans);
    FIELD(QList<SegmentedTerm>, terms);
};

/// One of several entries with the same spelling and different readings.
struct DictionaryEntrySiblingResponse {
    VALUE(DictionaryEntrySiblingResponse)
    QML_VALUE_TYPE(dictionaryEntrySiblingResponse)
    FIELD(bool, current);  // the requested entry itself
    FIELD(bool, exampleRequested);
    FIELD(QString, id);
    FIELD(bool, idiomRequested);
    FIELD(QStringList, meanings);
    OPTIONAL(QStringList, meaningsKo);
    FIELD(QString, reading);
    FIELD(QString, term);
};

struct DictionaryEntrySiblingListResponse {
    VALUE(DictionaryEntrySiblingListResponse)
    FIELD(QList<DictionaryEntrySiblingResponse>, siblings);
};

enum class RequestContentRequestKind { example };
WIRE_NAMES(RequestContentRequestKind, "example")

struct RequestContentRequest {
    VALUE(RequestContentRequest)
    FIELD(RequestContentRequestKind, kind);
};

struct RequestWordRequest {
    VALUE(RequestWordRequest)
    FIELD(QString, term);
};

enum class SubmitErrorReportRequestDetail { meaning, example, kanjiReading, reading, unknown };
WIRE_NAMES(SubmitErrorReportRequestDetail, "meaning", "example", "kanji_reading", "reading")

enum class SubmitErrorReportRequestSubjectKind { dictionaryEntry, kanji };
WIRE_NAMES(SubmitErrorReportRequestSubjectKind, "dictionary_entry", "kanji")

struct SubmitErrorReportRequest {
    VALUE(SubmitErrorReportRequest)
    FIELD(SubmitErrorReportRequestDetail, detail);
    OPTIONAL(QString, dictionaryEntryId);
    OPTIONAL(QString, kanjiCharacter);
    OPTIONAL(QString, note);
    FIELD(SubmitErrorReportRequestSubjectKind, subjectKind);
};

struct DictionaryControllerClient {
    HttpClient &http;
    Task<DictionaryLookupResponse> lookup1(QString q, QString locale, bool expand) {
        return call<DictionaryLookupResponse>(
            http, "GET", {"dictionary"}, {{"q", q}, {"locale", locale}, {"expand", expand}});
    }
    Task<DictionaryBatchResponse> batch(DictionaryBatchRequest body) {
        return call<DictionaryBatchResponse>(http, "POST", {"dictionary", "batch"}, {}, body);
    }
    Task<SegmentResponse> segment(SegmentRequest body) {
        return call<SegmentResponse>(http, "POST", {"dictionary", "segment"}, {}, body);
    }
};

struct DictionaryEntrySiblingControllerClient {
    HttpClient &http;
    Task<DictionaryEntrySiblingListResponse> listSiblingsForEntry(QString entryId, QString locale) {
        return call<DictionaryEntrySiblingListResponse>(
            http, "GET", {"dictionary-entries", entryId, "siblings"}, {{"locale", locale}});
    }
};

struct DictionaryContentRequestControllerClient {
    HttpClient &http;
    Task<> requestEntryContent(QString entryId, RequestContentRequest body) {
        return call(http, "POST", {"dictionary-entries", entryId, "content-requests"}, {}, body);
    }
};

struct DictionaryErrorReportControllerClient {
    HttpClient &http;
    Task<> reportDictionaryError(SubmitErrorReportRequest body) {
        return call(http, "POST", {"dictionary", "error-reports"}, {}, body);
    }
};

struct DictionaryWordRequestControllerClient {
    HttpClient &http;
    Task<> requestMissingWord(RequestWordRequest body) {
        return call(http, "POST", {"dictionary", "word-requests"}, {}, body);
    }
};
