/*
 * Forwards requests for kanji, grammar and idioms to the controllers of one API client. The
 * classes keep nothing but a reference to that client, so it must outlive them, and a failed
 * request goes to the caller without a retry.
 */
#pragma once
#include "data/api/quelta_api_client.h"
#include "data/api/reference_api.h"

class KanjiRepository {
public:
    explicit KanjiRepository(QueltaApiClient &api) : api_(api) {}
    Task<KanjiResponse> lookup(QString kanji, QString locale) {
        return api_.kanjiController().lookup(kanji, locale);
    }

private:
    QueltaApiClient &api_;
};

class GrammarRepository {
public:
    explicit GrammarRepository(QueltaApiClient &api) : api_(api) {}
    Task<GrammarLevelsResponse> levels() { return api_.grammarController().listGrammarLevels(); }
    Task<GrammarPageResponse> browse(int level, int offset = 0, std::optional<QString> query = {}) {
        return api_.grammarController().browseGrammarPoints(level, 50, offset, query);
    }
    Task<GrammarPointResponse> get(QString id) {
        return api_.grammarController().getGrammarPoint(id);
    }

private:
    QueltaApiClient &api_;
};

class IdiomRepository {
public:
    explicit IdiomRepository(QueltaApiClient &api) : api_(api) {}
    Task<IdiomPageResponse> browse(int limit = 50, int offset = 0,
        std::optional<QString> query = {}, std::optional<QString> type = {}) {
        /* The controller takes the type before the query, the reverse of this method's order. Both
           are optional strings, so the compiler wouldn't notice a swap. */
        return api_.idiomBrowseController().browseIdioms(limit, offset, type, query);
    }

private:
    QueltaApiClient &api_;
};
