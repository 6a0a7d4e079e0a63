/*
 * Counts the days on which a learner starts the application, derives from them which survey is
 * due, and stores the answers.
 */
#include "devserver/routes/reports.h"
#include "devserver/routes/routes.h"

namespace dev {

/// The application requests this at every start, so the days of these requests are the active days.
static Response status(Call &call) {
    // Further starts on the same day are ignored. Inserting before counting includes today.
    call.run("insert or ignore into activeDays values (:me, date(now()))");
    const int days = call.row("select count(*) as days from activeDays where userId = :me")["days"];
    Json answered = Json::array(), due;
    for (const auto &survey :
        call.rows("select milestone from surveys where userId = :me order by milestone"))
        answered.push_back(survey["milestone"]);
    // The last milestone reached decides alone: on day 8 with 7 answered, nothing is due even if 3
    // never was.
    for (const int milestone : {3, 7, 30})
        if (days >= milestone)
            due = std::find(answered.begin(), answered.end(), milestone) == answered.end()
                ? Json(milestone)
                : Json();
    return Json{{"activeDays", days}, {"answered", answered}, {"due", due}};
}

static Response submit(Call &call) {
    auto answers = call.request.json();
    // The milestone of the path replaces any in the body, as a number.
    answers["milestone"] = std::stoi(call.text("milestone"));
    call.values["answers"] = answers;
    call.run("replace into surveys values (:me, :milestone, :answers)");
    report(
        call, {.kind = "survey", .detail = call.text("milestone"), .note = call.text("comment")});
    return answers;
}

std::vector<Route> surveyRoutes() {
    return {
        {"GET", "/v1/survey", status},
        {"PUT", "/v1/survey/{milestone}", submit},
    };
}

}  // namespace dev
