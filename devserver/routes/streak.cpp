#include "devserver/routes/streak.h"
#include "devserver/routes/study.h"

namespace dev {

/// When a word with the progress `p` was due on a past `day`: it may have been rated since.
static const std::string dueThen = "coalesce(" + studyDaySql(R"(iif(
        exists (select 1 from reviews r where (r.userId, r.studyId) = (p.userId, p.studyId) and +studyDate > day), (  -- "+": found by the study
            select coalesce(r.nextReview, p.nextReview) from reviews r where (r.userId, r.studyId) = (p.userId, p.studyId) and +studyDate <= day
            order by r.at desc limit 1), p.nextReview))") +
    ", '')";

/// Words are there to study from the day after they were added, or their wordbook was subscribed
/// to, since that may have been in the evening.
static const std::string sinceThen = "coalesce(" + studyDaySql(R"(iif(w.userId = :me, w.createdAt, (
        select min(max(b.createdAt, m.addedAt)) from subscriptions b join wordbookWords m using (wordbookId)
        where subscriberId = :me and m.wordId = w.id)))") +
    ", '')";

/// A day for which words were chosen is no rest day, unless none of them was due after all, as a
/// late rating may tell, the learner has mastered them that day, or they were taken away.
void noteRestDays(const Call &call) {
    const Call one = call.with({{"today", today(call)}});
    if (one.has("select 1 from accounts where id = :me and restJudgedUntil = :today")) return;
    one.run(R"(
        insert or ignore into restDays
        with recursive days(day) as (
            select min(:today, coalesce((select restJudgedUntil from accounts where id = :me), date(max(studyDate), '+1 day')))
            from reviews where userId = :me
            union all select date(day, '+1 day') from days where day < :today)
        select :me, day from days where not exists (select 1 )" +
        wordsInScopeSql() + "and " + sinceThen + " < day and " + dueThen + R"( <= day
                        and not exists (select 1 from masteredTerms where userId = :me and termId = w.termId and )" +
        studyDaySql("at") + R"( <= day))
        and not exists (select 1 from deckTerms d join settings using (userId) where userId = :me and studyDate = day
                        and exists (select 1 from accessibleWords where learnerId = :me and termId = d.termId)
                        and not exists (select 1 from progress p where p.userId = :me and p.studyId = )" +
        studySql("d.termId") + " and " + dueThen + R"( > day)
                        and termId not in (select termId from masteredTerms where userId = :me and )" +
        studyDaySql("at") + " = day))");
    one.run("update accounts set restJudgedUntil = :today where id = :me");
}

int runOfDays(const Call &call, const std::string &condition) {
    const Call one = call.with({{"today", today(call)}});
    return one.row(R"(
        with studied as (select studyDate from reviews r where userId = :me group by studyDate having )" +
        condition + R"(),
             days as (select studyDate from studied union select studyDate from restDays where userId = :me),
             runs as (select studyDate, julianday(studyDate) - row_number() over (order by studyDate) as run from days)
        select count(*) as days from runs join studied using (studyDate)
        where run = (select run from runs where studyDate >= date(:today, '-1 day') order by studyDate desc limit 1))")
        ["days"];
}

}  // namespace dev
