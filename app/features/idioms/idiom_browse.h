#pragma once
#include "core/list_view_model.h"
#include "data/repositories/reference_repositories.h"

/// Idioms in a narrow sense, proverbs or four-character compounds.
namespace IdiomKind {
Q_NAMESPACE
QML_ELEMENT
enum Value { All, Kanyouku, Kotowaza, Yojijukugo };
Q_ENUM_NS(Value)
WIRE_NAMES(Value, "", "kanyouku", "kotowaza", "yojijukugo")
}  // namespace IdiomKind

struct IdiomBrowseState {
    VALUE(IdiomBrowseState)
    QML_VALUE_TYPE(idiomBrowseState)
    FIELD(int, kind) = IdiomKind::All;
    FIELD(QString, query);
};

/// All idioms, filtered by type and a search.
class IdiomBrowse : public PAGED_LIST(IdiomResponse) {
    VIEW_MODEL(IdiomBrowseState)
public:
    explicit IdiomBrowse(QueltaApiClient &api) : idioms_(api) {}
    Q_INVOKABLE void setKind(int kind) { show({.kind = kind, .query = state_.query}); }
    Q_INVOKABLE void search(const QString &text) {
        show({.kind = state_.kind, .query = text.trimmed()});
    }

private:
    void show(IdiomBrowseState next);
    Task<Page> ask(QString query, int limit, int offset);
    Task<Page> fetch(int offset, int wanted) override;
    int pageSize() const override { return 50; }
    IdiomRepository idioms_;
};
