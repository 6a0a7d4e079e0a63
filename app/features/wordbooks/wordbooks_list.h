#pragma once
#include "core/list_view_model.h"
#include "data/repositories/wordbook_repository.h"
#include "wordbook_order.h"

class Session;

namespace WordbookSegment {
Q_NAMESPACE
QML_ELEMENT
enum Value { Owned, Subscribed };
Q_ENUM_NS(Value)
}  // namespace WordbookSegment

struct WordbooksListState {
    VALUE(WordbooksListState)
    QML_VALUE_TYPE(wordbooksListState)
    FIELD(int, segment) = WordbookSegment::Owned;
    FIELD(int, sort) = SortOrder::Newest;
    FIELD(QString, query);
};

/// The learner's own and subscribed wordbooks.
class WordbooksList : public PAGED_LIST(WordbookResponse) {
    VIEW_MODEL(WordbooksListState)
public:
    explicit WordbooksList(Session &session);
    Q_INVOKABLE void setSegment(int segment) {
        show([&](auto &next) { next.segment = segment; });
    }
    Q_INVOKABLE void setSort(int sort) {
        show([&](auto &next) { next.sort = sort; });
    }
    Q_INVOKABLE void search(const QString &text) {
        show([&](auto &next) { next.query = text.trimmed(); });
    }

private:
    void show(auto edit) {
        change(edit);
        rearrange();
    }
    Task<Page> fetch(int offset, int wanted) override;
    QList<WordbookResponse> visible(const QList<WordbookResponse> &loaded) const override;

    WordbookRepository &wordbooks_;
    const QString userId_;
};
