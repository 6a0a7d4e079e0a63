#pragma once
#include "data/api/game_dictionary_api.h"
#include "data/api/quelta_api_client.h"
#include <stop_token>

/// The words of a text, as it writes them and in its order.
struct GameTextLookup {
    QList<DictionaryResult> entries = {};
    QStringList missing = {}, failed = {};
};

/// Why a text can't be looked up or a word not be kept, told by a code such as "invalidText".
struct GameDictionaryFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

bool isUuid(const QString &id);
/// Whether an entry can become a word of the learner's.
bool isUsable(const DictionaryResult &entry);

/// Looks up the words of one text. It stops when it ends.
class GameTextSearch : public QObject {
    Q_OBJECT
public:
    GameTextSearch(QueltaApiClient &api, const QString &text);
    ~GameTextSearch() override;
    Task<GameTextLookup> run();

signals:
    /// What the dictionary has at hand comes first. Entries that have yet to be written can take
    /// minutes.
    void found(const GameTextLookup &soFar);

private:
    class LongTimeoutClient;
    void choose(const QList<SegmentedTerm> &terms);
    void take(const Keyed<QList<DictionaryResult>> &found);
    QStringList openTerms() const;
    Task<> takeWhatIsAtHand(QStringList terms);
    Task<> tryPlainForms();
    Task<bool> resolve(QStringList terms);
    GameTextLookup lookup() const;

    const QString text_, language_;
    std::stop_source stop_;
    const std::unique_ptr<LongTimeoutClient> http_;
    GameDictionaryClient dictionary_;
    QStringList terms_;
    QHash<QString, SegmentedTerm> said_;  // how the text uses them
    // of the terms that were answered; none where nothing fits
    QHash<QString, QList<DictionaryResult>> entries_;
};
