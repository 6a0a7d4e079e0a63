#pragma once
#include "core/rows.h"
#include "core/view_model.h"
#include "data/repositories/dictionary_repository.h"
#include "domain/scan/entry_texts.h"
#include "native/stt_service.h"
#include "ui.h"

class Session;
struct Settings;

/// A dictionary entry with the data for a new word.
struct DictionarySelection {
    VALUE(DictionarySelection)
    QML_VALUE_TYPE(dictionarySelection)
    FIELD(QString, dictionaryEntryId);
    FIELD(QString, term);
    FIELD(QString, reading);
    FIELD(QString, meaning);
    OPTIONAL(int, jlptLevel);
    FIELD(QStringList, tags);
    EntryMeaning inEntry = {};
};

/// A search result.
struct DictionaryMatch {
    VALUE(DictionaryMatch)
    QML_VALUE_TYPE(dictionaryMatch)
    FIELD(QString, key);  // unique among the results
    FIELD(DictionarySelection, entry);
    FIELD(bool, owned) = false;      // the learner already has the word
    FIELD(bool, generated) = false;  // written by a language model
};

struct DictionarySearchState {
    VALUE(DictionarySearchState)
    QML_VALUE_TYPE(dictionarySearchState)
    FIELD(QString, query);    // last query
    FIELD(QString, letters);  // its original input, if it was converted
    FIELD(bool, searching) = false;
    FIELD(bool, missing) = false;  // no results
    FIELD(bool, failed) = false;
    FIELD(bool, widening) = false;   // extended search is running
    FIELD(bool, widened) = false;    // extended search has completed
    FIELD(bool, requested) = false;  // the missing word was reported
    FIELD(bool, listening) = false;
};

/// Searches the dictionary by spelling, reading or meaning.
class DictionarySearch : public ViewModel {
    VIEW_MODEL(DictionarySearchState)
    Q_PROPERTY(RowModel *matches READ matches CONSTANT FINAL)
    Q_PROPERTY(QString firstQuery MEMBER firstQuery_ CONSTANT FINAL)
    Q_PROPERTY(bool convertsRomaji READ convertsRomaji NOTIFY changed FINAL)
public:
    /// Starts with `firstQuery`, if any.
    DictionarySearch(Session &session, SttService &speech, const QString &firstQuery);
    RowModel *matches() { return &matches_; }
    /// Whether romaji is converted to kana.
    bool convertsRomaji() const;

    /// `letters` is the original input of converted text: "sea" becomes せあ.
    Q_INVOKABLE void search(const QString &text, const QString &letters = {});
    /// Runs the extended search once.
    Q_INVOKABLE void searchMore();
    /// Reports the missing word.
    Q_INVOKABLE void requestWord();
    Q_INVOKABLE void select(const DictionaryMatch &match);
    /// Clears the search and cancels running requests.
    Q_INVOKABLE void clear();
    /// Uses speech recognition.
    Q_INVOKABLE void listen();

signals:
    void selected(const DictionarySelection &entry);
    void heard(const QString &text);

private:
    Task<> runSearch(Run run, QString query, QString letters);
    Task<QList<DictionaryResult>> lookUp(QString query, QString letters, bool further);
    Task<QList<DictionaryResult>> lookUpAlso(QString text, bool further);
    Task<> searchExtended(Run run);
    QString typed() const { return state_.letters.isEmpty() ? state_.query : state_.letters; }
    QList<DictionaryMatch> matchesOf(const QList<DictionaryResult> &entries) const;
    Task<> markOwned(Run run);
    Task<> request(QString term);
    Task<> recognizeSpeech();
    void show(QList<DictionaryMatch> found);
    void translate();

    Session &session_;
    const Ui &ui_;
    const Settings &settings_;
    DictionaryRepository dictionary_;
    SttService &speech_;
    const QString firstQuery_;
    bool typesRomaji_;  // rather than English, as far as the queries tell
    LatestOnly searches_;
    QList<DictionaryMatch> found_;
    Rows<DictionaryMatch> matches_{this, &DictionaryMatch::key};
};
