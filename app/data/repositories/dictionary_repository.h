#pragma once
#include "data/api/dictionary_api.h"
#include "data/api/quelta_api_client.h"

/// The server's dictionary.
class DictionaryRepository {
public:
    explicit DictionaryRepository(QueltaApiClient &api) : api_(api) {}

    /// Sorted by relevance. `expand` includes weaker matches.
    Task<DictionaryLookupResponse> lookup(
        QString query, bool expand = false, std::optional<QString> locale = {}) {
        return api_.dictionaryController().lookup1(
            query, locale ? *locale : api_.language(), expand);
    }
    Task<DictionaryBatchResponse> batchLookup(
        QStringList terms, std::optional<QString> locale = {}) {
        return api_.dictionaryController().batch({.locale = locale, .terms = terms});
    }
    /// Splits text into words.
    Task<SegmentResponse> segment(QStringList lines) {
        return api_.dictionaryController().segment({lines});
    }

    Task<> requestMissingWord(QString term) {
        return api_.dictionaryWordRequestController().requestMissingWord({term});
    }
    /// Reports an error in an entry, or in a kanji if one is given.
    Task<> reportError(SubmitErrorReportRequestDetail detail, std::optional<QString> entryId,
        std::optional<QString> kanji, std::optional<QString> note) {
        using Subject = SubmitErrorReportRequestSubjectKind;
        return api_.dictionaryErrorReportController().reportDictionaryError({.detail = detail,
            .dictionaryEntryId = entryId,
            .kanjiCharacter = kanji,
            .note = note,
            .subjectKind = kanji ? Subject::kanji : Subject::dictionaryEntry});
    }

private:
    QueltaApiClient &api_;
};
