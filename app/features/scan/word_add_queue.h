#pragma once
#include "data/repositories/word_repository.h"
#include <QEventLoopLocker>

class Session;
struct Ui;

/// What became of words that were to be added.
struct AddedWords {
    int added = 0;
    int skipped = 0;  // the learner had them already
    QList<CreateWordRequest> failed = {};
};

/// Adds words one after another. They belong to the learner by then: it goes on when the page has
/// been left or the window closed, and signing out waits for it.
class WordAddQueue : public QObject {
    Q_OBJECT
public:
    explicit WordAddQueue(Session &session);
    /// Whoever has left the page meanwhile hears of the words that are missing.
    Task<AddedWords> add(QPointer<QObject> page, QList<CreateWordRequest> wanted);

signals:
    void addedAll();

private:
    enum Fate { Added, OwnedBefore, Failed };
    Task<Fate> addOne(CreateWordRequest word);
    Task<> finish();
    void tellMissing(qsizetype count) const;

    WordRepository &words_;
    const Ui &ui_;
    qsizetype left_ = 0;
    std::optional<QEventLoopLocker> open_;  // a program without a window ends only after this
};
