#pragma once
#include "data/api/game_dictionary_api.h"
#include "data/api/quelta_api_client.h"
#include <stop_token>

/// The words of a text in their order, as they are written there.
struct GameTextLookup {
    QList<DictionaryResult> entries = {};
    QSet<QString> guesses = {};  // IDs of entries that may be others
    QStringList missing = {}, failed = {};
};

/// Looks up the words of a text. Destroying it cancels the requests.
class GameTextSearch : public QObject {
    Q_OBJECT
public:
    GameTextSearch(QueltaApiClient &api, const QString &text);
    ~GameTextSearch() override;
    Task<GameTextLookup> run();

signals:
    /// Emitted with the cached entries first, since generating missing ones may take minutes.
    void found(const GameTextLookup &soFar);

private:
    void choose(const QList<SegmentedTerm> &terms, const QList<TermSpan> &places = {});
    void take(const Keyed<QList<DictionaryResult>> &found);
    QStringList missingTerms() const;
    Task<> takeCached(QStringList terms);
    Task<> tryPlainForms();
    Task<bool> resolve(QStringList terms);
    GameTextLookup lookup() const;

    const QString text_, speaker_, language_;
    std::stop_source stop_;
    const std::unique_ptr<HttpClient> http_;
    GameDictionaryClient dictionary_;
    QStringList terms_;
    QHash<QString, QList<SegmentedTerm>> segmented_;  // parts of speech and readings in the text
    QSet<QString> guesses_;                           // terms for which another word may be meant
    // by term; empty if no entry matches
    QHash<QString, QList<DictionaryResult>> entries_;
};
