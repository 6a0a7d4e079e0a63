#pragma once
#include "data/repositories/dictionary_repository.h"
#include "domain/scan/extracted_word.h"

/// What the text tells of a term.
struct SaidTerm : SegmentedTerm {
    bool isGuess = false;         // another word may be meant
    qsizetype unclear = 0;        // letters that may be misread in a picture
    bool isContradicted = false;  // by the meaning beside it
    QString beside = {};          // its translation, if the text has one
};
/// By their base. Several words may be written alike.
using SaidTerms = QHash<QString, QList<SaidTerm>>;

/// Finds the dictionary words for the terms of a text.
class WordLookup : public QObject {
public:
    WordLookup(QueltaApiClient &api, const QString &language)
        : dictionary_(api), language_(language) {}

    /// Looks up many terms at once, each only the first time. Those without an answer stay unknown.
    Task<> lookUpTogether(QStringList terms);
    const Keyed<QList<DictionaryResult>> &together() const { return together_; }

    /// `doubtful` terms need an exact match. Throws if there was no response at all.
    Task<> find(QStringList terms, QStringList doubtful, SaidTerms said);
    /// The words for a term, such as the two of a compound. Without an entry if the dictionary
    /// doesn't have it.
    QList<ExtractedWord> wordsOf(const QString &term) const {
        return words_.value(term, {{.term = term}});
    }
    /// Number of terms whose lookup failed.
    int notChecked() const { return int(notChecked_.size()); }

private:
    Task<> lookUp(QStringList terms);
    Task<> processQueue();
    Task<> tryOtherForms(QStringList terms);
    Task<> tryHalves(QStringList terms);
    void settle(const QString &term, const QList<DictionaryResult> &entries);

    DictionaryRepository dictionary_;
    const QString language_;
    QStringList doubtful_;
    SaidTerms said_;
    QHash<QString, QList<ExtractedWord>> words_;
    Keyed<QList<DictionaryResult>> together_;          // found by exact match
    QHash<QString, QList<DictionaryResult>> entries_;  // cache of individual lookups
    QStringList queue_, notChecked_;
    std::exception_ptr failure_;
};
