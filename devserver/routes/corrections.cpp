#include "devserver/routes/corrections.h"

namespace dev {

static const std::string findTeacher = R"(
    update learnt set wordId = (select t.wordId from teachers t where (t.userId, t.termId) = (learnt.userId, learnt.termId))
    where wordId is null and termId = (select termId from words where id = :id) and )";

void noteTeacher(const Call &call, const Json &id) {
    Call one = call;
    one.values["id"] = id;
    one.run("insert or ignore into learnt select :me, termId, null from words where id = :id");
    one.run(findTeacher + "userId = :me");
}

void noteTeachers(const Call &call) {
    call.run(findTeacher + "userId in (select learnerId from accessibleWords where wordId = :id)");
}

/// Copies that their learners haven't changed, while they can see the original.
static const char *const correctCopies = R"(
    update or ignore words as copy set dictionaryEntryId = w.dictionaryEntryId, term = w.term, reading = w.reading, meaning = w.meaning,
                                       meaningKo = w.meaningKo, updatedAt = now()
    from json_each(:words) cross join words w on w.id = value
    where copy.copyOf = w.id and (copy.term, copy.reading, copy.meaning) <> (w.term, w.reading, w.meaning)
    and exists (select 1 from accessibleWords where learnerId = copy.userId and wordId = w.id)
    returning id)";

/// What was learnt of these words, or of a copy that the learner doesn't see any more. Whoever
/// still sees a copy with the former term keeps it there.
static const char *const correctedTerms = R"(
    select learnt.userId as learnerId, learnt.termId as formerTerm, w.termId as correctedTerm, max(coalesce(reviewCount, 0)) as reviewCount
    from json_each(:words) cross join words w on w.id = value join words teacher on teacher.id = w.id or teacher.copyOf = w.id
    join learnt on learnt.wordId = teacher.id and learnt.termId <> w.termId
    left join progress on (progress.userId, progress.termId) = (learnt.userId, learnt.termId)
    where exists (select 1 from accessibleWords where learnerId = learnt.userId and wordId = w.id)
    and (teacher.id = w.id or not exists (select 1 from accessibleWords where learnerId = learnt.userId and wordId = teacher.id))
    and not exists (
        select 1 from words other where other.termId = learnt.termId and (other.copyOf = w.id or other.id = w.copyOf)
        and exists (select 1 from accessibleWords where learnerId = learnt.userId and wordId = other.id))
    and not exists (select 1 from learnt known where known.userId = learnt.userId and known.termId = w.termId)
    group by learnt.userId, w.termId)";

static void move(const Call &call, const Json &terms) {
    Call one = call;
    one.values["terms"] = terms;
    for (const std::string table : {"learnt", "progress", "mastered", "reviews"})
        one.run(
            "update " + table + R"( set termId = value ->> 'correctedTerm' from json_each(:terms)
            where userId = value ->> 'learnerId' and termId = value ->> 'formerTerm')");
}

void spreadCorrections(const Call &call, const Json &id) {
    Call one = call;
    one.values.update({{"changed", id}, {"words", Json::array()}});
    for (auto found = one.rows(R"(
             select id from words where id = :changed or updatedAt > createdAt
             and id in (select wordId from wordbookWords where wordbookId = :changed
                        union select copyOf from wordbookWords join words on words.id = wordId where wordbookId = :changed))");
        !found.empty(); found = one.rows(correctCopies))
        for (const Json &word : found) one.values["words"].push_back(word["id"]);
    if (const Json terms = one.rows(correctedTerms); !terms.empty()) move(call, terms);
}

void showBetterLearnt(const Call &call, const Json &formerTerm) {
    Call one = call;
    one.values["formerTerm"] = formerTerm;
    const Json other = one.row(R"(
        select w.termId from words w join learnt on learnt.wordId = w.id and learnt.termId = :formerTerm
        join progress own on (own.userId, own.termId) = (:me, :formerTerm) join progress other on (other.userId, other.termId) = (:me, w.termId)
        where w.id = :id and own.reviewCount > other.reviewCount)");
    if (other.is_null()) return;
    const Json me = call.values["me"], correctedTerm = other["termId"], aside = "aside";
    for (const auto &[from, to] :
        {std::pair(correctedTerm, aside), {formerTerm, correctedTerm}, {aside, formerTerm}})
        move(call, Json::array({{{"learnerId", me}, {"formerTerm", from}, {"correctedTerm", to}}}));
}

}  // namespace dev
