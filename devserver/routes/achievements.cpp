#include "devserver/routes/achievements.h"
#include "devserver/routes/routes.h"
#include "devserver/routes/streak.h"
#include "devserver/routes/study.h"

namespace dev {

/// Whether it is unlocked by now. After years of study, `isReached` takes long: it is asked only
/// until then.
static bool unlock(Call &call, const std::string &type, const std::function<bool()> &isReached) {
    call.values["type"] = type;
    if (call.has("select 1 from achievements where userId = :me and type = :type")) return true;
    if (!isReached()) return false;
    call.run("insert into achievements values (newId(), :me, :type, now())");
    return true;
}

static void unlockSteps(Call &call, const std::string &type, const std::vector<int> &steps,
    const std::function<int()> &reached) {
    for (const int step : steps)
        if (!unlock(call, type + std::to_string(step), [&] { return reached() >= step; })) break;
}

void unlockAchievements(Call &call) {
    const auto count = [&](const std::string &things) {
        return [&call, things]() -> int {
            return call.row("select count(*) as n from " + things + " where userId = :me")["n"];
        };
    };
    const auto run = [&](const std::string &condition) {
        return [&call, condition] { return runOfDays(call, condition); };
    };
    const std::string mastering = "sum(mastered and easyBefore = 1)",  // as `history` has it
        score =
            "(sum(case quality when 1 then 0 when 2 then 20 when 3 then 50 else 80 end) + 100 * " +
        mastering + ") / (count(*) + " + mastering + ")";
    // the badges for a whole quiz aren't given for its first cards, nor denied for words that were
    // deleted or mastered before they were asked
    const std::string terms = R"((select count(*) from json_each(d.terms) where
        exists (select 1 from accessibleWords where learnerId = :me and wordId = key)
        and (not exists (select 1 from masteredTerms where userId = :me and termId = value)
             or exists (select 1 from reviews where userId = :me and studyDate = d.studyDate and studyId = )" +
        studySql("value") + ")))",
                      deck = " from decks d where userId = :me and d.studyDate = r.studyDate)",
                      complete = "count(*) >= (select min(goal, " + terms + ")" + deck;
    // as many as the list of mastered words has, also if a wordbook was withdrawn
    const std::string mastered = R"((select distinct userId, termId from masteredTerms m where
        exists (select 1 from accessibleWords a where (a.learnerId, a.termId) = (m.userId, m.termId))))";
    unlockSteps(call, "words_", {50, 100, 250, 500, 1000, 2000, 5000}, count(mastered));
    unlockSteps(call, "reviews_", {500, 1000, 5000}, count("history"));
    unlockSteps(call, "streak_", {3, 7, 14, 30, 60, 100, 365}, run("true"));
    unlockSteps(call, "daily_goal_streak_", {7, 30}, run("count(*) >= (select goal" + deck));
    unlock(call, "first_quiz", run(complete));
    unlock(call, "perfect_session", run("count(*) >= 10 and min(quality) = 4 and " + complete));
    unlock(call, "accuracy_week_80",
        [&] { return runOfDays(call, score + " >= 80 and " + complete) >= 7; });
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
