#pragma once
#include "core/json/wire_names.h"
#include "create_idempotently.h"
#include <QtQml/qqmlregistration.h>

class MasteredMarks;
class Preferences;
class QueltaApiClient;
enum class RequestContentRequestKind;
struct CreateWordRequest;
struct DictionaryEntrySiblingListResponse;
struct IdiomListResponse;
struct UpdateWordRequest;
struct WordExampleListResponse;
struct WordListResponse;
struct WordResponse;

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

/// An update leaves missing fields unchanged, so an empty text clears one; nothing clears the
/// level.
UpdateWordRequest changesBetween(const CreateWordRequest &from, const CreateWordRequest &to);

/// The learner's words. Signals all changes, so that every list can update.
class WordRepository : public QObject {
    Q_OBJECT
    Q_MOC_INCLUDE("data/api/word.h")
public:
    WordRepository(QueltaApiClient &api, Preferences &preferences, const QString &userId);
    ~WordRepository() override;

    Task<WordListResponse> list(
        WordListScope::Value scope, WordSort::Value sort, int limit = 30, int offset = 0);
    Task<int> count(WordListScope::Value scope);
    /// All words that are not mastered.
    Task<WordListResponse> allActive();
    Task<WordListResponse> random(int count, WordListScope::Value scope = WordListScope::All);
    Task<WordListResponse> search(QString query);
    /// The meaning is in the learner's language, unless another one is given.
    Task<WordResponse> get(QString id, std::optional<QString> language = {});

    Task<WordResponse> create(CreateWordRequest word);
    /// A changed meaning is in the learner's language, unless another one is given.
    Task<WordResponse> update(
        QString id, UpdateWordRequest changes, std::optional<QString> language = {});
    /// Without a connection it takes effect here, and `sendMarks` sends it later.
    Task<WordResponse> setMastered(WordResponse word, bool mastered);
    Task<> sendMarks();
    /// What the server says of words would lack the waiting marks.
    Task<> sendMarksFirst();
    /// Whether the learner would see a notice that the server refuses a mark.
    std::function<bool()> canTell = [] { return true; };
    Task<> remove(QString id);
    /// Signals when a response says that the word was removed, or copied here or on another device.
    Task<WordResponse> follow(QString id, Task<WordResponse> answer);
    /// Returns the terms that the learner already has.
    Task<QSet<QString>> existingTerms(QStringList terms);

    // More about the dictionary entry of a word
    Task<WordExampleListResponse> examples(QString entryId);
    Task<IdiomListResponse> idioms(QString entryId);
    Task<DictionaryEntrySiblingListResponse> siblings(QString entryId);
    Task<> requestMissingContent(QString entryId, RequestContentRequestKind kind);

signals:
    void added(const WordResponse &word);
    void changed(const WordResponse &word);
    /// The learner has a copy of a word of others since, which has another ID.
    void copied(const QString &id, const WordResponse &copy);
    /// Deleted here, or missing on the server.
    void removed(const QString &id);
    /// The server has rejected a mark that was sent later.
    void markRejected(bool mastered);

private:
    Task<std::optional<WordResponse>> complete(
        CreateWordRequest word, LostCreation<CreateWordRequest> lost);

    QueltaApiClient &api_;
    LostCreations<CreateWordRequest> lost_;
    NewestChanges newest_;
    const std::unique_ptr<MasteredMarks> marks_;
};
