#include "devserver/routes/achievements.h"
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

static const std::string ofWord = " where userId = :me and studyId = :studyId ";

/// The word follows the rating that was given last, whichever arrived last.
static Json newestRating(const Call &call) {
    return call.row("select at, easyBefore, mastered, quality, reviewId from reviews" + ofWord +
        "order by at desc, rowid desc");
}

/// Counts the Easy ratings before each one, from this one on: it may have arrived late, or was
/// changed. Two in a row master a word.
static void countEasy(const Call &call) {
    call.run(R"(
        update reviews set isNew = place = 1, easyBefore = inRow - 1, mastered = quality = 4 and inRow > 1 and at > :learntAgainAt
        from (select number, place, row_number() over (partition by run order by place) as inRow from (
            select rowid as number, row_number() over given as place,
                   (at > :learntAgainAt) + coalesce(sum(quality < 4) over (given rows between unbounded preceding and 1 preceding), 0) as run
            from reviews)" +
        ofWord + R"(window given as (order by at, rowid)))
        where reviews.rowid = number and at >= (select at from reviews where userId = :me and reviewId = :reviewId))");
}

/// Stores the schedule computed by the client. `counted` is 1 for a new rating, and 0 for a changed
/// one.
static void schedule(const Call &call) {
    call.run(R"(
        replace into progress
        select coalesce(p.id, newId()), :me, r.studyId, :cardState, iif(:quality = 4 and at > :learntAgainAt, easyBefore + 1, 0), :difficulty, :easeFactor, :elapsedDays,
               :intervalDays, :lapses, at, :learningSteps, strftime('%Y-%m-%dT%H:%M:%fZ', :nextReview), coalesce(reviewCount, 0) + :counted,
               :scheduledDays, :stability
        from reviews r left join progress p using (userId, studyId) where r.userId = :me and reviewId = :reviewId)");
}

/// Lets the word follow a new or changed rating, unless it was rated or put back to learning since.
static void follow(Call &call, int counted) {
    call.values["counted"] = counted;
    call.values.update(
        call.row("select coalesce(max(at), '') as learntAgainAt from learntAgain" + ofWord));
    const Json before = newestRating(call);
    countEasy(call);
    const Call newest = call.with(newestRating(call));
    const bool learnsAgain =
        newest.has("select 1 from progress" + ofWord + "and lastReviewedAt > :at");
    if (newest.values["reviewId"] == call.values["reviewId"] && !learnsAgain) {
        // another device has mastered the word, and this one didn't know
        if (call.values["quality"] < 4)
            newest.run("delete from mastered" + ofWord + "and at < :at");
        schedule(call);
    } else {
        newest.run(R"(
            update progress set reviewCount = reviewCount + :counted,
                consecutiveEasyCount = iif(:quality = 4 and :at > :learntAgainAt, :easyBefore + 1, 0))" +
            ofWord);
    }
    if (newest.values["mastered"] != before["mastered"] && !learnsAgain)
        newest.run(newest.values["mastered"] == 1
                ? "insert or ignore into mastered values (:me, :studyId, now())"
                : "delete from mastered" + ofWord);
    unlockAchievements(call);
}

/// A word that was put back to learning since isn't mastered by its old rating.
static Json recorded(const Call &call) {
    const auto review = call.row(R"(
        select mastered and exists (
                   select 1 from mastered m where (m.userId, m.studyId) = (h.userId, h.studyId)) as "autoMastered?",
               reviewId, revision, termId
        from history h where userId = :me and reviewId = :reviewId)");
    if (review.is_null()) return {};
    return {{"autoMastered", review["autoMastered"]},
        {"progress", progressOf(call, call.values["wordId"], review["termId"])},
        {"reviewId", review["reviewId"]}, {"revision", review["revision"]}};
}

/// Whether this rating was given before the study data were reset, and arrives late. The
/// application tolerates that clocks differ by 5 minutes.
static bool isFromBeforeReset(const Call &call) {
    return call.has(
        "select 1 from accounts where id = :me and julianday(studyResetAt, '-5 minutes') > " +
        given);
}

/// A rating that arrives late changes what was due on the days after it, up to today.
static void judgeDaysAfterAgain(const Call &call) {
    call.run(
        "update accounts set restJudgedUntil = min(restJudgedUntil, coalesce(:studyDate, :today)) "
        "where id = :me");
}

/// A word of a quiz whose owner has deleted it since, or doesn't share it at the moment, perhaps
/// one that has taken the place of another of its term, or has made room for others. A quiz may be
/// finished on the next day.
static Json withdrawnWord(const Call &call) {
    return call.found(R"(
        select w.wordId, coalesce(d.termId, w.termId) as termId
        from wordTerms w left join deckTerms d on d.userId = :me and (d.wordId = w.wordId or d.termId = w.termId)
        where w.wordId = :wordId and w.userId is not :me and (d.termId is not null or exists (
            select 1 from decks, json_each(words) where userId = :me and value ->> 'id' = :wordId))
        order by d.studyDate desc)");
}

/// Somebody else's word as the quiz has asked it.
static Json askedWord(const Call &call) {
    return call.row(R"(
        select value as "word[]" from decks, json_each(words) where userId = :me and value ->> 'id' = :wordId
        order by studyDate desc)")["word"];
}

/// Who has studied that day keeps the streak, although another device has deleted the word since.
static Response countDayOnly(const Call &call) {
    call.run(R"(
        insert into reviews (userId, reviewId, studyDate, at, cardType, quality, isNew, easyBefore, mastered)
        select :me, :reviewId, coalesce(:studyDate, :today), now(), :cardType, :quality, 0, 0, 0
        where not exists (select 1 from reviews where userId = :me and reviewId = :reviewId))");
    return HttpError{404, "NOT_FOUND", "You have deleted this word."}.answer();
}

/// Idempotent, since a rating is sent again if the response was lost. A card counts once a day: if
/// another device has rated it at the same moment, the response is that rating.
static Response review(Call &call) {
    if (call.text("reviewId").empty())
        call.values["reviewId"] = call.row("select newId() as id")["id"];
    if (const auto before = recorded(call); !before.is_null()) return before;
    if (isFromBeforeReset(call))
        throw HttpError{409, "STUDY_RESET", "The study data were reset since."};
    call.values["today"] = today(call);
    const Json seen = call.row("select wordId, termId from seen join " + askedTerms +
        " using (termId) where learnerId = :me order by isPresent");
    const bool isDeleted = seen.is_null() &&
        call.has("select 1 from deletedWords where id = :wordId and userId = :me");
    if (isDeleted) return countDayOnly(call);
    call.values.update(seen.is_null() ? withdrawnWord(call) : seen);
    call.values["studyId"] = beginStudy(call, call.values["wordId"], call.values["termId"]);
    const auto standing = call.row(
        "select reviewId from reviews" + ofWord + "and studyDate = coalesce(:studyDate, :today)");
    if (!standing.is_null()) {
        call.values["reviewId"] = standing["reviewId"];
        return recorded(call);
    }
    judgeDaysAfterAgain(call);
    call.values["word"] =
        seen.is_null() ? askedWord(call) : wordToKeep(call, call.values["wordId"]);
    call.run(R"(
        insert into reviews (userId, reviewId, studyId, studyDate, at, cardType, quality, snapshot, isNew, easyBefore, mastered, word, nextReview)
        select :me, :reviewId, :studyId, coalesce(:studyDate, :today),
               min(now(), strftime('%Y-%m-%dT%H:%M:%fZ', )" +
        given + R"()), :cardType, :quality, :snapshot, 0, 0, 0, :word, :nextReview)");
    follow(call, 1);
    return recorded(call);
}

static Response correct(Call &call) {
    const auto before = call.found(
        "select revision, studyId, word ->> 'id' as wordId from reviews where userId = :me and "
        "reviewId = :reviewId and studyId is not null");
    const Json review = call.values.value("review", Json::object());
    if (before["revision"] != call.values.value("expectedRevision", Json()))
        throw HttpError{409, "REVISION_CONFLICT", "This rating was changed meanwhile."};
    for (const auto *name : {"wordId", "studyDate"}) call.values[name] = review.value(name, Json());
    call.values["studyId"] = before["studyId"];
    const bool isRatedWord =
        !before["wordId"].is_null() && before["wordId"] == call.values["wordId"];
    if (!isRatedWord &&
        !call.has("select 1 from " + askedTerms + " a where :studyId = " + studySql("a.termId")))
        throw HttpError{400, "INVALID_INPUT", "This is another word."};
    if (newestRating(call)["reviewId"] != call.values["reviewId"])
        throw HttpError{409, "RATED_AGAIN", "This word was rated again since."};

    for (const auto &[key, value] : review.items())
        if (key != "reviewId" && key != "me" && key != "wordId") call.values[key] = value;
    call.run(
        R"(update reviews set revision = revision + 1, cardType = :cardType, quality = :quality, snapshot = :snapshot, nextReview = :nextReview
                where userId = :me and reviewId = :reviewId)");
    follow(call, 0);
    return recorded(call);
}

std::vector<Route> reviewRoutes() {
    return {
        {"POST", "/v1/study/review", review},
        {"PATCH", "/v1/study/review/{reviewId}", correct},
    };
}

}  // namespace dev
