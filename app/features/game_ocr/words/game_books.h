#pragma once
#include "game_dictionary_repository.h"
#include "domain/game_ocr/game_messages.h"
#include "session.h"

/// The wordbooks to which words of a game can be added.
class GameBooks : public QObject {
    Q_OBJECT
public:
    explicit GameBooks(Session &session)
        : dictionary_(session.service<GameDictionaryRepository>()) {}
    void load();
    void choose(const QString &id);

    const QList<GameVocabularyBook> &all() const { return all_; }
    const QString &chosen() const { return chosen_; }
    /// "loading", "ready", "empty" or "error" after the first use.
    const QString &status() const { return status_; }

signals:
    void changed();

private:
    Task<> fetch();
    void setStatus(const char *status);
    bool has(const QString &id) const;
    GameDictionaryRepository &dictionary_;
    QList<GameVocabularyBook> all_;
    QString chosen_, status_ = "signedOut";
};
