#pragma once
#include "game_dictionary_repository.h"
#include <QMap>

/// Saves selected words, once per wordbook.
class GameWordSaver : public QObject {
    Q_OBJECT
public:
    explicit GameWordSaver(Session &session);
    /// `id` is that of the row. The entry is missing if its text is too old.
    void add(const QString &id, std::optional<DictionaryResult> entry, const QString &bookId);
    /// "saving", "saved" or "ready".
    QString stateOf(const QString &id) const;
    /// Error code of the last word, or empty.
    const QString &failure() const { return failure_; }
    void forgetFailure() { failure_.clear(); }

signals:
    void reported(const QString &code);
    /// A saved word was deleted.
    void removed();

private:
    Task<> save(QString id, DictionaryResult entry, QString bookId);
    GameDictionaryRepository &dictionary_;
    // word ID by row and wordbook; empty while saving
    QMap<std::pair<QString, QString>, QString> kept_;
    QString failure_;
};
