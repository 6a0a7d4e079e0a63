#pragma once
#include "create_idempotently.h"
#include "data/api/quelta_api_client.h"
#include "data/api/wordbooks_api.h"
#include "notify_if_removed.h"

/// The learner's wordbooks and those shared by others. Signals all changes, so that every list can
/// update.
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
    /// The learner's wordbooks that contain the word.
    Task<WordbookListResponse> forWord(QString wordId) {
        return api_.wordbookController().forWord(wordId);
    }

    Task<WordListResponse> words(QString id, std::optional<int> limit = {}, int offset = 0);
    Task<WordbookItemResponse> addWord(QString id, QString wordId);
    Task<AddWordsResponse> addWords(QString id, QStringList wordIds);
    Task<> removeWord(QString id, QString wordId);

    /// `firstName` is the name of the first attempt, if the learner has corrected it since.
    Task<WordbookResponse> create(CreateWordbookRequest wordbook, QString firstName = {});
    Task<WordbookResponse> update(QString id, UpdateWordbookRequest changes);
    Task<> remove(QString id);

    Task<SubscriptionResponse> subscribe(QString id);
    Task<> unsubscribe(QString id);
    Task<WordbookResponse> copy(QString id, QString name, std::optional<QString> description);
    /// Hides all wordbooks of another user.
    Task<> blockOwner(QString userId);
    Task<> report(QString id, QString reason) {
        return api_.wordbookController().report(id, {reason});
    }

signals:
    void added(const WordbookResponse &wordbook);
    void changed(const WordbookResponse &wordbook);
    /// Deleted here, missing on the server, or no longer shared.
    void removed(const QString &id);
    /// A name is already in use, possibly by a wordbook that isn't in the lists yet: created on
    /// another device, or by a request whose response was lost.
    void nameTaken();
    void wordsAdded(const QString &id);
    /// Words were added or removed.
    void wordsChanged(const QString &id);
    void subscriptionChanged(const QString &id, bool subscribed);
    /// After subscribing to, copying or unsubscribing from a wordbook, or copying words of others
    /// into an own one, the learner's words and the quiz may have changed.
    void wordPoolChanged();
    void ownerBlocked(const QString &userId);

private:
    Task<std::optional<WordbookResponse>> complete(
        UpdateWordbookRequest wordbook, LostCreation<UpdateWordbookRequest> lost);
    QueltaApiClient &api_;
    LostCreations<UpdateWordbookRequest> lost_;
    NewestChanges newest_;
};
