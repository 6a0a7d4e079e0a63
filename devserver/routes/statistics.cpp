/*
 * Reports how much a learner has studied, by day and by state of the words, and records practice
 * and writing. Reviews are read from `history` and the other exercises from `practices`, both by
 * study day. `dailyStats` combines the two and takes its range from `first` and `today` in
 * `call.values`, so its callers must set both beforehand. The handler `history` counts reviews
 * alone and leaves out days without any.
 */
#include "devserver/routes/routes.h"
#include "devserver/routes/streak.h"
#include "devserver/routes/study.h"

namespace dev {

/// Daily statistics from `first` until today. There may be later days, if the learner has moved the
/// start of the day since.
static std::vector<Json> dailyStats(const Call &call) {
    // The days come from both tables, so a day with only practices appears too. Practices are
    // summed up for each day before the join: 3 practices joined directly with 5 reviews would
    // give 15 rows and wrong counts. A day without reviews gets nulls from the join, which `count`
    // skips, giving 0.
    return call.rows(R"(
        with days as (select studyDate from history where userId = :me union select studyDate from practices where userId = :me),
             practiced as (select studyDate, sum(kind = 'practice') as practiceCount, sum(kind = 'practice' and known) as practiceKnownCount,
                                  sum(kind = 'writing') as writingCount, sum(kind = 'writing' and known) as writingKnownCount
                           from practices where userId = :me group by studyDate)
        select count(iif(quality = 1, 1, null)) as againCount, count(iif(quality = 4, 1, null)) as easyCount,
               count(iif(quality = 3, 1, null)) as goodCount, count(iif(quality = 2, 1, null)) as hardCount,
               count(iif(mastered, 1, null)) as masteredInSessionCount,
               count(iif(isNew and quality = 1, 1, null)) as newAgainCount, count(iif(isNew, 1, null)) as newCount,
               coalesce(practiceCount, 0) as practiceCount, coalesce(practiceKnownCount, 0) as practiceKnownCount,
               count(iif(not isNew and quality = 1, 1, null)) as reviewAgainCount, count(iif(not isNew, 1, null)) as reviewCount,
               days.studyDate as statDate,
               coalesce(writingCount, 0) as writingCount, coalesce(writingKnownCount, 0) as writingKnownCount
        from days left join practiced using (studyDate) left join history r on r.userId = :me and r.studyDate = days.studyDate
        where days.studyDate between :first and :today group by days.studyDate order by days.studyDate desc)");
}

static Response recentStats(Call &call) {
    call.values["today"] = today(call);
    // The range includes today, hence the 1: the default of 30 gives '-29 days', such as 1 to 30
    // March, and 1 gives '0 days', today alone.
    call.values["first"] =
        call.row("select date(:today, (1 - coalesce(:days, 30)) || ' days') as first")["first"];
    return Json{{"stats", dailyStats(call)}};
}

static Response practice(Call &call, const char *kind) {
    call.values.update({{"kind", kind}, {"first", today(call)}, {"today", today(call)}});
    call.run("insert into practices values (:me, :first, :kind, coalesce(:known, 0))");
    // The row just inserted gives the day an entry even if nothing else was studied, so there is a
    // first element.
    return dailyStats(call).at(0);
}

// Ends inside the `where` clause, so that a query can add conditions and the grouping. Good and
// easy answers count as correct: qualities 1, 3, 3 and 4 give 3.
static const std::string daySummary = R"(
    select sum(quality = 1) as againCount, sum(quality >= 3) as correctCount, sum(quality = 4) as easyCount, sum(quality = 3) as goodCount,
           sum(quality = 2) as hardCount, sum(mastered) as masteredInSessionCount, sum(isNew) as newCount, sum(not isNew) as reviewCount, studyDate
    from history where userId = :me )";

static Response history(Call &call) {
    // `before` is exclusive, so the last day of one page can be passed to get the next. The limit
    // applies after grouping and thus counts days, not reviews.
    return Json{{"days", call.rows(daySummary + R"(
        and (:before is null or studyDate < :before) group by studyDate order by studyDate desc limit coalesce(:limit, 30))")}};
}

/// Of the words that are still being learnt.
static Response distribution(Call &call) {
    // A seen word without progress has no state in the join and counts as new. The outer
    // `coalesce` covers a learner with no words left to count, for whom `sum` gives null.
    return call.row(R"(
        select coalesce(sum(state = 1), 0) as learning, coalesce(sum(state = 0), 0) as new,
               coalesce(sum(state = 3), 0) as relearning, coalesce(sum(state = 2), 0) as review
        from (select coalesce(cardState, 0) as state from seen left join progress p on p.userId = learnerId and p.studyId = )" +
        studySql("seen.termId") + R"(
              where learnerId = :me and seen.termId not in (select termId from masteredTerms where userId = :me)))");
}

std::vector<Route> statisticsRoutes() {
    return {
        {"GET", "/v1/study/streak",
            [](Call &call) { return Json{{"streakDays", runOfDays(call, "true")}}; }},
        {"GET", "/v1/study/total-reviewed",
            [](Call &call) {
                return call.row("select count(*) as total from history where userId = :me");
            }},
        {"GET", "/v1/study/card-state-distribution", distribution},
        {"GET", "/v1/study/daily-stats", recentStats},
        {"POST", "/v1/study/daily-stats/practice",
            [](Call &call) { return practice(call, "practice"); }},
        {"POST", "/v1/study/daily-stats/writing",
            [](Call &call) { return practice(call, "writing"); }},
        {"GET", "/v1/study/history", history},
        {"GET", "/v1/study/history/{day}", [](Call &call) { return historyOf(call); }},
    };
}

}  // namespace dev
