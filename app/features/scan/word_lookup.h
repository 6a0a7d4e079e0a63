#pragma once
#include "data/repositories/dictionary_repository.h"
#include "domain/scan/extracted_word.h"

/// Finds the dictionary words for the terms of a text.
class WordLookup : public QObject {
public:
    WordLookup(QueltaApiClient &api, const QString &language)
        : dictionary_(api), language_(language) {}

    /// `doubtful` terms need an exact match. `said` has the part of speech and reading in the text.
    /// Throws if there was no response at all.
    Task<> find(QStringList terms, QStringList doubtful, QHash<QString, SegmentedTerm> said);
    /// The word for a term, or two for a compound. Without an entry if the dictionary doesn't have
    /// it.
    QList<ExtractedWord> wordsOf(const QString &term) const {
        return words_.value(term, {{.term = term}});
    }
    /// Number of terms whose lookup failed.
    int notChecked() const { return int(notChecked_.size()); }

private:
    Task<QStringList> lookUpTogether(QStringList terms);
    Task<> lookUp(QStringList terms);
    Task<> processQueue();
    Task<> tryOtherForms(QStringList terms);
    Task<> tryHalves(QStringList terms);
    void settle(const QString &term, const QList<DictionaryResult> &entries);

    DictionaryRepository dictionary_;
    const QString language_;
    QStringList doubtful_;
    QHash<QString, SegmentedTerm> said_;
    QHash<QString, QList<ExtractedWord>> words_;
    QHash<QString, QList<DictionaryResult>> entries_;  // cache of individual lookups
    QStringList queue_, notChecked_;
    std::exception_ptr failure_;
};
