#pragma once
#include "data/api/quelta_api_client.h"
#include "data/api/wordbooks_api.h"
#include "known.h"

/// The learner's wordbooks, and those that others share. Whoever shows some of them hears here what
/// was changed.
class WordbookRepository : public QObject {
    Q_OBJECT
public:
    explicit WordbookRepository(QueltaApiClient &api) : api_(api) {}

    Task<WordbookResponse> get(QString id) {
        return notifyIfRemoved(*this, id, api_.wordbookController().get2(id));
    }
    Task<WordbookListResponse> owned() { return api_.wordbookController().list1(); }
    Task<WordbookListResponse> subscribed() { return api_.wordbookController().subscribed(); }
    Task<SharedWordbookListResponse> shared() { return api_.wordbookController().shared(); }
    /// The learner's wordbooks that hold the word.
    Task<WordbookListResponse> forWord(QString wordId) {
        return api_.wordbookController().forWord(wordId);
    }

    Task<WordListResponse> words(QString id, std::optional<int> limit = {}, int offset = 0);
    Task<WordbookItemResponse> addWord(QString id, QString wordId);
    Task<AddWordsResponse> addWords(QString id, QStringList wordIds);
    Task<> removeWord(QString id, QString wordId);

    Task<WordbookResponse> create(CreateWordbookRequest wordbook);
    Task<WordbookResponse> update(QString id, UpdateWordbookRequest changes);
    Task<> remove(QString id);

    Task<SubscriptionResponse> subscribe(QString id);
    Task<> unsubscribe(QString id);
    Task<WordbookResponse> copy(QString id, QString name, std::optional<QString> description);
    /// Hides all that this learner shares.
    Task<> blockOwner(QString userId);
    Task<> report(QString id, QString reason) {
        return api_.wordbookController().report(id, {reason});
    }

signals:
    void added(const WordbookResponse &wordbook);
    void changed(const WordbookResponse &wordbook);
    /// Deleted here, or found to be deleted elsewhere, or no longer shared.
    void removed(const QString &id);
    /// A name is in use. The wordbook that bears it may be new here: made elsewhere, or by a
    /// request whose answer got lost.
    void nameTaken();
    /// Words came into the wordbook, or left it.
    void wordsChanged(const QString &id);
    void subscriptionChanged(const QString &id, bool subscribed);
    /// Others' wordbooks were subscribed to, copied or given back: the learner's words and what the
    /// quiz asks may be others now.
    void wordPoolChanged();
    void ownerBlocked(const QString &userId);

private:
    Task<std::optional<WordbookResponse>> find(QString name, std::optional<QString> description);
    QueltaApiClient &api_;
};
