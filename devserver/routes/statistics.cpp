#include "devserver/routes/routes.h"
#include "devserver/routes/study.h"
#include "devserver/routes/words.h"

namespace dev {

/// Daily statistics from `first` until today. There may be later days, if the learner has moved the
/// start of the day since.
static std::vector<Json> dailyStats(const Call &call) {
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
    call.values["first"] =
        call.row("select date(:today, (1 - coalesce(:days, 30)) || ' days') as first")["first"];
    return Json{{"stats", dailyStats(call)}};
}

static Response practice(Call &call, const char *kind) {
    call.values.update({{"kind", kind}, {"first", today(call)}, {"today", today(call)}});
    call.run("insert into practices values (:me, :first, :kind, coalesce(:known, 0))");
    return dailyStats(call).at(0);
}

/// When a word with the progress `p` was due on a past `day`: it may have been rated since.
static const std::string dueThen = "coalesce(" + studyDayOf(R"(iif(
        exists (select 1 from reviews r where (r.userId, r.studyId) = (p.userId, p.studyId) and studyDate > day), (
            select coalesce(r.nextReview, p.nextReview) from reviews r where (r.userId, r.studyId) = (p.userId, p.studyId) and studyDate <= day
            order by r.at desc limit 1), p.nextReview))") +
    ", '')";

/// Words are there to study from the day after they were added, or their wordbook was subscribed
/// to, since that may have been in the evening.
static const std::string sinceThen = "coalesce(" + studyDayOf(R"(iif(w.userId = :me, w.createdAt, (
        select min(max(b.createdAt, m.addedAt)) from subscriptions b join wordbookWords m using (wordbookId)
        where subscriberId = :me and m.wordId = w.id)))") +
    ", '')";

/// A day for which words were chosen is no rest day, unless none of them was due after all, as a
/// late rating may tell, the learner has mastered them that day, or they were taken away.
void noteRestDays(const Call &call) {
    Call one = call;
    one.values["today"] = today(call);
    if (!one.row("select 1 from accounts where id = :me and restJudgedUntil = :today").is_null())
        return;
    one.run(R"(
        insert or ignore into restDays
        with recursive days(day) as (
            select coalesce((select restJudgedUntil from accounts where id = :me), date(max(studyDate), '+1 day'))
            from reviews where userId = :me
            union all select date(day, '+1 day') from days where day < :today)
        select :me, day from days where not exists (select 1 )" +
        wordsInScope + "and " + sinceThen + " < day and " + dueThen + R"( <= day
                        and w.termId not in (select termId from masteredTerms where userId = :me and )" +
        studyDayOf("at") + R"( <= day))
        and not exists (select 1 from deckTerms d join settings using (userId) where userId = :me and studyDate = day
                        and exists (select 1 from accessibleWords where learnerId = :me and termId = d.termId)
                        and not exists (select 1 from progress p where p.userId = :me and p.studyId = )" +
        studyOf("d.termId") + " and " + dueThen + R"( > day)
                        and termId not in (select termId from masteredTerms where userId = :me and )" +
        studyDayOf("at") + " = day))");
    one.run("update accounts set restJudgedUntil = :today where id = :me");
}

int runOfDays(const Call &call, const std::string &condition) {
    Call one = call;
    one.values["today"] = today(call);
    return one.row(R"(
        with studied as (select studyDate from reviews r where userId = :me group by studyDate having )" +
        condition + R"(),
             days as (select studyDate from studied union select studyDate from restDays where userId = :me),
             runs as (select studyDate, julianday(studyDate) - row_number() over (order by studyDate) as run from days)
        select count(*) as days from runs join studied using (studyDate)
        where run = (select run from runs where studyDate >= date(:today, '-1 day') order by studyDate desc limit 1))")
        ["days"];
}

static const std::string daySummary = R"(
    select sum(quality = 1) as againCount, sum(quality >= 3) as correctCount, sum(quality = 4) as easyCount, sum(quality = 3) as goodCount,
           sum(quality = 2) as hardCount, sum(mastered) as masteredInSessionCount, sum(isNew) as newCount, sum(not isNew) as reviewCount, studyDate
    from history where userId = :me )";

static Response history(Call &call) {
    return Json{{"days", call.rows(daySummary + R"(
        and (:before is null or studyDate < :before) group by studyDate order by studyDate desc limit coalesce(:limit, 30))")}};
}

Json wordToKeep(const Call &call, const Json &wordId) {
    Json word = wordOf(call, wordId);
    if (word["userId"] == call.values["me"]) return {};
    Call one = call;
    one.values["wordId"] = wordId;
    word["meaning"] = one.row("select meaning from words where id = :wordId")["meaning"];
    return word;
}

Json ratedWord(const Call &call, const Json &review) {
    Call one = call;
    one.values["termId"] = review["termId"];
    const auto word = one.row("select wordId from seen where learnerId = :me and termId = :termId");
    if (!word.is_null()) return wordOf(call, word["wordId"]);
    Json withdrawn = review["word"];  // as it was, perhaps in the language of that time
    if (!withdrawn.is_null()) translate(call, withdrawn);
    return withdrawn;
}

Json historyOf(const Call &call) {
    Json cards = Json::array();
    int newCount = 0, mastered = 0;
    for (const auto &review :
        call.rows(
            R"(select cardType, quality, snapshot as "snapshot[]", termId, word as "word[]", isNew, mastered
                from history where userId = :me and studyDate = :day order by number)")) {
        newCount += review["isNew"].get<int>();
        mastered += review["mastered"].get<int>();
        const Json word = ratedWord(call, review);
        if (word.is_null()) continue;
        cards.push_back({{"cardType", review["cardType"]}, {"quality", review["quality"]},
            {"snapshot", review["snapshot"]}, {"word", word}});
    }
    return {{"cards", cards}, {"masteredInSessionCount", mastered}, {"newCount", newCount},
        {"studyDate", call.values["day"]}};
}

/// Of the words that are still being learnt.
static Response distribution(Call &call) {
    return call.row(R"(
        select coalesce(sum(state = 1), 0) as learning, coalesce(sum(state = 0), 0) as new,
               coalesce(sum(state = 3), 0) as relearning, coalesce(sum(state = 2), 0) as review
        from (select coalesce(cardState, 0) as state from seen left join progress p on p.userId = learnerId and p.studyId = )" +
        studyOf("seen.termId") + R"(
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
