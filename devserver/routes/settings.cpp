/*
 * Reads and changes the study settings and resets the learner's progress. The settings hold the
 * time at which a study day starts, so an update can shift which day it is now. `change` therefore
 * takes the day before and after its update, fits the deck of the new day to the session size, and
 * answers with the result of `settings`.
 */
#include "devserver/routes/routes.h"
#include "devserver/routes/study.h"

namespace dev {

static Response settings(Call &call) {
    return call.row(R"(
        select cardDirection, cardMixMode, exampleQuizEnabled as "exampleQuizEnabled?", exampleQuizRatio, followUpHours, jlptFilter,
               leechThreshold, maxReviewsPerDay, newCardOrder, newCardRatio, newMixMode, newPerDay,
               notificationEnabled as "notificationEnabled?", notificationHour, notificationMinute, priorityFilter, sessionSize, timeLimitSeconds,
               (select json_group_array(value) from json_each(wordbookIds)
                where value not in (select wordbookId from availableWordbooks where learnerId = :me)) as "unavailableWordbookIds[]", userId, wordbookIds as "wordbookIds[]", writingQuizEnabled as "writingQuizEnabled?", writingQuizRatio
        from settings where userId = :me)");
}

/// Null leaves a setting unchanged. A filter of 0 is removed.
static Response change(Call &call) {
    call.values["day"] = today(call);
    // Must run before the update, as it compares with the old start. Hours count first: with 8:30
    // stored, 8:15 is earlier and 9:00 isn't. If only the hour 7 is sent, the minute 30 is kept,
    // and 7:30 is earlier.
    const bool startsEarlier = call.has(R"(
        select 1 from settings where userId = :me and (coalesce(:notificationHour, notificationHour),
            coalesce(:notificationMinute, notificationMinute)) < (notificationHour, notificationMinute))");
    std::string changes;
    for (const std::string name :
        {"cardDirection", "cardMixMode", "exampleQuizEnabled", "exampleQuizRatio", "followUpHours",
            "jlptFilter", "leechThreshold", "maxReviewsPerDay", "newCardOrder", "newCardRatio",
            "newMixMode", "newPerDay", "notificationEnabled", "notificationHour",
            "notificationMinute", "priorityFilter", "sessionSize", "timeLimitSeconds",
            "wordbookIds", "writingQuizEnabled", "writingQuizRatio"})
        changes += name + " = coalesce(:" + name + ", " + name + "), ";
    // `userId = userId` changes nothing; it closes the list, in which each entry ends with a
    // comma.
    call.run("update settings set " + changes + "userId = userId where userId = :me");
    // Null already means unchanged, so a 0 is stored first and turned into null here.
    call.run(
        "update settings set jlptFilter = nullif(jlptFilter, 0), priorityFilter = "
        "nullif(priorityFilter, 0) where userId = :me");
    // an earlier start cuts the study day short; another one may have begun by it
    call.values["next"] = today(call);
    // Only lowers the goal: with a session size of 10, a goal of 20 becomes 10, while a goal of 5
    // stays.
    call.run(
        "update decks set goal = min(goal, (select sessionSize from settings where userId = :me)) "
        "where userId = :me and studyDate = :next");
    if (startsEarlier) call.run("insert or ignore into restDays values (:me, :day), (:me, :next)");
    return settings(call);
}

/// Deletes the learning progress. Words, wordbooks and settings stay.
static Response reset(Call &call) {
    // One statement serves for all of them, so a table added here needs a column `userId`.
    for (const std::string table : {"studiedTerms", "progress", "reviews", "practices", "restDays",
             "decks", "achievements", "mastered", "learntAgain", "studies"})
        call.run("delete from " + table + " where userId = :me");
    call.run("update accounts set studyResetAt = now() where id = :me");
    return 204;
}

std::vector<Route> settingsRoutes() {
    return {
        {"GET", "/v1/study/settings", settings},
        {"PATCH", "/v1/study/settings", change},
        {"POST", "/v1/study/reset", reset},
    };
}

}  // namespace dev
