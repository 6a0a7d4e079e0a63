/*
 * Ties ratings to study days and to studies, partly as SQL fragments for larger queries and partly
 * as functions that run them. Progress is found through a term's study, so words of the same term
 * share it: beginStudy sets that up and progressOf reads it. historyOf builds the cards of a day
 * with ratedWord, which prefers the learner's present word to the stored one. The fragments rely
 * on names from the query around them, such as :me.
 */
#include "devserver/routes/study.h"
#include "devserver/routes/word_meanings.h"
#include "devserver/routes/words.h"

namespace dev {

std::string today(const Call &call) {
    return call.row(
        "select " + studyDaySql("now()") + " as day from settings where userId = :me")["day"];
}

// Shifts the time to Korea and then back by the reminder time, so the date changes at the
// reminder. With one at 08:30 the shift back is 510 minutes: 23:00 UTC on June 30 is 08:00 on July
// 1 in Korea, which becomes 23:30 on June 30, still the earlier study day. A null time gives null.
std::string studyDaySql(const std::string &time) {
    return "date(" + time +
        ", '+9 hours', (-60 * notificationHour - notificationMinute) || ' minutes')";
}

// Ends within the where clause, so callers can append conditions with "and". Words without a study
// stay in, with nulls in `p`. Wordbooks are matched by term, so the learner's own version of a
// listed word counts too. An empty list means no restriction, but a list of wordbooks that are no
// longer available matches nothing.
std::string wordsInScopeSql() {
    return R"(
    from seen join words w on w.id = seen.wordId join settings s on s.userId = learnerId
    left join progress p on p.userId = learnerId and p.studyId = )" +
        studySql("w.termId") + R"(
    where learnerId = :me
      and (s.jlptFilter is null or w.jlptLevel = s.jlptFilter) and (s.priorityFilter is null or w.priority = s.priorityFilter)
      and (s.wordbookIds = '[]' or w.termId in (
          select held.termId from settings mine, json_each(mine.wordbookIds) join wordbookWords m on m.wordbookId = value
          join words held on held.id = m.wordId where mine.userId = :me
          and value in (select wordbookId from availableWordbooks where learnerId = :me))) )";
}

// The text of `term` becomes part of the query, so it must be an SQL expression such as ":termId"
// or "w.termId", not a value.
std::string studySql(const std::string &term) {
    return "(select studyId from termStudies where userId = :me and termId = " + term + ")";
}

/// A word that was corrected, and another one of the former term may share a study. Whoever has
/// both goes on with a study for each: the ratings stay with the term that was rated.
static void partStudy(Call &call) {
    const std::string shared = " where userId = :me and studyId = :studyId ";
    if (!call.has("select 1 from studies join accessibleWords a using (termId)" + shared +
            "and a.learnerId = :me and termId <> :termId"))
        return;
    const bool isRated = call.has("select 1 from studiedTerms" + shared + "and termId = :termId");
    call.values["part"] = call.row("select newId() as id")["id"];
    // The progress is copied, not moved, so both studies go on from the same schedule.
    call.run(R"(
        insert into progress select newId(), userId, :part, cardState, consecutiveEasyCount, difficulty, easeFactor, elapsedDays, intervalDays,
            lapses, lastReviewedAt, learningSteps, nextReview, reviewCount, scheduledDays, stability from progress)" +
        shared);
    for (const std::string table : {"mastered", "learntAgain"})
        call.run("insert into " + table + " select userId, :part, at from " + table + shared);
    // If terms A and B share a study and A is the current one, B leaves when A was rated,
    // otherwise A does.
    for (const std::string table : {"studies", "studiedTerms"})
        call.run("update " + table + " set studyId = :part" + shared +
            (isRated ? "and termId <> :termId" : "and termId = :termId"));
    if (!isRated) call.values["studyId"] = call.values["part"];
}

Json beginStudy(const Call &call, const Json &wordId, const Json &termId) {
    Call one = call.with({{"wordId", wordId}, {"termId", termId}});
    if (termId.is_null())
        one.values.update(one.row("select termId from wordTerms where wordId = :wordId"));
    one.values["studyId"] =
        one.row("select coalesce(" + studySql(":termId") + ", newId()) as id")["id"];
    // Has to come before the term is written to studiedTerms, which would make it look rated.
    partStudy(one);
    one.run("replace into studiedTerms values (:me, :termId, :studyId)");
    // The second select adds the word itself even if accessibleWords lacks it, but only if the
    // term is its present one: a word studied under a former term isn't tied to that.
    one.run(R"(
        insert or ignore into studies select :me, wordId, :termId, :studyId from (
            select wordId from accessibleWords where learnerId = :me and termId = :termId
            union select wordId from wordTerms where wordId = :wordId and termId = :termId))");
    return one.values["studyId"];
}

Json progressOf(const Call &call, const Json &wordId, const Json &termId) {
    const Call one = call.with({{"wordId", wordId}, {"termId", termId}});
    // Progress is stored by study, so `wordId` is just the one that was asked for, while `id` is
    // that of the progress.
    return one.row(R"(
        select cardState, consecutiveEasyCount, difficulty, easeFactor, elapsedDays, id, intervalDays, lapses, lastReviewedAt,
               learningSteps, nextReview, reviewCount, scheduledDays, stability, userId, :wordId as wordId
        from progress where userId = :me and studyId = )" +
        studySql("coalesce(:termId, (select termId from wordTerms where wordId = :wordId))"));
}

Json wordToKeep(const Call &call, const Json &wordId) {
    const Call one = call.with({{"wordId", wordId}});
    const Json stored = one.row(
        "select meaning, meaningKo, userId = :me and copyOf is null as own from words where id = "
        ":wordId");
    if (stored.is_null() || stored["own"] == 1) return {};
    Json word = wordOf(call, wordId);
    // Both stored meanings are kept as they are, since ratedWord chooses between them or
    // translates later.
    for (const char *name : {"meaning", "meaningKo"}) word[name] = stored[name];
    return word;
}

Json ratedWord(const Call &call, const Json &review) {
    const Call one = call.with({{"termId", review["termId"]}});
    const auto word = one.row("select wordId from seen where learnerId = :me and termId = :termId");
    if (!word.is_null()) return wordOf(call, word["wordId"]);
    Json withdrawn = review["word"];  // as it was, perhaps in the language of that time
    if (withdrawn.is_null()) return withdrawn;
    const Json korean = withdrawn.value("meaningKo", Json());
    withdrawn.erase("meaningKo");
    if (call.text("locale") == "ko" && !korean.is_null()) withdrawn["meaning"] = korean;
    else translate(call, withdrawn);
    return withdrawn;
}

Json historyOf(const Call &call) {
    Json cards = Json::array();
    int newCount = 0, mastered = 0;
    for (const auto &review :
        call.rows(
            R"(select cardType, quality, snapshot as "snapshot[]", termId, word as "word[]", isNew, mastered
                from history where userId = :me and studyDate = :day order by number)")) {
        // Counted before the word is looked up, so a card that is left out below still counts in
        // the statistics.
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

}  // namespace dev
