/*
 * Manages a learner's wordbooks and the words in them. Answers that describe wordbooks are built
 * by wordbooksOf, so they have the same fields whether one or many are asked for. Words get in
 * through fill, which first gives the learner words of their own and then links those. Adding,
 * removing and finding go by term, so different versions of a word count as the same.
 */
#include "devserver/routes/wordbooks.h"
#include "devserver/routes/corrections.h"
#include "devserver/routes/routes.h"
#include "devserver/routes/words.h"

namespace dev {

// `from` is appended as it is and must provide the wordbooks table as `b`; it may go on with
// conditions and an order. The union counts a learner who both subscribed and copied once: with
// `copies` at 5, three subscribers and two copiers of whom one is in both groups, importCount is 5
// + 4 = 9. Without an English name or tag the stored ones are shown, since joining a null tag to
// the brackets gives null.
std::vector<Json> wordbooksOf(const Call &call, const std::string &from) {
    return call.rows(R"(
        select b.createdAt, b.description, b.id, b.copies + (select count(*) from (
                   select subscriberId from subscriptions where wordbookId = b.id union select userId from copies where wordbookId = b.id)) as importCount,
               coalesce((select english from dictionary.wordbooks l where b.system and l.name = b.name and :locale = 'en'), b.name) as name,
               b.shared as "shared?", b.system as "system?",
               coalesce((select '["' || englishTag || '"]' from dictionary.wordbooks l where b.system and l.name = b.name and :locale = 'en'), b.tags)
                   as "tags[]", b.updatedAt, b.userId,
               (select count(*) from wordbookWords where wordbookId = b.id) as wordCount )" +
        from);
}

// Somebody else's wordbook that isn't shared gives the same error as one that doesn't exist.
Json wordbookOf(const Call &call, const Json &id) {
    const auto found = wordbooksOf(call.with({{"wordbookId", id}}),
        "from wordbooks b where b.id = :wordbookId and (b.userId = :me or b.shared)");
    if (found.empty()) throw HttpError{404, "NOT_FOUND", "There is no such wordbook."};
    return found[0];
}

static void refuseDuplicate(const Call &call) {
    // "is not" also works for a null id: a new wordbook is compared with all of the learner's, a
    // changed one with all but itself. If a change has no name, the comparison is null and nothing
    // is refused.
    if (call.has(
            "select 1 from wordbooks where userId = :me and name = trim(:name) and id is not :id"))
        throw HttpError{409, "DUPLICATE_WORDBOOK", "You already have a wordbook of this name."};
}

Json newWordbook(const Call &call) {
    if (call.text("name").empty())
        throw HttpError{400, "INVALID_INPUT", "A name is needed.", {{"name", "A name is needed."}}};
    refuseDuplicate(call.with({{"id", nullptr}}));
    return call.row(R"(
        insert into wordbooks (id, userId, name, description, tags, shared, createdAt, updatedAt)
        values (newId(), :me, trim(:name), nullif(:description, ''), coalesce(:tags, '[]'), coalesce(:shared, 0), now(), now())
        returning id)")["id"];
}

static Response listed(Call &call, const std::string &from) {
    // The rowid decides between wordbooks created at the same time, the newer one first.
    return Json{
        {"wordbooks", wordbooksOf(call, from + " order by b.createdAt desc, b.rowid desc")}};
}

static Response update(Call &call) {
    // Ownership has to be checked here, because the update goes by the id alone.
    call.found("select 1 from wordbooks where id = :id and userId = :me");
    refuseDuplicate(call);
    // A field that is null keeps its value. An empty description is different: it passes the
    // coalesce and is then stored as null, which clears it.
    call.run(R"(
        update wordbooks set name = coalesce(trim(:name), name), description = nullif(coalesce(:description, description), ''),
                             shared = coalesce(:shared, shared), tags = coalesce(:tags, tags), updatedAt = now() where id = :id)");
    followCorrections(call, call.values["id"]);
    return wordbookOf(call, call.values["id"]);
}

static Response remove(Call &call) {
    call.found("delete from wordbooks where id = :id and userId = :me returning id");
    return 204;
}

/// As its owner has written them, whatever the learner has for the same terms.
static Response words(Call &call) {
    // Called only for its error, if the learner may not see the wordbook.
    wordbookOf(call, call.values["id"]);
    if (call.text("limit").empty()) call.values["limit"] = 30;
    return pageOf(
        call, "from wordbookWords m join words w on w.id = m.wordId where m.wordbookId = :id");
}

// Doesn't check who owns the wordbook, so callers must. `from` goes into both statements and has
// to provide the source words as `w`.
size_t fill(const Call &call, const Json &id, const std::string &from) {
    const Call one = call.with({{"wordbookId", id}});
    // Copies come first, since the next statement links only words of the learner. They are
    // inserted in the order of the source, and the subqueries give them all one time, whereas
    // newId() runs for each row.
    one.run("insert or ignore into words (id, userId, copyOf, createdAt, updatedAt, " +
        copiedFields + ") select newId(), :me, w.id, (select now()), (select now()), " +
        copiedFields + " " + from + " order by w.createdAt, w.rowid");
    // Links by term, so a word that the learner already had is used too. Only inserted rows are
    // returned: of five words with two already linked, three are counted.
    const size_t added = one.rows(R"(
        insert or ignore into wordbookWords select newId(), :wordbookId, own.id, (select now())
        from words own where userId = :me and termId in (select w.termId )" +
                                from + ") returning id")
                             .size();
    followCorrections(call, id);
    return added;
}

/// Adds the words of the JSON list `wordIds` that are accessible and not in the wordbook yet.
static size_t add(Call &call) {
    call.found("select 1 from wordbooks where id = :id and userId = :me");
    return fill(call, call.values["id"],
        "from json_each(:wordIds) join words w on w.id = " + wordMeantSql("value"));
}

static Response addWord(Call &call) {
    call.values["wordIds"] = Json::array({call.text("wordId")});
    add(call);
    // The linked word is the learner's own, whose id may differ from the requested one, and the
    // query below looks for the linked id.
    takeSeenWord(call, "wordId");
    return call.found(
        "select addedAt, id, wordId, wordbookId from wordbookWords where wordbookId = :id and "
        "wordId = :wordId");
}

static Response removeWord(Call &call) {
    call.found("select 1 from wordbooks where id = :id and userId = :me");
    // Removes whatever word of the same term the wordbook holds, even under another id. If there
    // is none, the answer is still 204.
    call.run(R"(
        delete from wordbookWords where wordbookId = :id and wordId in (
            select id from words where termId = (select termId from wordTerms where wordId = :wordId)))");
    return 204;
}

std::vector<Route> wordbookRoutes() {
    return {
        {"GET", "/v1/wordbooks",
            [](Call &call) { return listed(call, "from wordbooks b where b.userId = :me"); }},
        {"POST", "/v1/wordbooks", [](Call &call) { return wordbookOf(call, newWordbook(call)); }},
        {"GET", "/v1/wordbooks/{id}",
            [](Call &call) { return wordbookOf(call, call.values["id"]); }},
        {"PATCH", "/v1/wordbooks/{id}", update},
        {"DELETE", "/v1/wordbooks/{id}", remove},
        {"GET", "/v1/wordbooks/{id}/words", words},
        {"POST", "/v1/wordbooks/{id}/words", addWord},
        {"POST", "/v1/wordbooks/{id}/words/batch",
            [](Call &call) { return Json{{"added", add(call)}}; }},
        {"DELETE", "/v1/wordbooks/{id}/words/{wordId}", removeWord},
        {"GET", "/v1/words/{id}/wordbooks",
            [](Call &call) {
                // Finds the learner's wordbooks that hold any version of the word, not just this
                // id.
                return listed(call, R"(
                    from wordbookWords m join wordbooks b on b.id = m.wordbookId join words w on w.id = m.wordId
                    where b.userId = :me and w.termId = (select termId from wordTerms where wordId = :id))");
            }},
    };
}

}  // namespace dev
