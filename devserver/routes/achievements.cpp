#include "devserver/routes/routes.h"
#include "devserver/routes/study.h"

namespace dev {

static void unlock(Call &call, const std::string &type, bool reached) {
    call.values["type"] = type;
    if (reached) call.run("insert or ignore into achievements values (newId(), :me, :type, now())");
}

static void unlockSteps(
    Call &call, const std::string &type, int reached, const std::vector<int> &steps) {
    for (const int step : steps) unlock(call, type + std::to_string(step), reached >= step);
}

void unlockAchievements(Call &call) {
    const int mastered = call.row("select count(*) as n from mastered where userId = :me")["n"];
    const int reviews = call.row("select count(*) as n from history where userId = :me")["n"];
    const std::string score =
        "sum(case quality when 1 then 0 when 2 then 20 when 3 then 50 else 80 end + 100 * "
        "mastered) / sum(1 + mastered)";
    // the badges for a whole quiz aren't given for its first cards, nor denied for words that were
    // deleted or mastered before they were asked
    const std::string terms = R"((select count(*) from json_each(d.terms) where
        exists (select 1 from accessibleWords where learnerId = :me and wordId = key)
        and (value not in (select termId from mastered where userId = :me)
             or value in (select termId from reviews where userId = :me and studyDate = d.studyDate))))",
                      deck = " from decks d where userId = :me and d.studyDate = r.studyDate)",
                      complete = "count(*) >= (select min(goal, " + terms + ")" + deck;
    unlock(call, "first_quiz", runOfDays(call, complete) > 0);
    unlockSteps(call, "words_", mastered, {50, 100, 250, 500, 1000, 2000, 5000});
    unlockSteps(call, "streak_", runOfDays(call, "true"), {3, 7, 14, 30, 60, 100, 365});
    unlockSteps(call, "reviews_", reviews, {500, 1000, 5000});
    unlock(call, "perfect_session",
        runOfDays(call, "count(*) >= 10 and min(quality) = 4 and " + complete) > 0);
    unlock(call, "accuracy_week_80", runOfDays(call, score + " >= 80 and " + complete) >= 7);
    unlockSteps(
        call, "daily_goal_streak_", runOfDays(call, "count(*) >= (select goal" + deck), {7, 30});
}

std::vector<Route> achievementRoutes() {
    return {
        {"GET", "/v1/study/achievements",
            [](Call &call) {
                unlockAchievements(call);  // the last words of a quiz may have been deleted
                return Json{{"achievements",
                    call.rows("select id, type, unlockedAt from achievements where userId = :me "
                              "order by unlockedAt")}};
            }},
    };
}

}  // namespace dev
