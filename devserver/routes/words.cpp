#include "devserver/routes/words.h"
#include "devserver/routes/routes.h"

namespace dev {

std::vector<Json> wordsOf(const Call &call, const std::string &from) {
    return call.rows(R"(
        select w.createdAt, w.dictionaryEntryId, w.id, w.jlptLevel,
               exists (select 1 from progress p join settings s using (userId) where userId = :me and wordId = w.id
                       and lapses >= leechThreshold and consecutiveEasyCount < 2) as "leech?",
               exists (select 1 from mastered where userId = :me and wordId = w.id) as "mastered?",
               (select at from mastered where userId = :me and wordId = w.id) as masteredAt,
               iif(:locale = 'ko', coalesce(w.meaningKo, w.meaning), w.meaning) as meaning,
               iif(w.userId = :me, w.notes, null) as notes, w.partOfSpeech, w.priority, w.reading, w.semanticCategory, iif(w.userId = :me, w.tags, '[]') as "tags[]", w.term, w.updatedAt, w.userId )" +
        from);
}

Json wordOf(const Call &call, const Json &id) {
    Call one = call;
    one.values["wordId"] = id;
    const auto words = wordsOf(one, "from words w where w.id = :wordId");
    if (words.empty()) throw HttpError{404, "NOT_FOUND", "There is no such word."};
    return words[0];
}

// Selects the page first, to keep the expensive columns for its words only.
Json pageOf(const Call &call, const std::string &from) {
    const auto words = wordsOf(call,
        "from (select w.id as pageId, row_number() over () as place from (select w.id " + from + R"(
        order by case :sort when 'random' then random() when 'alphabetical' then w.reading end, w.createdAt desc, w.rowid desc
        limit coalesce(:limit, -1) offset coalesce(:offset, 0)) w) join words w on w.id = pageId order by place)");
    return {
        {"totalCount", call.row("select count(*) as count " + from)["count"]}, {"words", words}};
}

static Response list(Call &call) {
    return pageOf(call, R"(
        from seen join words w on w.id = wordId where learnerId = :me
        and (coalesce(:scope, 'all') = 'all' or (:scope = 'mastered') = (w.id in (select wordId from mastered where userId = :me))))");
}

static Response search(Call &call) {
    return pageOf(call, R"(
        from seen join words w on w.id = wordId where learnerId = :me and instr(lower(
            w.term || ' ' || w.reading || ' ' || w.meaning || ' ' || coalesce(w.meaningKo, '') || ' ' || iif(w.userId = :me, coalesce(w.notes, '') || w.tags, '')),
            lower(trim(:q))))");
}

void takeSeenWord(Call &call, const std::string &name) {
    const auto seen = call.row(
        "select wordId from seen where learnerId = :me and term = (select term from words where "
        "id = :" +
        name + " union all select term from deletedWords where id = :" + name + ")");
    if (!seen.is_null()) call.values[name] = seen["wordId"];
}

static Response get(Call &call) {
    takeSeenWord(call, "id");
    call.found("select 1 from seen where learnerId = :me and wordId = :id");
    return wordOf(call, call.values["id"]);
}

static Response existingTerms(Call &call) {
    Json existing = Json::array();
    for (const auto &word : call.rows("select value from json_each(:terms) where value in (select "
                                      "term from words where userId = :me)"))
        existing.push_back(word["value"]);
    return Json{{"existing", existing}};
}

static void refuseDuplicate(const Call &call) {
    if (!call.row("select 1 from words where userId = :me and term = :term and id is not :id")
            .is_null())
        throw HttpError{409, "DUPLICATE_WORD", "You already have this word."};
}

void followSeenWords(const Call &call) {
    call.run(R"(create temp table if not exists replaced (
        learnerId text, oldId text, newId text, primary key (learnerId, oldId)) without rowid)");
    call.run("delete from replaced");
    call.run(R"(
        insert into replaced select learnerId, w.id, wordId from seen cross join words w on w.term = seen.term and w.id <> wordId)");
    for (const std::string table : {"progress", "mastered", "reviews"})
        call.run("update or ignore " + table +
            R"( set wordId = (select newId from replaced where learnerId = userId and oldId = wordId)
            where exists (select 1 from replaced where learnerId = userId and oldId = wordId))");
    call.run(R"(
        update or replace wordbookWords set wordId = newId
        from wordbooks b join replaced on learnerId = b.userId where b.id = wordbookId and oldId = wordId)");
    call.run(R"(
        update decks as d set wordIds = (select json_group_array(card) from (
            select coalesce(newId, value) as card from json_each(d.wordIds)
            left join replaced on learnerId = d.userId and oldId = value group by card order by min(key)))
        where studyDate >= date(now(), '-1 day'))");
}

void copyWords(const Call &call, const std::string &learnerId, const std::string &from) {
    call.run(R"(
        insert or ignore into words (id, userId, dictionaryEntryId, term, reading, meaning, meaningKo, partOfSpeech, jlptLevel, priority,
                                     semanticCategory, createdAt, updatedAt)
        select newId(), )" +
        learnerId +
        R"(, w.dictionaryEntryId, w.term, w.reading, w.meaning, w.meaningKo, w.partOfSpeech, w.jlptLevel, w.priority,
               w.semanticCategory, (select now()), (select now()) )" +
        from + " order by w.createdAt, w.rowid");
    followSeenWords(call);
}

void keepFiledWords(const Call &call) {
    copyWords(call, "b.userId", R"(
        from wordbooks b join wordbookWords m on m.wordbookId = b.id join words w on w.id = m.wordId
        where w.userId <> b.userId and not exists (select 1 from seen where learnerId = b.userId and wordId = w.id))");
}

static Response create(Call &call) {
    for (const auto *needed : {"dictionaryEntryId", "term", "reading", "meaning"})
        if (call.text(needed).empty())
            throw HttpError{
                400, "INVALID_INPUT", "Something is missing.", {{needed, "This is needed."}}};
    call.values.erase("id");
    refuseDuplicate(call);
    const auto word = call.row(R"(
        insert into words (id, userId, dictionaryEntryId, term, reading, meaning, notes, partOfSpeech, jlptLevel, semanticCategory, tags,
                           createdAt, updatedAt)
        values (newId(), :me, :dictionaryEntryId, :term, :reading, :meaning, nullif(:notes, ''), :partOfSpeech, :jlptLevel,
                (select semanticCategory from words where dictionaryEntryId = :dictionaryEntryId and semanticCategory is not null),
                coalesce(:tags, '[]'), now(), now()) returning id)");
    followSeenWords(call);
    return wordOf(call, word["id"]);
}

/// An unchanged meaning doesn't overwrite the one in the other language.
static Response update(Call &call) {
    call.found("select 1 from words where id = :id and userId = :me");
    refuseDuplicate(call);
    call.run(R"(
        update words set meaning = iif(:meaning is null or :meaning = meaningKo, meaning, :meaning),
                         meaningKo = iif(:meaning is null or :meaning in (meaning, meaningKo), meaningKo, null),
                         term = coalesce(:term, term), reading = coalesce(:reading, reading), jlptLevel = coalesce(:jlptLevel, jlptLevel),
                         notes = nullif(coalesce(:notes, notes), ''), partOfSpeech = nullif(coalesce(:partOfSpeech, partOfSpeech), ''),
                         tags = coalesce(:tags, tags), updatedAt = now()
        where id = :id)");
    return wordOf(call, call.values["id"]);
}

static Response setMastered(Call &call) {
    takeSeenWord(call, "id");
    call.found("select 1 from seen where learnerId = :me and wordId = :id");
    if (call.values.value("mastered", Json()) == true) {
        call.run("insert or ignore into mastered values (:me, :id, now())");
    } else {
        call.run("delete from mastered where userId = :me and wordId = :id");
        call.run(
            "update progress set consecutiveEasyCount = 0 where userId = :me and wordId = :id");
    }
    return wordOf(call, call.values["id"]);
}

static Response remove(Call &call) {
    call.found("select 1 from words where id = :id and userId = :me");
    copyWords(call, "b.userId", R"(
        from wordbooks b join wordbookWords m on m.wordbookId = b.id join words w on w.id = m.wordId
        where w.id = :id and b.userId <> :me)");
    call.run("delete from wordbookWords where wordId = :id");
    followSeenWords(call);
    call.run("insert or ignore into deletedWords select id, term from words where id = :id");
    call.run("delete from words where id = :id");
    return 204;
}

std::vector<Route> wordRoutes() {
    return {
        {"GET", "/v1/words", list},
        {"POST", "/v1/words", create},
        {"GET", "/v1/words/search", search},
        {"POST", "/v1/words/existing-terms", existingTerms},
        {"GET", "/v1/words/{id}", get},
        {"PATCH", "/v1/words/{id}", update},
        {"PATCH", "/v1/words/{id}/mastered", setMastered},
        {"DELETE", "/v1/words/{id}", remove},
    };
}

}  // namespace dev
