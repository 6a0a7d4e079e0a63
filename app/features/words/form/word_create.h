#pragma once
#include "word_draft.h"
#include "wordbook_offer.h"

class WordRepository;

/// Creates a word and adds it to wordbooks.
class WordCreate : public ViewModel {
    QML_CREATED_IN_CPP
    Q_PROPERTY(DictionarySearch *search READ search CONSTANT FINAL)
    Q_PROPERTY(WordbookOffer *wordbooks READ wordbooks CONSTANT FINAL)
    Q_PROPERTY(QStringList suggestedWordbookIds MEMBER suggested_ NOTIFY changed FINAL)
public:
    /// Suggests the first own one of these wordbooks, for example of those that the quiz is limited
    /// to.
    WordCreate(Session &session, SttService &speech, const QString &firstQuery,
        const QStringList &wordbookIds = {});
    DictionarySearch *search() { return &search_; }
    WordbookOffer *wordbooks() { return &wordbooks_; }
    /// `stay` keeps the form open for another word.
    Q_INVOKABLE void submit(const WordFormValues &word, const QStringList &wordbookIds, bool stay);

signals:
    /// The word was saved and the form stays open.
    void readyForNext();

private:
    Task<> suggest(QStringList wordbookIds);
    Task<> add(WordFormValues word, QStringList wordbookIds, bool stay);

    const Ui &ui_;
    WordRepository &wordRepository_;
    WordbookRepository &wordbookRepository_;
    DictionarySearch search_;
    WordbookOffer wordbooks_;
    QStringList suggested_;
};
