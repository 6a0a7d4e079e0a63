#include "devserver/routes/corrections.h"

namespace dev {

void moveHistory(
    const Call &call, const Json &learnerId, const Json &formerTerm, const Json &correctedTerm) {
    Call one = call;
    one.values.update(
        {{"learner", learnerId}, {"formerTerm", formerTerm}, {"correctedTerm", correctedTerm}});
    const std::string theirs = " where userId = :learner and termId = :formerTerm";
    one.run("update or replace progress set termId = :correctedTerm" + theirs + R"(
        and reviewCount > coalesce((select reviewCount from progress where userId = :learner and termId = :correctedTerm), 0))");
    for (const std::string table : {"mastered", "reviews"})
        one.run("update or replace " + table + " set termId = :correctedTerm" + theirs);
    one.run(
        "update decks set terms = replace(terms, :formerTerm, :correctedTerm) where userId = "
        ":learner");
}

/// A copy that its learner hasn't changed, and the newest text of its originals that they can see.
/// A new meaning is only for those who use the same language.
static const char *const outdatedCopy = R"(
    select copy.id as copyId, copy.userId as learnerId, copy.termId as formerTerm, w.id as originalId, w.termId as correctedTerm
    from words w join originals on originalId = w.id join words copy on copy.id = wordId
    where w.correctedAt > coalesce(copy.correctedAt, '')
    and ((copy.term, copy.reading) <> (w.term, w.reading) or (copy.meaning <> w.meaning
        and (select count(distinct language) from accounts where id in (copy.userId, w.userId)) = 1))
    and exists (select 1 from accessibleWords a where a.learnerId = copy.userId and a.wordId = w.id)
    and not exists (select 1 from words own where own.userId = copy.userId and own.termId = w.termId and own.id <> copy.id)
    order by w.correctedAt desc limit 1)";

/// Terms that learners know from words that have another term now, and see nowhere else.
static const char *const outdatedHistory = R"(
    with learnt as (
        select userId as learnerId, termId, word ->> 'id' as wordId from history where word is not null
        union select userId, termId, wordId from mastered
        union select userId, termId, wordId from deckTerms d where studyDate = (select max(studyDate) from decks where userId = d.userId)),
    corrected as materialized (
        select learnerId, learnt.termId as formerTerm, w.id, w.termId as correctedTerm
        from learnt join originals on originalId = learnt.wordId join words w on w.id = originals.wordId and w.termId <> learnt.termId)
    select learnerId, formerTerm, correctedTerm from corrected c
    where exists (select 1 from accessibleWords a where a.learnerId = c.learnerId and a.wordId = c.id)
    and not exists (select 1 from accessibleWords a
                    where a.learnerId = c.learnerId and a.wordId in (select id from words where termId = formerTerm))
    group by learnerId, formerTerm)";

void spreadCorrections(const Call &call) {
    Call one = call;
    for (Json copy; !(copy = call.row(outdatedCopy)).is_null();) {
        one.values.update(copy);
        one.run(R"(
            update words as copy set dictionaryEntryId = w.dictionaryEntryId, term = w.term, reading = w.reading, meaning = w.meaning,
                                     meaningKo = w.meaningKo, correctedAt = w.correctedAt, updatedAt = w.updatedAt
            from words w where copy.id = :copyId and w.id = :originalId)");
        moveHistory(call, copy["learnerId"], copy["formerTerm"], copy["correctedTerm"]);
    }
    for (const Json &term : call.rows(outdatedHistory))
        moveHistory(call, term["learnerId"], term["formerTerm"], term["correctedTerm"]);
}

}  // namespace dev
