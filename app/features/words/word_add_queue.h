#pragma once
#include "core/single_shot_timer.h"
#include "data/api/word.h"
#include "data/api/words_api.h"
#include "data/local/persistent_queue.h"
#include <QEventLoopLocker>

class Session;
class ViewModel;
class WordRepository;
class WordbookRepository;
struct Ui;

/// A word to add, and its wordbook, if any.
struct WordToAdd {
    VALUE(WordToAdd)
    FIELD(CreateWordRequest, word);
    FIELD(QString, wordbookId);
};

struct AddedWord {
    WordResponse word;
    bool isNew = true;  // else the learner had it already
};

/// Result of adding several words.
struct AddedWords {
    int added = 0;
    int skipped = 0;                        // the learner had them already
    QList<CreateWordRequest> failed = {};   // rejected by the server
    QList<CreateWordRequest> waiting = {};  // added later, since the server didn't respond
};

/// Adds words one after another. They are stored until the server accepts or rejects them, so that
/// none is lost when the connection fails or the program ends. Continues when the page or window is
/// closed, and delays the sign-out.
class WordAddQueue : public QObject {
    Q_OBJECT
public:
    explicit WordAddQueue(Session &session);
    /// If the page is closed before the end, a notice reports missing words.
    Task<AddedWords> add(QPointer<ViewModel> page, QList<CreateWordRequest> words);
    /// Adds a word once `check` has succeeded.
    Task<AddedWord> add(const WordToAdd &word, const Task<> &check);
    /// Stores words that the learner is still editing, instead of the previous ones. They are only
    /// added if the program is killed, by its next start.
    void hold(const QList<CreateWordRequest> &words);
    /// Doesn't add a deleted word again whose response was lost.
    void forget(const WordResponse &word);
    bool isWorking() const { return working_; }

signals:
    /// The learner has this word now, perhaps since an earlier attempt or from another device.
    void delivered(const CreateWordRequest &word);
    void finished();

private:
    struct Request {
        std::optional<Task<>> check;
        Promise<AddedWord> added = {};
    };
    Task<AddedWord> request(const QString &text, const std::optional<Task<>> &check = {});
    void start();
    Task<> work();
    Task<AddedWord> deliver(QString text);
    Task<AddedWord> create(WordToAdd wanted);
    void fail(const QStringList &texts, std::exception_ptr failure);
    void reportRejected(const QString &text, std::exception_ptr failure);
    Task<> finish();
    void warnOf(const AddedWords &result) const;

    Session &session_;
    WordRepository &words_;
    WordbookRepository &wordbooks_;
    const Ui &ui_;
    PersistentQueue stored_;               // the JSON of each `WordToAdd`
    PersistentQueue held_;                 // the same for those that are still being edited
    QStringList next_;                     // those that are tried now
    std::map<QString, Request> requests_;  // those that a page or game waits for
    QStringList rejected_;                 // terms from earlier sessions
    SingleShotTimer retry_{std::chrono::seconds(10), [this] { start(); }};
    bool working_ = false;
    std::optional<QEventLoopLocker> open_;  // keeps the process running without a window
};
