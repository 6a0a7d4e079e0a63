#include "features/progress/quiz_stats.h"
#include "scenes.h"
#include "session.h"

/// Moves the mouse over an item, from 0 to 1 of its width.
static void pointAt(Learner &learner, const QString &key, qreal across) {
    learner.sees(key);
    learner.window.grabWindow();
    const QQuickItem &item = *learner.find(key);
    QTest::mouseMove(
        &learner.window, item.mapToScene({item.width() * across, item.height() / 2}).toPoint());
}

static void scrollToEnd(Learner &learner, const QString &key) {
    learner.sees(key);
    learner.window.grabWindow();
    QQuickItem *view = learner.find(key);
    while (!view->inherits("QQuickFlickable")) view = view->parentItem();
    view->setProperty("contentY", view->property("contentHeight").toReal() - view->height());
}

Scenes progressScenes(DevServer &server) {
    /// The statistics page with these days.
    const auto statistics = [&server](const std::string &days) {
        return [&server, days](Learner &learner) {
            server.injectFault({.path = "/v1/study/daily-stats",
                .status = 200,
                .body = R"({"stats": [)" + days + "]}"});
            learner.app->session->service<QuizStats>().reload();
            open(learner, "/settings/quiz-stats");
            if (!waitUntil(
                    [&] { return !learner.app->session->service<QuizStats>().isBeingReplaced(); }))
                qWarning("The statistics still load");
            server.clearFaults();
        };
    };
    /// The latest day with a missed card of this type.
    const auto replay = [&server](const std::string &cardType) {
        return [&server, cardType](Learner &learner) {
            const auto found = server.rows(
                "select studyDate, rowid as id from reviews where cardType = :type and quality < 3 "
                "order by studyDate desc, rowid limit 1",
                {{"type", cardType}})[0];
            const auto before = server
                                    .rows(
                                        "select count(*) as n from reviews where studyDate = "
                                        ":studyDate and rowid < :id",
                                        found)[0]["n"]
                                    .get<int>();
            open(learner, "/settings/quiz-history/" + QString::fromStdString(found["studyDate"]));
            for (int i = 0; i < before; ++i) learner.press("word-next-button");
            learner.press("word-detail-eye-toggle");
        };
    };
    /// Practises the missed cards up to the first of this type, or to the end.
    const auto practise = [replay](const std::string &cardType, const QString &last) {
        return [=](Learner &learner) {
            replay(cardType)(learner);
            learner.press("quiz-history-go-to-report");
            learner.press("quiz-history-practice-start");
            while (!learner.find("quiz-history-practice-complete")) {
                QString answer = "quiz-history-practice-reveal";
                for (const char *key : {"quiz-history-practice-choice-0", "quiz-writing-dont-know"})
                    if (learner.find(key)) answer = key;
                learner.press(answer);
                if (answer == last) return;
                learner.press("quiz-history-practice-next");
            }
            learner.sees("quiz-history-practice-close");
        };
    };
    return {
        {"progress-statistics-tip",
            [](Learner &learner) {
                open(learner, "/settings/quiz-stats");
                pointAt(learner, "quiz-stats-activity", 0.55);
            }},
        {"progress-statistics-end",
            [](Learner &learner) {
                open(learner, "/settings/quiz-stats");
                scrollToEnd(learner, "quiz-stats-trend");
            }},
        {"progress-statistics-one-day",
            statistics(
                R"({"againCount": 3, "easyCount": 2, "goodCount": 9, "hardCount": 4, "masteredInSessionCount": 0, "newAgainCount": 0, "newCount": 12,
             "practiceCount": 0, "practiceKnownCount": 0, "reviewAgainCount": 0, "reviewCount": 6, "statDate": "2026-12-09", "writingCount": 0, "writingKnownCount": 0})")},
        {"progress-statistics-no-day", statistics("")},
        {"progress-replay-word", replay("word")},
        {"progress-replay-example", replay("example")},
        {"progress-replay-writing", replay("writing")},
        {"progress-report",
            [replay](Learner &learner) {
                replay("word")(learner);
                learner.press("quiz-history-go-to-report");
            }},
        {"progress-practice-word", practise("word", "quiz-history-practice-reveal")},
        {"progress-practice-example", practise("example", "quiz-history-practice-choice-0")},
        {"progress-practice-writing", practise("writing", "quiz-writing-dont-know")},
        {"progress-practice-done", practise("example", {})},
    };
}
