#include "scenes.h"

/// A word with several reviews that isn't mastered.
static QString wordBeingLearned(DevServer &server) {
    const auto found = server.rows(
        "update words set tags = '[\"JLPT\"]' where term = '約束' and termId in (select studyId "
        "from progress) returning id");
    return "/words/" + QString::fromStdString(found[0]["id"]);
}

Scenes wordScenes(DevServer &server) {
    const auto word = [&server](const QString &doing) {
        return [=, &server](Learner &learner) {
            open(learner, wordBeingLearned(server));
            if (!doing.isEmpty()) learner.press(doing);
        };
    };
    return {
        {"word", word({})},
        {"word-being-changed", word("word-edit-button")},
        {"word-into-wordbooks", word("word-detail-add-wordbook-button")},
        {"adding-a-word-found",
            [](Learner &learner) {
                learner.app->router.go("/words");
                learner.app->router.push("/words/create?q=" + QUrl::toPercentEncoding("こうえん"));
                learner.sees("word-search-result-4");
            }},
        {"adding-a-word-chosen",
            [](Learner &learner) {
                learner.app->router.go("/words");
                learner.app->router.push("/words/create?q=" + QUrl::toPercentEncoding("後援"));
                learner.press("word-search-result-0");
            }},
        {"adding-a-word-missing",
            [](Learner &learner) {
                learner.app->router.go("/words");
                learner.app->router.push("/words/create?q=" + QUrl::toPercentEncoding("ぬぬぬ"));
                learner.sees("word-search-no-results");
            }},
        {"adding-a-word-by-hand",
            [](Learner &learner) {
                learner.app->router.go("/words");
                learner.app->router.push("/words/create");
                learner.press("word-search-handwriting");
            }},
        {"choosing-wordbooks",
            [](Learner &learner) {
                learner.app->router.go("/words");
                learner.app->router.push("/words/create");
                learner.press("wordbook-picker-field");
            }},
    };
}
