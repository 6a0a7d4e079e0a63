/*
 * Serves the data around the AI assistant: consent, past quizzes, frequent mistakes, ratings of
 * its messages and reports about them. Quizzes aren't stored as such but put together from the
 * learner's ratings by study day. Consent and ratings have tables of their own, where a new entry
 * replaces the old one.
 */
#include "devserver/routes/reports.h"
#include "devserver/routes/routes.h"
#include "devserver/routes/study.h"
#include "devserver/routes/words.h"

namespace dev {

static Response acceptConsent(Call &call) {
    call.run("replace into aiConsents values (:me, :version, now())");
    return call.row(
        "select true as \"accepted?\", acceptedAt, version as currentVersion from aiConsents where "
        "userId = :me");
}

/// A quiz session contains all ratings of a study day.
static Response quizSession(Call &call) {
    // Serves two routes, one with a date and one with an ID. The ID is computed from learner and
    // day, so it is compared row by row. Any rating of the day will do, hence the limit of 1.
    const auto day = call.found(
        "select studyDate, idOf(userId, studyDate) as id from history where userId = :me "
        "and (studyDate = :date or idOf(userId, studyDate) = :id) limit 1");
    // With an ID, the day is known only after the query above, so it is set here for `historyOf`.
    call.values["day"] = day["studyDate"];
    return Json{{"detail", historyOf(call)}, {"id", day["id"]}};
}

static Response quizSessions(Call &call) {
    // Qualities 1 and 2 are incorrect: ratings of 1, 2 and 4 on a day give 2 of 3. `:before` is
    // exclusive, so the last date of a page can be passed on to get the next one.
    return Json{{"sessions", call.rows(R"(
        select idOf(userId, studyDate) as id, sum(quality <= 2) as incorrect, studyDate, count(*) as total
        from history where userId = :me and (:before is null or studyDate < :before)
        group by studyDate order by studyDate desc limit :limit)")}};
}

/// Only of words that the learner still has, since the assistant offers to practise them.
static Response mistakes(Call &call) {
    // `having` drops whatever was never answered incorrectly, as a sum of 0 is false. `termId`
    // settles ties, since paging by offset needs a fixed order to neither repeat nor skip words.
    auto rows = call.rows(R"(
        select incorrect, total, wordId from seen join (
            select sum(quality <= 2) as incorrect, count(*) as total, studyId from reviews
            where userId = :me group by studyId having sum(quality <= 2)) r on r.studyId = )" +
        studySql("seen.termId") + R"(
        where learnerId = :me order by incorrect desc, total, termId limit :limit + 1 offset :offset)");
    const size_t limit = std::stoul(call.text("limit"));
    Json next;
    if (rows.size() > limit) {
        rows.resize(limit);
        // With limit 10 and offset 20, an 11th row leads to offset 30. Without one, `next` stays
        // null and the list ends.
        next = std::stoul(call.text("offset")) + limit;
    }
    // Runs after the surplus row is dropped, so that only delivered rows need a lookup of their
    // word.
    for (auto &row : rows) {
        row["word"] = wordOf(call, row["wordId"]);
        row.erase("wordId");
    }
    return Json{{"mistakes", rows}, {"nextOffset", next}};
}

static Response rate(Call &call) {
    call.run("replace into aiRatings values (:me, :messageId, :rating)");
    return call.row(
        "select messageId, rating from aiRatings where userId = :me and messageId = :messageId");
}

// Contexts are sent back just as they came, and nothing of them is stored here.
std::vector<Route> assistantRoutes() {
    return {
        {"PUT", "/v1/ai/consent", acceptConsent},
        {"DELETE", "/v1/ai/consent",
            [](Call &call) {
                call.run("delete from aiConsents where userId = :me");
                return 204;
            }},
        {"POST", "/v1/ai/contexts", [](Call &call) { return call.request.json(); }},
        {"POST", "/v1/ai/quiz-sessions/by-date/{date}", quizSession},
        {"GET", "/v1/ai/quiz-sessions/{id}", quizSession},
        {"GET", "/v1/ai/quiz-sessions", quizSessions},
        {"GET", "/v1/ai/quiz-mistakes", mistakes},
        {"PUT", "/v1/ai/feedback/{messageId}", rate},
        {"DELETE", "/v1/ai/feedback/{messageId}",
            [](Call &call) {
                call.run("delete from aiRatings where userId = :me and messageId = :messageId");
                return 204;
            }},
        {"GET", "/v1/ai/feedback",
            [](Call &call) {
                return Json(
                    call.rows("select messageId, rating from aiRatings where userId = :me"));
            }},
        {"POST", "/v1/ai/reports",
            [](Call &call) {
                return report(call,
                    {.kind = "ai_response",
                        .detail = call.text("detail"),
                        .note = call.text("note")});
            }},
    };
}

}  // namespace dev
