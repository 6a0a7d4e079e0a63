#pragma once
#include "core/list_view_model.h"
#include "data/repositories/wordbook_repository.h"
#include "wordbook_order.h"

class Session;
struct Ui;

/// What other learners share, or the wordbooks of the service.
namespace WordbookBrowseScope {
Q_NAMESPACE
QML_ELEMENT
enum Value { User, System };
Q_ENUM_NS(Value)
}  // namespace WordbookBrowseScope

struct WordbookBrowseState {
    VALUE(WordbookBrowseState)
    QML_VALUE_TYPE(wordbookBrowseState)
    FIELD(int, scope) = WordbookBrowseScope::User;
    // those of the service have an order of their own
    FIELD(int, sort) = SortOrder::ImportCount;
    FIELD(QString, query);
    // IDs of subscribed wordbooks
    FIELD(QStringList, subscribed);
};

/// Browses shared wordbooks.
class WordbookBrowse : public PAGED_LIST(SharedWordbookResponse) {
    VIEW_MODEL(WordbookBrowseState)
public:
    explicit WordbookBrowse(Session &session);
    Q_INVOKABLE void setScope(int scope) {
        show([&](auto &next) { next.scope = scope; });
    }
    Q_INVOKABLE void setSort(int sort) {
        show([&](auto &next) { next.sort = sort; });
    }
    Q_INVOKABLE void search(const QString &text) {
        show([&](auto &next) { next.query = text.trimmed(); });
    }
    Q_INVOKABLE void open(const SharedWordbookResponse &wordbook);

private:
    void show(auto edit) {
        change(edit);
        rearrange();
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
