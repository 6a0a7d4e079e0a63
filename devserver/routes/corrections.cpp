#include "devserver/routes/corrections.h"

namespace dev {

/// Copies whose learners can see the original.
static const char *const followOriginal = R"(
    update or ignore words as copy set dictionaryEntryId = w.dictionaryEntryId, term = w.term, reading = w.reading, meaning = w.meaning,
                                       meaningKo = w.meaningKo, updatedAt = now()
    from json_each(:words) cross join words w on w.id = value
    where copy.copyOf = w.id and (copy.dictionaryEntryId, copy.term, copy.reading, copy.meaning, copy.meaningKo)
        is not (w.dictionaryEntryId, w.term, w.reading, w.meaning, w.meaningKo)
    and exists (select 1 from accessibleWords where learnerId = copy.userId and wordId = w.id)
    returning id)";

/// Moves what the learner `userId` has learnt from the former term of the word `wordId` to
/// `termId`.
static void moveLearnt(const Call &call) {
    for (const std::string table : {"progress", "mastered", "reviews"})
        call.run("update or ignore " + table +
            " set termId = :termId where userId = :userId and termId = :formerTerm");
    call.run(
        "insert or ignore into studies (userId, termId, wordId) values (:userId, :termId, "
        ":wordId)");
}

/// What was learnt of a word moves with it if the learner has no other word for the former or the
/// corrected term.
static void moveHistory(const Call &call) {
    Call one = call;
    for (const Json &moved : call.rows(R"(
             select userId, wordId, formerTerm, termId from json_each(:words) join movedTerms on wordId = value)")) {
        one.values.update(moved);
        moveLearnt(one);
    }
    call.run(R"(
        update studies set settled = 1, apart = apart or exists (
            select 1 from accessibleWords a join words other on other.id = a.wordId where learnerId = studies.userId and a.termId = studies.termId
            and coalesce(other.copyOf, other.id) <> coalesce(w.copyOf, w.id))
        from json_each(:words) join words w on w.id = value
        where wordId = w.id and studies.termId <> w.termId and exists (select 1 from accessibleWords where learnerId = studies.userId and wordId = w.id))");
}

void keepOwnHistory(const Call &call, const Json &id, const Json &formerTerm) {
    Call one = call;
    one.values.update({{"userId", call.values["me"]}, {"wordId", id}, {"formerTerm", formerTerm}});
    const Json corrected = one.row(R"(
        select termId from words w where id = :wordId and termId <> :formerTerm and not exists (
            select 1 from progress where userId = :me and termId = w.termId union all
            select 1 from mastered where userId = :me and termId = w.termId union all
            select 1 from reviews where userId = :me and termId = w.termId))");
    if (corrected.is_null()) return;
    one.values.update(corrected);
    moveLearnt(one);
    one.run(R"(
        update decks set terms = (select json_group_object(key, iif(value = :formerTerm, :termId, value)) from json_each(terms))
        where userId = :me and exists (select 1 from json_each(terms) where value = :formerTerm))");
}

void followCorrections(const Call &call, const Json &id) {
    Call one = call;
    one.values["changed"] = id;
    one.values["words"] = one.row(R"(
        select json_group_array(id) as "words[]" from words where id = :changed or updatedAt > createdAt
        and id in (select wordId from wordbookWords where wordbookId = :changed
                   union select copyOf from wordbookWords join words on words.id = wordId where wordbookId = :changed))")
                              ["words"];
    while (!one.values["words"].empty()) {  // and copies of copies
        moveHistory(one);
        Json corrected = Json::array();
        for (const Json &copy : one.rows(followOriginal)) corrected.push_back(copy["id"]);
        one.values["words"] = corrected;
    }
}

}  // namespace dev
