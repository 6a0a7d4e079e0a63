#pragma once
#include "entry_content.h"
#include "member_wordbooks.h"
#include "word_draft.h"

class Session;
class WordsList;

struct WordDetailState {
    VALUE(WordDetailState)
    QML_VALUE_TYPE(wordDetailState)
    FIELD(WordResponse, word) = {};
    FIELD(QString, createdOn);
    // the learner's own, and not that of a wordbook somebody shares
    FIELD(bool, owned) = false;
    OPTIONAL(int, reviewCount);  // nothing until it has come
    // 0 or less when the quiz may ask it today; nothing for a word that was never studied
    OPTIONAL(int, daysToReview);
    FIELD(QString, previousWordId);  // in the list that the learner came from; empty where it ends
    FIELD(QString, nextWordId);
};

/// Whether the pages of all words show how they are read and what they mean.
class WordDetailShowInfo : public QObject {
    Q_OBJECT
    QML_ANONYMOUS
    Q_PROPERTY(bool on MEMBER on NOTIFY changed FINAL)
public:
    bool on = true;

signals:
    void changed();
};

/// One word: how it is studied, what the dictionary knows besides, and all that can be done with
/// it.
class WordDetail : public ViewModel {
    VIEW_MODEL(WordDetailState)
    Q_PROPERTY(WordDetailShowInfo *showInfo READ showInfo CONSTANT FINAL)
    Q_PROPERTY(EntryContent *content READ content CONSTANT FINAL)
    Q_PROPERTY(MemberWordbooks *wordbooks READ wordbooks CONSTANT FINAL)
    Q_PROPERTY(bool deleting READ deleting NOTIFY changed FINAL)
public:
    WordDetail(Session &session, const QString &id);
    WordDetailShowInfo *showInfo() { return &showInfo_; }
    EntryContent *content() { return &content_; }
    MemberWordbooks *wordbooks() { return &wordbooks_; }
    bool deleting() const { return deleting_; }

    /// Goes on to another word on the same page.
    Q_INVOKABLE void show(const QString &id);
    /// A word that is mastered makes room for the next one.
    Q_INVOKABLE void toggleMastered() {
        if (!busy()) master(id_, !state_.word.mastered).start();
    }
    /// The word as the form takes it.
    Q_INVOKABLE WordFormValues draft() const;
    Q_INVOKABLE void saveEdit(const WordFormValues &values, const WordFormValues &before) {
        if (!busy()) save(values, before).start();
    }
    Q_INVOKABLE void remove() {
        if (!busy()) askAndRemove().start();
    }
    Q_INVOKABLE void addToWordbook();
    /// Leads back to the list, which shows the words that bear the tag.
    Q_INVOKABLE void searchByTag(const QString &tag);
    /// What the assistant is asked about the word.
    Q_INVOKABLE QVariant question() const;

signals:
    void saved();

private:
    Task<> load(Run) override;
    Task<int> daysToReview(DateTime due);
    Task<> master(QString id, bool mastered);
    Task<> save(WordFormValues values, WordFormValues before);
    Task<> askAndRemove();
    void turnTo(QString id);
    void tell(const WordResponse &word, WordDetailState next);
    void lookAround();
    void leave();
    void warn(std::exception_ptr failure, const QString &text);

    Session &session_;
    const Ui &ui_;
    WordsList &list_;
    WordRepository &words_;
    WordDetailShowInfo &showInfo_;
    EntryContent content_;
    MemberWordbooks wordbooks_;
    QString id_;
    bool deleting_ = false;
};
