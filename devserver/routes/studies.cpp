/*
 * Finds or creates the study that a learner's ratings of a term belong to, and splits one that two
 * of their terms would share. beginStudy settles the id, lets partStudy replace it, and only then
 * ties the term and its words to it. The id travels as :studyId in the values of a copied call.
 */
#include "devserver/routes/study.h"

namespace dev {

std::string studyOf(const std::string &term) {
    return "(select studyId from termStudies where userId = :me and termId = " + term + ")";
}

/// A word that was corrected, and another one of the former term may share a study. Whoever has
/// both goes on with a study for each: the ratings stay with the term that was rated.
static void partStudy(Call &call) {
    const std::string shared = " where userId = :me and studyId = :studyId ";
    const Json other = call.row(
        "select termId as otherTerm from wordStudies join accessibleWords a using (termId)" +
        shared + "and a.learnerId = :me and termId <> :termId");
    if (other.is_null()) return;
    // A term that is in studiedTerms with this study keeps it and the other one leaves; otherwise
    // the term itself moves to the new id.
    const bool isRated =
        !call.row("select 1 from studiedTerms" + shared + "and termId = :termId").is_null();
    call.values["part"] = call.row("select newId() as id")["id"];
    call.values["leaving"] = isRated ? other["otherTerm"] : call.values["termId"];
    call.run(R"(
        insert into progress select newId(), userId, :part, cardState, consecutiveEasyCount, difficulty, easeFactor, elapsedDays, intervalDays,
            lapses, lastReviewedAt, learningSteps, nextReview, reviewCount, scheduledDays, stability, learntAgainAt from progress)" +
        shared);
    call.run("insert into mastered select userId, :part, at from mastered" + shared);
    for (const std::string table : {"studies", "studiedTerms"})
        call.run("update " + table + " set studyId = :part" + shared + "and termId = :leaving");
    // Only if the term itself has moved does the caller have to go on with the new id.
    if (!isRated) call.values["studyId"] = call.values["part"];
}

Json beginStudy(const Call &call, const Json &wordId, const Json &termId) {
    Call one = call;
    one.values.update({{"wordId", wordId}, {"termId", termId}});
    if (termId.is_null())
        one.values.update(one.row("select termId from wordTerms where wordId = :wordId"));
    // Without a study, the term's own id serves as the study id, unless studiedTerms already has
    // the term for this learner: then a new id is made.
    one.values["studyId"] = one.row("select coalesce(" + studyOf(":termId") + R"(, iif(
        exists (select 1 from studiedTerms where userId = :me and termId = :termId), newId(), :termId)) as id)")
                                ["id"];
    partStudy(one);
    one.run("replace into studiedTerms values (:me, :termId, :studyId)");
    one.run(R"(
        insert or ignore into studies select :me, wordId, :termId, :studyId from (
            select wordId from accessibleWords where learnerId = :me and termId = :termId
            union select wordId from wordTerms where wordId = :wordId and termId = :termId))");
    return one.values["studyId"];
}

}  // namespace dev
