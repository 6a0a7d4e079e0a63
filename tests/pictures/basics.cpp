#include "scenes.h"

Scenes basicsScenes(DevServer &server) {
    const auto grammarPoint = QString::fromStdString(
        server.rows("select id from grammar where slug = 'te-kara'")[0]["id"]);
    const auto at = [](const QString &location) {
        return [=](Learner &learner) { open(learner, "/settings/basics/" + location); };
    };
    return {
        {"basics-strokes",
            [=](Learner &learner) {
                at("kana/katakana")(learner);
                learner.press("kana-cell-ヌ");
            }},
        {"basics-quiz-answered",
            [=](Learner &learner) {
                at("quiz/confusables")(learner);
                learner.press("quiz-choice-0");
            }},
        {"basics-romaji-quiz-wrong",
            [=](Learner &learner) {
                at("romaji-quiz")(learner);
                learner.type("romaji-quiz-field", "kakaka");
                learner.pressKey(Qt::Key_Return);
            }},
        {"basics-grammar-point", at("grammar/n5/" + grammarPoint)},
    };
}
