#pragma once
#include "core/view_model.h"
#include "data/repositories/wordbook_repository.h"

struct WordbookOfferState {
    VALUE(WordbookOfferState)
    QML_VALUE_TYPE(wordbookOfferState)
    FIELD(QList<WordbookResponse>, wordbooks);
    FIELD(QStringList, subscribed);  // their IDs: a copy has the same name
};

/// The options of a `WordbookPickerField`: own wordbooks, and optionally subscribed ones.
class WordbookOffer : public ViewModel {
    VIEW_MODEL(WordbookOfferState)
public:
    explicit WordbookOffer(WordbookRepository &wordbooks, bool includeSubscribed = false);
    /// Empty if the wordbook isn't among the options.
    Q_INVOKABLE QString nameOf(const QString &id) const;

private:
    Task<> load(Run) override;
    WordbookRepository &wordbooks_;
    const bool includeSubscribed_;
};
