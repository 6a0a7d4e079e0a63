#pragma once
#include "data/repositories/word_repository.h"
#include <QEventLoopLocker>

class Session;
struct Ui;

/// Result of adding words.
struct AddedWords {
    int added = 0;
    int skipped = 0;  // the learner had them already
    QList<CreateWordRequest> failed = {};
};

/// Adds words one after another. Continues when the page or window is closed, and delays the
/// sign-out.
class WordAddQueue : public QObject {
    Q_OBJECT
public:
    explicit WordAddQueue(Session &session);
    /// If the page is closed before the end, a notice reports missing words.
    Task<AddedWords> add(QPointer<QObject> page, QList<CreateWordRequest> wanted);

signals:
    void addedAll();

private:
    enum Outcome { Added, OwnedBefore, Failed };
    Task<Outcome> addOne(CreateWordRequest word);
    Task<> finish();
    void warnMissing(qsizetype count) const;

    WordRepository &words_;
    const Ui &ui_;
    qsizetype left_ = 0;
    std::optional<QEventLoopLocker> open_;  // keeps the process running without a window
};
