#pragma once
#include "core/view_model.h"
#include "data/repositories/wordbook_repository.h"

struct WordbookOfferState {
    VALUE(WordbookOfferState)
    QML_VALUE_TYPE(wordbookOfferState)
    FIELD(QList<WordbookResponse>, wordbooks);
};

/// The wordbooks among which a `WordbookPickerField` lets the learner choose: their own, and those
/// they subscribe to if wanted.
class WordbookOffer : public ViewModel {
    VIEW_MODEL(WordbookOfferState)
public:
    explicit WordbookOffer(WordbookRepository &wordbooks, bool includeSubscribed = false);
    /// Nothing when the wordbook is not among them.
    Q_INVOKABLE QString nameOf(const QString &id) const;

private:
    Task<> load(Run) override;
    WordbookRepository &wordbooks_;
    const bool includeSubscribed_;
};
