#pragma once
#include "game_dictionary_repository.h"
#include <QMap>

/// Keeps the words that the learner chooses, each once for each wordbook.
class GameWordKeeping : public QObject {
    Q_OBJECT
public:
    explicit GameWordKeeping(Session &session);
    /// `id` is that of the row. Nothing stands behind it when a window was open for it too long.
    void keep(const QString &id, std::optional<DictionaryResult> entry, const QString &bookId);
    /// "saving", "saved" or else "ready".
    QString stateOf(const QString &id) const;
    /// Why the last word wasn't kept, or nothing.
    const QString &failure() const { return failure_; }
    void forgetFailure() { failure_.clear(); }

signals:
    void told(const QString &code);
    /// A word that was kept is gone.
    void removed();

private:
    Task<> save(QString id, DictionaryResult entry, QString bookId);
    Task<> finish();
    GameDictionaryRepository &dictionary_;
    // by row and wordbook: the word that it has become, or nothing until it is saved
    QMap<std::pair<QString, QString>, QString> kept_;
    QString failure_;
};
