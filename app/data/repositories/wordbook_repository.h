#pragma once
#include "data/api/quelta_api_client.h"
#include "data/api/wordbooks_api.h"

/// The learner's wordbooks, and those that others share.
class WordbookRepository {
public:
    explicit WordbookRepository(QueltaApiClient &api) : api_(api) {}

    Task<WordbookResponse> get(QString id) { return api_.wordbookController().get2(id); }
    Task<WordbookListResponse> owned() { return api_.wordbookController().list1(); }
    Task<WordbookListResponse> subscribed() { return api_.wordbookController().subscribed(); }
    Task<SharedWordbookListResponse> shared() { return api_.wordbookController().shared(); }
    /// The learner's wordbooks that hold the word.
    Task<WordbookListResponse> forWord(QString wordId) { return api_.wordbookController().forWord(wordId); }

    Task<WordListResponse> words(QString id, std::optional<int> limit = {}, int offset = 0) {
        return api_.wordbookController().getWords(id, limit, offset, api_.language());
    }
    Task<WordbookItemResponse> addWord(QString id, QString wordId) { return api_.wordbookController().addWord(id, {wordId}); }
    Task<AddWordsResponse> addWords(QString id, QStringList wordIds) { return api_.wordbookController().addWords(id, {wordIds}); }
    Task<> removeWord(QString id, QString wordId) { return api_.wordbookController().removeWord(id, wordId); }

    Task<WordbookResponse> create(CreateWordbookRequest wordbook) { return api_.wordbookController().create1(wordbook); }
    Task<WordbookResponse> update(QString id, UpdateWordbookRequest changes) { return api_.wordbookController().update2(id, changes); }
    Task<> remove(QString id) { return api_.wordbookController().delete1(id); }

    Task<SubscriptionResponse> subscribe(QString id) { return api_.wordbookController().subscribe(id); }
    Task<> unsubscribe(QString id) { return api_.wordbookController().unsubscribe(id); }
    Task<WordbookResponse> copy(QString id, QString name, std::optional<QString> description) {
        return api_.wordbookController().copy(id, {.description = description, .name = name});
    }
    Task<> report(QString id, QString reason) { return api_.wordbookController().report(id, {reason}); }

private:
    QueltaApiClient &api_;
};
