#pragma once
#include "core/list_view_model.h"
#include "data/repositories/reference_repositories.h"

struct IdiomBrowserState {
    VALUE(IdiomBrowserState)
    QML_VALUE_TYPE(idiomBrowserState)
    FIELD(QString, kind);  // "kanyouku", "kotowaza", "yojijukugo", or empty for all
    FIELD(QString, query);
};

/// All idioms, filtered by type and a search.
class IdiomBrowser : public PAGED_LIST(IdiomResponse) {
    VIEW_MODEL(IdiomBrowserState)
public:
    explicit IdiomBrowser(QueltaApiClient &api) : idioms_(api) {}
    Q_INVOKABLE void setKind(const QString &kind) { ask({.kind = kind, .query = state_.query}); }
    Q_INVOKABLE void search(const QString &text) {
        ask({.kind = state_.kind, .query = text.trimmed()});
    }

private:
    void ask(IdiomBrowserState next);
    Task<Page> fetch(int offset, int wanted) override;
    IdiomRepository idioms_;
};
