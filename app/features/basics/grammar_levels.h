/*
 * Loads how many grammar points each level has, into a list that is indexed by the level itself.
 */
#pragma once
#include "core/view_model.h"
#include "data/repositories/reference_repositories.h"

struct GrammarLevelsState {
    VALUE(GrammarLevelsState)
    QML_VALUE_TYPE(grammarLevelsState)
    FIELD(QList<int>, counts);  // number of grammar points, indexed by level
};

/// The JLPT levels of the grammar library.
class GrammarLevels : public ViewModel {
    VIEW_MODEL(GrammarLevelsState)
public:
    explicit GrammarLevels(QueltaApiClient &api) : grammar_(api) {}

private:
    Task<> load(Run) override {
        const auto levels = (co_await grammar_.levels()).levels;
        // Six entries give level 5 the index 5. Index 0 is unused, and a level that the response
        // lacks keeps 0.
        GrammarLevelsState next{.counts = QList<int>(6)};
        for (const auto &[count, level] : levels)
            if (level >= 1 && level <= 5) next.counts[level] = count;
        publish(next);
    }
    GrammarRepository grammar_;
};
