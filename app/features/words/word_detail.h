#pragma once
#include "core/convert.h"
#include "core/list_view_model.h"
#include "data/api/word.h"
#include "entry_content.h"
#include "features/words/form/word_draft.h"
#include "member_wordbooks.h"

class Session;
class WordListViewModel;

struct WordDetailState {
    VALUE(WordDetailState)
    QML_VALUE_TYPE(wordDetailState)
    FIELD(WordResponse, word) = {};
    FIELD(QString, createdOn);
    // not from a subscribed wordbook
    FIELD(bool, owned) = false;
    OPTIONAL(int, reviewCount);  // missing while loading
    // calendar days until the quiz asks it; missing for new words
    OPTIONAL(int, daysToReview);
    FIELD(bool, isDue) = false;
    FIELD(bool, leftOut) = false;    // it is due, but not in today's quiz
    FIELD(QString, previousWordId);  // neighbours in the list; empty at its ends
    FIELD(QString, nextWordId);
};

/// Whether word pages show reading and meaning. Shared by all of them.
class WordDetailShowInfo : public QObject {
    Q_OBJECT
    QML_ANONYMOUS
    Q_PROPERTY(bool on MEMBER on NOTIFY changed FINAL)
public:
    bool on = true;

signals:
    void changed();
};

/// A word with its progress, dictionary content and actions.
class WordDetail : public ViewModel {
    VIEW_MODEL(WordDetailState)
    Q_PROPERTY(WordDetailShowInfo *showInfo READ showInfo CONSTANT FINAL)
    Q_PROPERTY(EntryContent *content READ content CONSTANT FINAL)
    Q_PROPERTY(MemberWordbooks *wordbooks READ wordbooks CONSTANT FINAL)
    Q_PROPERTY(bool deleting READ deleting NOTIFY changed FINAL)
    // the word is known from the list, but not its progress
    Q_PROPERTY(bool progressFailed READ progressFailed NOTIFY changed FINAL)
    // context for the assistant
    Q_PROPERTY(QVariant handoff READ handoff NOTIFY changed FINAL)
public:
    /// `list` is the list of words that the learner came from.
    WordDetail(Session &session, const QString &id, WordListViewModel &list);
    WordDetailShowInfo *showInfo() { return &showInfo_; }
    EntryContent *content() { return &content_; }
    MemberWordbooks *wordbooks() { return &wordbooks_; }
    bool deleting() const { return deleting_; }
    bool progressFailed() const { return failure() && !state_.reviewCount; }
    QVariant handoff() const;

    /// Displays another word on the same page.
    Q_INVOKABLE void show(const QString &id);
    /// After a word was mastered, shows the next one that isn't.
    Q_INVOKABLE void toggleMastered() {
        if (!busy()) master(!state_.word.mastered).detach();
    }
    /// The word as form values.
    Q_INVOKABLE WordFormValues draft() const { return convert<WordFormValues>(state_.word); }
    Q_INVOKABLE void saveEdit(const WordFormValues &values, const WordFormValues &before) {
        if (!busy()) save(values, before).detach();
    }
    Q_INVOKABLE void remove() {
        if (!busy()) askAndRemove().detach();
    }
    Q_INVOKABLE void addToWordbook();
    /// Searches the list of all words for the tag, and returns to where the word was opened.
    Q_INVOKABLE void searchByTag(const QString &tag);

signals:
    void saved();

private:
    Task<> load(Run) override;
    struct NextReview {
        std::optional<int> days = {};
        bool isDue = false, leftOut = false;
    };
    Task<NextReview> nextReview(DateTime due);
    Task<> master(bool mastered);
    Task<> save(WordFormValues values, WordFormValues before);
    Task<> send(WordFormValues values, WordFormValues before);
    Task<> askAndRemove();
    struct Place {
        std::optional<WordResponse> word;
        QString previousId, nextId;  // empty at the ends of the list
    };
    QList<WordResponse> listed() const;
    Place placeInList() const;
    void preloadList();
    QString nextToMaster() const;
    void turnTo(QString id);
    void publishWord(const WordResponse &word, WordDetailState next);
    void updateNeighbours();
    void leave();
    void warn(std::exception_ptr failure, const QString &text);

    QList<WordFormValues> sent_;  // without an answer
    Session &session_;
    const Ui &ui_;
    const QPointer<WordListViewModel> list_;
    WordRepository &words_;
    WordDetailShowInfo &showInfo_;
    EntryContent content_;
    MemberWordbooks wordbooks_;
    QString id_;
    bool deleting_ = false, isMastering_ = false;
};
