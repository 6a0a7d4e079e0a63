#pragma once
#include "ui/cards/word_list_view_model.h"
#include "wordbook_form.h"

class Session;

struct WordbookDetailState {
    VALUE(WordbookDetailState)
    QML_VALUE_TYPE(wordbookDetailState)
    FIELD(WordbookResponse, wordbook);
    FIELD(bool, owned) = false;
};

/// A wordbook with its words. They are loaded page by page, but all at once for a search and the
/// alphabetical order.
class WordbookDetail : public WordListViewModel {
    VIEW_MODEL(WordbookDetailState)
    Q_PROPERTY(QVariant activeCount READ activeCount NOTIFY changed FINAL)
    Q_PROPERTY(QVariant masteredCount READ masteredCount NOTIFY changed FINAL)
    Q_PROPERTY(QVariant handoff READ handoff NOTIFY changed FINAL)
    Q_PROPERTY(WordbookForm *form READ form CONSTANT FINAL)
    Q_PROPERTY(bool editing READ editing NOTIFY editingChanged FINAL)
public:
    /// `known` is displayed until the wordbook has loaded.
    WordbookDetail(Session &session, const QString &id, const WordbookResponse &known = {});
    QVariant activeCount() const { return countOf(false); }
    QVariant masteredCount() const { return countOf(true); }
    /// The wordbook as context for the assistant, or `null` while loading.
    QVariant handoff() const;
    /// The form for editing the wordbook, while `editing`.
    WordbookForm *form() { return &form_; }
    bool editing() const { return editing_; }

    /// Requests the number of mastered words.
    Q_INVOKABLE void count();
    Q_INVOKABLE void setScope(int scope) {
        choose([&](auto &next) { next.scope = scope; });
    }
    Q_INVOKABLE void edit() { openForm().detach(); }
    Q_INVOKABLE void stopEditing() {
        editing_ = false;
        emit editingChanged();
    }
    Q_INVOKABLE void unsubscribe() {
        if (!busy()) endSubscription().detach();
    }

signals:
    void editingChanged();

private:
    void showLearning();
    void leave();
    Task<> showOffer();
    Task<> openForm();
    Task<> endSubscription();
    void publishWordbook(const WordbookResponse &wordbook);
    void choose(const std::function<void(WordListOptions &next)> &edit) override {
        edit(options_);
        emit changed();
        rearrange();
    }
    /// Only all words tell how many are mastered, whether something is found, and what
    /// comes first in the alphabet.
    bool needsAll() const override {
        return counting_ || !options_.query.isEmpty() || options_.sort == WordSort::Alphabetical;
    }
    /// `null` if unknown.
    QVariant countOf(bool mastered) const;
    Task<Page> fetch(int offset, int wanted) override;
    QList<WordResponse> visible(const QList<WordResponse> &loaded) const override;

    const QString id_, userId_;
    WordbookRepository &wordbooks_;
    const Ui &ui_;
    WordbookForm form_;
    bool editing_ = false, counting_ = false;
};
