/*
 * Declares a paged list whose state holds the level and the trimmed query, while fetch() gets the
 * points and visible() words them for display.
 */
#pragma once
#include "core/list_view_model.h"
#include "data/repositories/reference_repositories.h"

class Texts;

struct GrammarLevelState {
    VALUE(GrammarLevelState)
    QML_VALUE_TYPE(grammarLevelState)
    FIELD(int, level) = 0;
    FIELD(QString, query);
};

/// The grammar points of a JLPT level, filtered by a search.
class GrammarLevel : public PAGED_LIST(GrammarListItemResponse) {
    VIEW_MODEL(GrammarLevelState)
public:
    GrammarLevel(QueltaApiClient &api, const Texts &texts, int level);
    Q_INVOKABLE void search(const QString &text);

private:
    Task<Page> fetch(int offset, int wanted) override;
    QList<GrammarListItemResponse> visible(
        const QList<GrammarListItemResponse> &loaded) const override;
    GrammarRepository grammar_;
    // Kept by reference, so the texts must outlive this list.
    const Texts &texts_;
};
