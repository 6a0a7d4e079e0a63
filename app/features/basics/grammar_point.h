/*
 * Declares the model of a single grammar point, whose state holds the texts for one language,
 * while the response behind it keeps what the other languages need.
 */
#pragma once
#include "core/view_model.h"
#include "data/repositories/reference_repositories.h"

class Texts;

struct GrammarExample {
    VALUE(GrammarExample)
    QML_VALUE_TYPE(grammarExample)
    FIELD(QString, sentence);
    // Derived from the romaji of the example.
    FIELD(QString, reading);
    FIELD(QString, translation);
};

/// The texts of a grammar point in the current language.
struct GrammarPointState {
    VALUE(GrammarPointState)
    QML_VALUE_TYPE(grammarPointState)
    FIELD(QString, title);
    FIELD(QString, shortExplanation);
    FIELD(QString, formation);
    FIELD(QString, longExplanation);
    FIELD(QList<GrammarExample>, examples);
};

class GrammarPoint : public ViewModel {
    VIEW_MODEL(GrammarPointState)
public:
    GrammarPoint(QueltaApiClient &api, const Texts &texts, QString id);

private:
    Task<> load(Run) override;
    GrammarPointState worded() const;
    GrammarRepository grammar_;
    const Texts &texts_;
    const QString id_;
    // Kept after loading, so that worded() can build the state again.
    GrammarPointResponse point_;
};
