#pragma once
#include "core/list_view_model.h"
#include "data/repositories/wordbook_repository.h"

class Session;
struct Ui;

struct WordbookBrowseState {
    VALUE(WordbookBrowseState)
    QML_VALUE_TYPE(wordbookBrowseState)
    FIELD(QString, scope) = "user";  // what other learners share, or the service: "system"
    // or "newest", "name"; those of the service have an order of their own
    FIELD(QString, sort) = "importCount";
    FIELD(QString, query);
    // the identifiers of those that the learner subscribes to
    FIELD(QStringList, subscribed);
};

/// The wordbooks that others share.
class WordbookBrowse : public PAGED_LIST(SharedWordbookResponse) {
    VIEW_MODEL(WordbookBrowseState)
public:
    explicit WordbookBrowse(Session &session);
    Q_INVOKABLE void setScope(const QString &scope) {
        show([&](auto &next) { next.scope = scope; });
    }
    Q_INVOKABLE void setSort(const QString &sort) {
        show([&](auto &next) { next.sort = sort; });
    }
    Q_INVOKABLE void search(const QString &text) {
        show([&](auto &next) { next.query = text.trimmed(); });
    }
    Q_INVOKABLE void open(const SharedWordbookResponse &wordbook);

private:
    void show(auto edit) {
        change(edit);
        arrange();
    }
    void mark(const QString &id, bool subscribed);
    void dropOwner(const QString &userId);
    Task<Page> fetch(int offset, int wanted) override;
    QList<SharedWordbookResponse> visible(
        const QList<SharedWordbookResponse> &loaded) const override;

    WordbookRepository &wordbooks_;
    const Ui &ui_;
    const QString userId_;
};
