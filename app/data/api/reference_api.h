#pragma once
#include "server_call.h"

struct KanjiReadingResponse {
    VALUE(KanjiReadingResponse)
    QML_VALUE_TYPE(kanjiReadingResponse)
    FIELD(QStringList, meanings);
    FIELD(QStringList, meaningsKo);
    FIELD(int, position);
    FIELD(QString, reading);
    FIELD(QString, readingType);  // "on" or "kun"
};

struct KanjiResponse {
    VALUE(KanjiResponse)
    QML_VALUE_TYPE(kanjiResponse)
    FIELD(QString, character);
    OPTIONAL(int, frequency);
    OPTIONAL(int, grade);
    OPTIONAL(int, jlptLevel);
    FIELD(QList<KanjiReadingResponse>, readings);
    FIELD(QString, source);
    OPTIONAL(int, strokeCount);
};

struct GrammarLevelCountResponse {
    VALUE(GrammarLevelCountResponse)
    FIELD(int, count);
    FIELD(int, jlptLevel);
};

struct GrammarLevelsResponse {
    VALUE(GrammarLevelsResponse)
    FIELD(QList<GrammarLevelCountResponse>, levels);
};

/// Korean texts of grammar points may be empty.
struct GrammarListItemResponse {
    VALUE(GrammarListItemResponse)
    QML_VALUE_TYPE(grammarListItemResponse)
    FIELD(QString, id);
    FIELD(int, jlptLevel);
    FIELD(QString, shortExplanation);
    FIELD(QString, shortExplanationKo);
    FIELD(QString, slug);
    FIELD(QString, title);
    FIELD(QString, titleKo);
};

struct GrammarPageResponse {
    VALUE(GrammarPageResponse)
    FIELD(QList<GrammarListItemResponse>, items);
    FIELD(int, totalCount);
};

struct GrammarExampleResponse {
    VALUE(GrammarExampleResponse)
    FIELD(QString, en);
    FIELD(QString, jp);
    FIELD(QString, ko);
    FIELD(QString, romaji);
};

struct GrammarPointResponse {
    VALUE(GrammarPointResponse)
    FIELD(QList<GrammarExampleResponse>, examples);
    FIELD(QString, formation);
    FIELD(QString, formationKo);
    FIELD(QString, id);
    FIELD(int, jlptLevel);
    FIELD(QString, longExplanation);
    FIELD(QString, longExplanationKo);
    FIELD(QString, shortExplanation);
    FIELD(QString, shortExplanationKo);
    FIELD(QString, slug);
    FIELD(QString, source);
    FIELD(QString, title);
    FIELD(QString, titleKo);
};

struct IdiomResponse {
    VALUE(IdiomResponse)
    QML_VALUE_TYPE(idiomResponse)
    FIELD(QString, id);
    FIELD(QStringList, linkedTerms);
    FIELD(QString, meaning);
    FIELD(QString, reading);
    FIELD(QString, term);
    FIELD(QString, type);  // "kanyouku", "kotowaza" or "yojijukugo"
};

struct IdiomListResponse {
    VALUE(IdiomListResponse)
    FIELD(QList<IdiomResponse>, idioms);
};

struct IdiomPageResponse {
    VALUE(IdiomPageResponse)
    FIELD(QList<IdiomResponse>, idioms);
    FIELD(int, totalCount);
};

struct KanjiControllerClient {
    HttpClient &http;
    Task<KanjiResponse> lookup(QString c, QString locale) {
        return call<KanjiResponse>(http, "GET", {"kanji"}, {{"c", c}, {"locale", locale}});
    }
};

struct GrammarControllerClient {
    HttpClient &http;
    Task<GrammarLevelsResponse> listGrammarLevels() {
        return call<GrammarLevelsResponse>(http, "GET", {"grammar", "levels"});
    }
    Task<GrammarPageResponse> browseGrammarPoints(
        int level, int limit, int offset, std::optional<QString> query) {
        return call<GrammarPageResponse>(http, "GET", {"grammar"},
            {{"limit", limit}, {"offset", offset}, {"level", level}, {"query", query}});
    }
    Task<GrammarPointResponse> getGrammarPoint(QString id) {
        return call<GrammarPointResponse>(http, "GET", {"grammar", id});
    }
};

struct IdiomControllerClient {
    HttpClient &http;
    Task<IdiomListResponse> listIdiomsForEntry(QString entryId) {
        return call<IdiomListResponse>(http, "GET", {"dictionary-entries", entryId, "idioms"});
    }
};

struct IdiomBrowseControllerClient {
    HttpClient &http;
    Task<IdiomPageResponse> browseIdioms(
        int limit, int offset, std::optional<QString> type, std::optional<QString> query) {
        return call<IdiomPageResponse>(http, "GET", {"idioms"},
            {{"limit", limit}, {"offset", offset}, {"type", type}, {"query", query}});
    }
};
