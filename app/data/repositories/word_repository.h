#pragma once
#include "data/api/dictionary_api.h"
#include "data/api/examples_api.h"
#include "data/api/quelta_api_client.h"
#include "data/api/reference_api.h"
#include "data/api/words_api.h"
#include "notify_if_removed.h"

/// Which words a list has: all, those that are still being learnt, or those that aren't any more.
namespace WordListScope {
Q_NAMESPACE
QML_ELEMENT
enum Value { All, Active, Mastered };
Q_ENUM_NS(Value)
WIRE_NAMES(Value, "all", "active", "mastered")
}  // namespace WordListScope

namespace WordSort {
Q_NAMESPACE
QML_ELEMENT
enum Value { Newest, Alphabetical };
Q_ENUM_NS(Value)
WIRE_NAMES(Value, "newest", "alphabetical")
}  // namespace WordSort

/// The learner's words. Signals all changes, so that every list can update.
class WordRepository : public QObject {
    Q_OBJECT
public:
    explicit WordRepository(QueltaApiClient &api) : api_(api) {}

    Task<WordListResponse> list(
        WordListScope::Value scope, WordSort::Value sort, int limit = 30, int offset = 0) {
        return api_.wordController().list(
            wireName(sort), limit, wireName(scope), offset, api_.language());
    }
    /// All words that are not mastered.
    Task<WordListResponse> allActive() {
        return api_.wordController().list("newest", {}, "active", 0, api_.language());
    }
    Task<WordListResponse> random(int count) {
        return api_.wordController().list("random", count, "all", 0, api_.language());
    }
    Task<WordListResponse> search(QString query) {
        return api_.wordController().search(query, api_.language());
    }
    Task<WordResponse> get(QString id) {
        return follow(id, api_.wordController().get1(id, api_.language()));
    }

    Task<WordResponse> create(CreateWordRequest word);
    Task<WordResponse> update(QString id, UpdateWordRequest changes);
    Task<WordResponse> setMastered(QString id, bool mastered);
    Task<> remove(QString id);
    /// Returns the terms that the learner already has.
    Task<QSet<QString>> existingTerms(QStringList terms) {
        const QStringList existing =
            (co_await api_.wordController().existingTerms({terms})).existing;
        co_return {existing.begin(), existing.end()};
    }

    // More about the dictionary entry of a word
    Task<WordExampleListResponse> examples(QString entryId) {
        return api_.wordExampleController().listForEntry(entryId);
    }
    Task<IdiomListResponse> idioms(QString entryId) {
        return api_.idiomController().listIdiomsForEntry(entryId);
    }
    Task<DictionaryEntrySiblingListResponse> siblings(QString entryId) {
        return api_.dictionaryEntrySiblingController().listSiblingsForEntry(
            entryId, api_.language());
    }
    Task<> requestMissingContent(QString entryId, RequestContentRequestKind kind);

signals:
    void added(const WordResponse &word);
    void changed(const WordResponse &word);
    /// The learner has a copy of a word of others since, which has another ID.
    void copied(const QString &id, const WordResponse &copy);
    /// Deleted here, or missing on the server.
    void removed(const QString &id);

private:
    Task<WordResponse> follow(QString id, Task<WordResponse> answer);
    Task<std::optional<WordResponse>> find(CreateWordRequest word);
    QueltaApiClient &api_;
};
