#include "devserver/routes/routes.h"
#include "devserver/routes/study.h"
#include "devserver/routes/words.h"

namespace dev {

/// What the rated word may stand for: an open quiz, perhaps that of an earlier day, still asks a
/// word as it was before its owner corrected it.
static const std::string askedTerms = R"((
    select termId, 0 as isPresent from deckTerms where userId = :me and wordId = :wordId
    and studyDate = (select max(studyDate) from decks where userId = :me and studyDate <= :studyDate)
    union all select termId, 1 from wordTerms where wordId = :wordId))";

/// When this rating was given: its schedule counts from there, in days or, for words that are being
/// learnt, in minutes.
static const std::string given = R"(
    julianday(:nextReview) - :scheduledDays - case :cardState
        when 1 then iif(:learningSteps > 0, 10, iif(:quality = 2, 5.5, 1))
        when 3 then iif(:quality = 2, 15, 10) else 0 end / 1440.0)";

/// Stores the schedule computed by the client. `counted` is 1 for a new rating and 0 for a
/// correction.
static void schedule(Call &call, int counted) {
    call.values["counted"] = counted;
    call.run(R"(
        replace into progress
        select coalesce(p.id, newId()), :me, r.termId, :cardState, iif(:quality = 4, easyBefore + 1, 0), :difficulty, :easeFactor, :elapsedDays,
               :intervalDays, :lapses, at, :learningSteps, strftime('%Y-%m-%dT%H:%M:%fZ', :nextReview), coalesce(reviewCount, 0) + :counted,
               :scheduledDays, :stability
        from reviews r left join progress p on p.userId = :me and p.termId = )" +
        studiedTerm("r.termId") + R"( where r.userId = :me and reviewId = :reviewId)");
}

/// Two consecutive Easy ratings mark a word as mastered.
static void master(Call &call) {
    call.run(
        "update reviews set mastered = quality = 4 and easyBefore >= 1 where userId = :me and "
        "reviewId = :reviewId");
    call.run(
        "insert or ignore into mastered select userId, termId, now() from reviews where "
        "userId = :me and reviewId = :reviewId and mastered");
    unlockAchievements(call);
}

static Json recorded(const Call &call) {
    const auto review =
        call.row(R"(select mastered as "autoMastered?", reviewId, revision, termId from history
                                    where userId = :me and reviewId = :reviewId)");
    if (review.is_null()) return {};
    return {{"autoMastered", review["autoMastered"]},
        {"progress", progressOf(call, call.values["wordId"], review["termId"])},
        {"reviewId", review["reviewId"]}, {"revision", review["revision"]}};
}

/// Whether this rating was given before one of these events, and arrives late. The application
/// tolerates that clocks differ by 5 minutes.
static bool isBefore(const Call &call, const std::string &events) {
    return !call.row("select 1 from " + events + " and julianday(at, '-5 minutes') > " + given)
                .is_null();
}

/// Whether the word was rated on another device since.
static bool isOutdated(const Call &call) {
    return isBefore(call, R"(
        reviews where userId = :me and reviewId <> :reviewId
        and termId = (select termId from reviews where userId = :me and reviewId = :reviewId))");
}

/// The schedule stays that of the newer rating, but this one may have been the word's first.
static void countLate(Call &call) {
    call.values["termId"] = call.row(
        "select termId from reviews where userId = :me and reviewId = :reviewId")["termId"];
    call.run(
        "update progress set reviewCount = reviewCount + 1 where userId = :me and termId = "
        ":termId");
    call.run(R"(
        update reviews set isNew = at = first
        from (select min(at) as first, max(isNew) as anyNew from reviews where userId = :me and termId = :termId)
        where userId = :me and termId = :termId and anyNew)");
}

/// A rating that arrives late changes what was due on the days after it, up to today.
static void judgeDaysAfterAgain(const Call &call) {
    call.run(
        "update accounts set restJudgedUntil = min(restJudgedUntil, coalesce(:studyDate, :today)) "
        "where id = :me");
}

/// A word of a quiz whose owner has deleted it since, or doesn't share it at the moment. A quiz may
/// be finished on the next day.
static Json withdrawnWord(const Call &call) {
    return call.found(R"(
        select wordId, d.termId from deckTerms d join wordTerms w using (wordId)
        where d.userId = :me and w.userId is not :me and wordId = :wordId order by studyDate desc)");
}

/// Somebody else's word as the quiz has asked it.
static Json askedWord(const Call &call) {
    return call.row(R"(
        select value as "word[]" from decks, json_each(words) where userId = :me and value ->> 'id' = :wordId
        order by studyDate desc)")["word"];
}

/// Idempotent, since a rating is sent again if the response was lost. A card counts once a day: if
/// another device has rated it at the same moment, the response is that rating.
static Response review(Call &call) {
    if (call.text("reviewId").empty())
        call.values["reviewId"] = call.row("select newId() as id")["id"];
    if (const auto before = recorded(call); !before.is_null()) return before;
    if (isBefore(call, "(select id, studyResetAt as at from accounts) where id = :me"))
        throw HttpError{409, "STUDY_RESET", "The study data were reset since."};
    call.values["today"] = today(call);
    const Json seen = call.row("select wordId, termId from seen join " + askedTerms +
        " using (termId) where learnerId = :me order by isPresent");
    call.values.update(seen.is_null() ? withdrawnWord(call) : seen);
    const auto standing = call.row(R"(
        select reviewId from history where userId = :me and studyDate = coalesce(:studyDate, :today)
        and termId = :termId)");
    if (!standing.is_null()) {
        call.values["reviewId"] = standing["reviewId"];
        return recorded(call);
    }
    judgeDaysAfterAgain(call);
    call.values["word"] =
        seen.is_null() ? askedWord(call) : wordToKeep(call, call.values["wordId"]);
    call.run(R"(
        insert into reviews (userId, reviewId, termId, studyDate, at, cardType, quality, snapshot, isNew, easyBefore, mastered, word)
        select :me, :reviewId, :termId, coalesce(:studyDate, :today),
               min(now(), strftime('%Y-%m-%dT%H:%M:%fZ', )" +
        given + R"()), :cardType, :quality, :snapshot,
               p.termId is null, coalesce(p.consecutiveEasyCount, 0), 0, :word
        from (select 1) left join progress p on p.userId = :me and p.termId = )" +
        studiedTerm(":termId"));
    noteStudy(call, call.values["wordId"]);
    if (isOutdated(call)) {
        countLate(call);
        return recorded(call);
    }
    // another device has mastered the word, and this one didn't know
    if (call.values["quality"] < 4)
        endMastery(call, call.values["wordId"],
            call.row("select at from reviews where userId = :me and reviewId = :reviewId")["at"]);
    schedule(call, 1);
    master(call);
    return recorded(call);
}

static Response correct(Call &call) {
    const auto before = call.found(
        "select number, revision, termId, mastered from history where userId = :me and reviewId = "
        ":reviewId");
    const Json review = call.values.value("review", Json::object());
    if (before["revision"] != call.values.value("expectedRevision", Json()))
        throw HttpError{409, "REVISION_CONFLICT", "This rating was changed meanwhile."};
    for (const auto *name : {"wordId", "studyDate"}) call.values[name] = review.value(name, Json());
    call.values["termId"] = before["termId"];
    if (call.row("select 1 from " + askedTerms + " where termId = :termId").is_null())
        throw HttpError{400, "INVALID_INPUT", "This is another word."};
    call.values["row"] = before["number"];
    if (!call
            .row("select 1 from reviews r join reviews b using (userId, termId) where b.rowid = "
                 ":row and r.rowid > b.rowid")
            .is_null())
        throw HttpError{409, "RATED_AGAIN", "This word was rated again since."};

    for (const auto &[key, value] : review.items())
        if (key != "reviewId" && key != "me" && key != "wordId") call.values[key] = value;
    call.run(
        R"(update reviews set revision = revision + 1, cardType = :cardType, quality = :quality, snapshot = :snapshot
                where userId = :me and reviewId = :reviewId)");
    if (before["mastered"] == 1)
        call.run(
            "delete from mastered where userId = :me and termId = (select termId from reviews "
            "where rowid = :row)");
    schedule(call, 0);
    master(call);
    return recorded(call);
}

std::vector<Route> reviewRoutes() {
    return {
        {"POST", "/v1/study/review", review},
        {"PATCH", "/v1/study/review/{reviewId}", correct},
    };
}

}  // namespace dev
