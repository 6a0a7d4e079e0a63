#pragma once
#include "data/api/dictionary_api.h"
#include "data/api/quelta_api_client.h"
#include "data/api/reference_api.h"
#include "data/api/words_api.h"

enum class WordListScope { all, active, mastered };
WIRE_NAMES(WordListScope, "all", "active", "mastered")

enum class WordSort { newest, alphabetical };
WIRE_NAMES(WordSort, "newest", "alphabetical")

/// The words that the learner collects. `language` tells "ko" or "en" at the moment of each call.
class WordRepository : public QObject {
public:
    WordRepository(QueltaApiClient &api, std::function<QString()> language) : api_(api), language_(std::move(language)) {}

    Task<WordListResponse> list(WordListScope scope, WordSort sort, int limit = 30, int offset = 0) {
        return api_.wordController().list(wireName(sort), limit, wireName(scope), offset, language_());
    }
    /// All words that are still being learnt.
    Task<WordListResponse> allActive() { return api_.wordController().list("newest", {}, "active", 0, language_()); }
    Task<WordListResponse> random(int count) { return api_.wordController().list("random", count, "all", 0, language_()); }
    Task<WordListResponse> search(QString query) { return api_.wordController().search(query, language_()); }
    Task<WordResponse> get(QString id) { return api_.wordController().get1(id, language_()); }

    Task<WordResponse> create(CreateWordRequest word) { return api_.wordController().create(language_(), word); }
    Task<WordResponse> update(QString id, UpdateWordRequest changes) { return api_.wordController().update1(id, language_(), changes); }
    Task<> remove(QString id) { return api_.wordController().delete_(id); }
    Task<WordResponse> setMastered(QString id, bool mastered) { return api_.wordController().setMastered(id, language_(), {mastered}); }
    /// Those of the terms that the learner already has.
    Task<QSet<QString>> existingTerms(QStringList terms);

    // What the dictionary knows besides about the entry that a word was made from
    Task<WordExampleListResponse> examples(QString entryId) { return api_.wordExampleController().listForEntry(entryId); }
    Task<IdiomListResponse> idioms(QString entryId) { return api_.idiomController().listIdiomsForEntry(entryId); }
    Task<DictionaryEntrySiblingListResponse> siblings(QString entryId) {
        return api_.dictionaryEntrySiblingController().listSiblingsForEntry(entryId, language_());
    }
    Task<> requestMissingContent(QString entryId, RequestContentRequestKind kind) {
        return api_.dictionaryContentRequestController().requestEntryContent(entryId, {kind});
    }

private:
    QueltaApiClient &api_;
    const std::function<QString()> language_;
};
