#pragma once
#include "game_text_search.h"
#include "domain/game_ocr/game_messages.h"
#include <QCache>

class Session;

/// Looks up the words of a text.
class GameWordLookup : public QObject {
    Q_OBJECT
public:
    explicit GameWordLookup(Session &session);

    /// Starts a lookup unless the text is the same as before, and returns whether it did. Truncates
    /// very long text.
    bool lookUp(const QString &text, bool again = false);
    /// Waits for the language model, which will provide a better version of this text.
    void await(const QString &text);
    void clear();

    /// Key for comparing the current text.
    const QString &identity() const { return identity_; }
    const QString &text() const { return text_; }
    const QString &phase() const { return phase_; }
    const QString &code() const { return code_; }
    /// In text order.
    const QList<GameVocabularyRow> &rows() const { return rows_; }
    /// IDs of the words that the learner already had when the text appeared.
    const QSet<QString> &registered() const { return registered_; }
    /// Those of them that haven't been deleted since.
    const QSet<QString> &owned() const { return owned_; }
    /// The entry of a row, also of an earlier text: the game may have continued before the learner
    /// saves a word.
    std::optional<DictionaryResult> entry(const QString &id) const;

signals:
    /// A new text was accepted.
    void begun(const QString &text);
    /// Status codes of the lookup.
    void reported(const QString &code);
    void registeredFound();

private:
    Task<> search(Run run, QString text, bool isOther);
    Task<> findRegistered(Run run);
    Task<> findOwned(Run run);
    void take(const GameTextLookup &found);
    void setPhase(const char *phase, const QString &code);

    Session &session_;
    LatestOnly runs_, removals_;
    std::unique_ptr<GameTextSearch> search_;
    QString identity_, text_, phase_ = "idle", code_ = "ready";
    QList<GameVocabularyRow> rows_;
    bool isOutdated_ = false;                          // the rows belong to the previous text
    QCache<QString, DictionaryResult> entries_{5000};  // by row
    QSet<QString> registered_, owned_;
};
