#pragma once
#include "game_text_search.h"
#include "domain/game_ocr/game_messages.h"

class Session;

/// Finds the words of a text, and remembers those of the last ones.
class GameWordLookup : public QObject {
    Q_OBJECT
public:
    explicit GameWordLookup(Session &session) : session_(session) {}

    /// Looks the words of a text up, unless they are those that were looked up last, and tells
    /// whether it does. Of a long text the beginning is enough: its words are more than anybody
    /// reads.
    bool lookUp(const QString &text, bool again = false);
    /// The assistant reads this text better before its words are looked up.
    void await(const QString &text);
    void clear();

    /// How the text that was looked up last is compared.
    const QString &identity() const { return identity_; }
    const QString &text() const { return text_; }
    const QString &phase() const { return phase_; }
    const QString &code() const { return code_; }
    /// In the order of the text.
    const QList<GameVocabularyRow> &rows() const { return rows_; }
    /// Terms that the learner had already when the text came.
    const QSet<QString> &registered() const { return registered_; }
    /// What stands behind a row of one of the last texts: a word may be kept when the game has gone
    /// on.
    std::optional<DictionaryResult> entry(const QString &id) const;

signals:
    /// This text stands there now.
    void begun(const QString &text);
    /// How far the look-up has come.
    void told(const QString &code);
    void registeredFound();

private:
    Task<> search(Run run, QString text, bool isOther);
    Task<> findRegistered(Run run);
    void take(const GameTextLookup &found);
    void tell(const char *phase, const QString &code);

    Session &session_;
    LatestOnly runs_;
    std::unique_ptr<GameTextSearch> search_;
    QString identity_, text_, phase_ = "idle", code_ = "ready";
    QList<GameVocabularyRow> rows_;
    QList<QHash<QString, DictionaryResult>> entries_;  // by row, of the last texts
    QSet<QString> registered_;
};

/// The beginning of a text. No character is cut in half.
QString cut(const QString &text, qsizetype most);
/// Why something failed, told by its code.
QString gameCodeOf(std::exception_ptr failure, const char *otherwise);
