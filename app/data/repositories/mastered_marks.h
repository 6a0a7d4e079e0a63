#pragma once
#include "core/single_shot_timer.h"
#include "data/local/persistent_queue.h"

class QueltaApiClient;
class WordRepository;
struct WordResponse;

/// The outbox of words that the learner has mastered or put back to learning. A mark is stored
/// until the server has responded. `WordRepository` signals what it changes.
class MasteredMarks : public QObject {
public:
    MasteredMarks(QueltaApiClient &api, WordRepository &words, Preferences &preferences,
        const QString &userId);
    Task<WordResponse> set(WordResponse word, bool mastered);
    /// Whether some marks got no response.
    bool areWaiting() const { return !waiting_.isEmpty(); }
    /// Sends those, also of earlier sessions. A later decision on another device wins.
    Task<> send();

private:
    void forget(const QString &mark);
    Task<WordResponse> deliver(QString mark);
    Task<WordResponse> ask(QString id);
    Task<bool> isOutdated(QString mark);
    Task<> sendWaiting();

    QueltaApiClient &api_;
    WordRepository &words_;
    // the ID of each word, after "+" if it is mastered, else "-", and the time
    PersistentQueue marks_;
    QStringList waiting_;  // those that got no response
    std::optional<Task<>> sending_;
    SingleShotTimer retry_{std::chrono::minutes(1), [this] { send().detach(); }};
};
