#pragma once
#include "data/repositories/dictionary_repository.h"
#include "domain/scan/extracted_word.h"

/// Asks the dictionary which words the terms of a text are.
class WordLookup : public QObject {
public:
    WordLookup(QueltaApiClient &api, const QString &language)
        : dictionary_(api), language_(language) {}

    /// The doubtful ones are words only when the dictionary has exactly them. `said` is how the
    /// text uses its terms. Fails when nobody answered for any of them.
    Task<> look(QStringList terms, QStringList doubtful, QHash<QString, SegmentedTerm> said);
    /// The word that a term is, or two that it is made of. Without an entry the dictionary doesn't
    /// know it.
    QList<ExtractedWord> wordsOf(const QString &term) const {
        return words_.value(term, {{.term = term}});
    }
    /// For how many terms nobody answered.
    int notChecked() const { return int(notChecked_.size()); }

private:
    Task<QStringList> lookUpTogether(QStringList terms);
    Task<> lookUp(QStringList terms);
    Task<> workOffQueue();
    Task<> tryOtherForms(QStringList terms);
    Task<> tryHalves(QStringList terms);
    void settle(const QString &term, const QList<DictionaryResult> &entries);

    DictionaryRepository dictionary_;
    const QString language_;
    QStringList doubtful_;
    QHash<QString, SegmentedTerm> said_;
    QHash<QString, QList<ExtractedWord>> words_;
    QHash<QString, QList<DictionaryResult>> entries_;  // what single questions were answered
    QStringList queue_, notChecked_;
    std::exception_ptr failure_;
};
