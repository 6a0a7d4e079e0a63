#include "devserver/routes/words.h"
#include "devserver/routes/achievements.h"
#include "devserver/routes/corrections.h"
#include "devserver/routes/dictionary.h"
#include "devserver/routes/routes.h"
#include "devserver/routes/study.h"
#include "devserver/routes/word_meanings.h"
#include "devserver/text/dictionary_forms.h"

namespace dev {

/// A leech was forgotten often. Counting `lapses` would miss words that never stick: clients leave
/// out what is still being learnt.
std::vector<Json> wordsOf(const Call &call, const std::string &from) {
    auto words = call.rows(R"(
        select w.createdAt, w.dictionaryEntryId, w.id, w.jlptLevel,
               exists (select 1 from progress p join settings using (userId) where userId = :me and studyId = )" +
        studySql("w.termId") + R"( and consecutiveEasyCount < 2 and leechThreshold <= (
                           select count(*) from reviews r where userId = :me and r.studyId = p.studyId and quality = 1 and not isNew)) as "leech?",
               exists (select 1 from masteredTerms where userId = :me and termId = w.termId) as "mastered?",
               (select at from masteredTerms where userId = :me and termId = w.termId order by at limit 1) as masteredAt,
               iif(:locale = 'ko', coalesce(w.meaningKo, w.meaning), w.meaning) as meaning,
               iif(w.userId = :me, w.notes, null) as notes, w.partOfSpeech, w.priority, w.reading, w.semanticCategory, iif(w.userId = :me, w.tags, '[]') as "tags[]", w.term, w.updatedAt, w.userId,
               w.userId = :me and w.copyOf is null as isOwnText )" +
        from);
    for (Json &word : words) {
        if (word["isOwnText"] == 0) translate(call, word);
        word.erase("isOwnText");
    }
    return words;
}

Json wordOf(const Call &call, const Json &id) {
    const auto words = wordsOf(call.with({{"wordId", id}}), "from words w where w.id = :wordId");
    if (words.empty()) throw HttpError{404, "NOT_FOUND", "There is no such word."};
    return words[0];
}

// Selects the page first, to keep the expensive columns for its words only.
Json pageOf(const Call &call, const std::string &from) {
    Json ids = Json::array(), total = 0;
    for (const auto &word : call.rows("select w.id, count(*) over () as total " + from + R"(
             order by case :sort when 'random' then random() when 'alphabetical' then orderKey(w.reading) end, w.createdAt desc, w.rowid desc
             limit coalesce(:limit, -1) offset coalesce(:offset, 0))")) {
        ids.push_back(word["id"]);
        total = word["total"];
    }
    if (ids.empty() && !call.text("offset").empty())
        total = call.row("select count(*) as count " + from)["count"];
    Json page = {{"totalCount", total}};
    page["words"] = wordsOf(call.with({{"page", ids}}),
        "from json_each(:page) join words w on w.id = value order by key");
    return page;
}

static Response list(Call &call) {
    return pageOf(call, R"(
        from seen join words w on w.id = wordId where learnerId = :me
        and (coalesce(:scope, 'all') = 'all' or (:scope = 'mastered') = (w.termId in (select termId from masteredTerms where userId = :me))))");
}

/// The words that this may be, or be a form of.
static std::vector<Json> writtenWords(const Call &call) {
    std::vector<Json> words = dictionaryFormsOf(call.text("q"));
    std::erase_if(words, [](const Json &word) { return word["kind"] == "*"; });  // かに isn't 蚊に
    words.push_back({{"base", call.text("q")}, {"kind", "*"}});
    return words;
}

/// Also finds words by a form of their meaning, by what the dictionary adds to one written in the
/// other language, by their own forms, by other spellings and by their sound: 終る and 終わった are
/// 終わる.
static Response search(Call &call) {
    call.values["forms"] = meaningForms(call.text("q"));
    call.values["written"] = writtenWords(call);
    call.values.update(call.row(R"(
        select json_group_array(distinct meaning) as forms from json_each(:forms) cross join dictionary.meanings on meaning = value ->> 'meaning')"));
    return pageOf(call, R"(
        from seen join words w on w.id = wordId where learnerId = :me and (instr(w.searchText, searchKey(:q))
            or (w.userId = :me and instr(searchKey(coalesce(w.notes, '') || ' ' || (select coalesce(group_concat(value, ' '), '') from json_each(w.tags))), searchKey(:q)))
            or exists (select 1 from json_each(:forms) where instr(', ' || w.meaning || ', ' || coalesce(w.meaningKo, '') || ',', ', ' || value || ','))
            or (w.meaningKo is null and (w.meaning >= '가') <> (:q >= '가') and w.dictionaryEntryId in (
                select e.id from json_each(:forms) join dictionary.meanings on meaning = value join dictionary.entries e on e.rowid = entry))
            or w.dictionaryEntryId in (
                select same.id from json_each(:written) cross join dictionary.entries e
                on (e.term = value ->> 'base' or e.reading = value ->> 'base') and e.line glob value ->> 'kind'
                join dictionary.entries same using (lexeme))
            or w.sound = soundKey(:q)))");
}

std::string wordMeantSql(const std::string &id) {
    const std::string ofTerm = "termId = (select termId from wordTerms where wordId = " + id + ")";
    return "coalesce((select id from words where userId = :me and " + ofTerm + R"(),
        (select wordId from wordbookWords join availableWordbooks using (wordbookId) where learnerId = :me and wordId = )" +
        id + "), (select wordId from seen where learnerId = :me and " + ofTerm + "))";
}

void takeSeenWord(Call &call, const std::string &name) {
    call.values[name] =
        call.found("select id from words where id = " + wordMeantSql(":" + name))["id"];
}

static Response get(Call &call) {
    takeSeenWord(call, "id");
    return wordOf(call, call.values["id"]);
}

/// A term may be any word that is written or read like it: あれ isn't 彼, and いる is two words.
/// But 店 is お店, since てん is only a suffix. Another spelling of an own word counts only if that
/// is what it usually means: 蛤 is a clam, although some write it for 蛙.
static Response existingTerms(Call &call) {
    Json existing = Json::array();
    for (const auto &word : call.rows(R"(
             select value from json_each(:terms) where value in (select term from words where userId = :me) or exists (
                 select 1 from dictionary.entries e cross join words w on w.termId = e.lexeme and w.userId = :me
                 where e.rowid = (select min(rowid) from dictionary.entries where term = value or reading = value) and not exists (
                     select 1 from dictionary.entries other
                     where (other.term = value or other.reading = value)
                     and other.common and other.lexeme <> e.lexeme
                     and substr(other.line, instr(other.line, ' /(') + 3, 3) not in ('suf', 'n-s', 'ctr'))))"))
        existing.push_back(word["value"]);
    return Json{{"existing", existing}};
}

static void refuseIf(const Call &call, const std::string &duplicate) {
    if (call.has(duplicate)) throw HttpError{409, "DUPLICATE_WORD", "You already have this word."};
}

/// A word whose reading or kanji were corrected belongs to the dictionary entry of these, even if
/// that has other kana after its kanji: 生物 read いきもの is 生き物, no raw food.
static void correctEntry(const Call &call, const Json &id) {
    call.with({{"wordId", id}}).run(R"(
        update words set dictionaryEntryId = coalesce((select id from (
                             select e.id, e.term = words.term as isSame, common from dictionary.entries e
                             where e.reading = words.reading and kanjiIn(e.term) = kanjiIn(words.term)) order by isSame desc, common desc), dictionaryEntryId)
        where id = :wordId and exists (select 1 from dictionary.entries e where e.id = dictionaryEntryId and (e.reading <> words.reading
                or (words.term <> words.reading and e.lexeme not in (
                    select lexeme from dictionary.entries same where same.term = words.term and same.reading = words.reading)))))");
}

/// A word that was mastered on an earlier day would wait for months otherwise, also after its next
/// rating. Others continue as before: the mark was a mistake.
static void learnAgain(const Call &call, const Json &wordId) {
    const Call one = call.with({{"day", today(call)}, {"studyId", beginStudy(call, wordId)}});
    const std::string ofWord = " where userId = :me and studyId = :studyId ";
    const bool isForgotten = one.has("select 1 from mastered join settings using (userId)" +
        ofWord + "and " + studyDaySql("at") + " < :day");
    one.run("delete from mastered" + ofWord);
    // a single Easy rating still counts, since that has mastered nothing
    if (!isForgotten && one.has("select 1 from progress" + ofWord + "and consecutiveEasyCount = 1"))
        return;
    one.run("replace into learntAgain values (:me, :studyId, now())");
    one.run("update progress set consecutiveEasyCount = 0" + ofWord);
    // the reports of earlier days stay as they were
    one.run("update reviews set mastered = 0" + ofWord + "and studyDate = :day");
    if (!isForgotten) return;
    one.run(R"(
        update progress set lastReviewedAt = at, nextReview = min(nextReview, at), stability = min(stability, 7)
        from learntAgain again where (again.userId, again.studyId) = (progress.userId, progress.studyId)
        and progress.userId = :me and progress.studyId = :studyId)");
}

/// Another reading of the same writing is another word: 辛い is からい or つらい.
static Response create(Call &call) {
    for (const auto *needed : {"dictionaryEntryId", "term", "reading", "meaning"})
        if (call.text(needed).empty())
            throw HttpError{
                400, "INVALID_INPUT", "Something is missing.", {{needed, "This is needed."}}};
    refuseIf(call,
        "select 1 from words where userId = :me and ((term, reading) = (:term, :reading) "
        "or termId = termIdOf(:dictionaryEntryId, :term, :reading))");
    call.values.update(newMeanings(call));
    const auto word = call.row(R"(
        insert into words (id, userId, dictionaryEntryId, term, reading, meaning, meaningKo, notes, partOfSpeech, jlptLevel, semanticCategory, tags,
                           createdAt, updatedAt)
        values (newId(), :me, :dictionaryEntryId, :term, :reading, :meaning, :meaningKo, nullif(:notes, ''), :partOfSpeech, :jlptLevel,
                (select semanticCategory from words where dictionaryEntryId = :dictionaryEntryId and semanticCategory is not null),
                coalesce(:tags, '[]'), now(), now()) returning id)");
    correctEntry(call, word["id"]);
    const Json added = wordOf(call, word["id"]);
    if (added["mastered"] != true) return added;
    learnAgain(call, word["id"]);  // it was mastered in another wordbook
    return wordOf(call, word["id"]);
}

/// The history of readers keeps a word as they saw it last, also after it was withdrawn.
static void correctHistory(const Call &call) {
    call.run(R"(
        update reviews set word = json_set(word, '$.dictionaryEntryId', w.dictionaryEntryId, '$.term', w.term, '$.reading', w.reading,
                                           '$.meaning', w.meaning, '$.meaningKo', w.meaningKo)
        from words w join accessibleWords a on a.wordId = w.id
        where w.id = :id and reviews.userId = a.learnerId and word ->> 'id' = w.id)");
}

/// The ratings of a word stay with their term, also with a subscribed word that may disappear.
static void keepRatedWord(const Call &call) {
    call.with({{"word", wordOf(call, call.values["id"])}})
        .run("update reviews set word = :word where userId = :me and word is null and studyId = " +
            studySql("(select termId from words where id = :id)"));
}

static Response update(Call &call) {
    call.found("select 1 from words where id = :id and userId = :me");
    refuseIf(call, R"(
        select 1 from words w join words other on other.userId = w.userId and other.id <> w.id where w.id = :id
        and other.termId = termIdOf(w.dictionaryEntryId, coalesce(:term, w.term), coalesce(:reading, w.reading)))");
    keepRatedWord(call);
    const Json former = shownWord(call);
    call.run(R"(
        update words set copyOf = iif((coalesce(:term, term), coalesce(:reading, reading)) = (term, reading), copyOf, null),
                         term = coalesce(:term, term), reading = coalesce(:reading, reading), jlptLevel = coalesce(:jlptLevel, jlptLevel),
                         notes = nullif(coalesce(:notes, notes), ''), partOfSpeech = nullif(coalesce(:partOfSpeech, partOfSpeech), ''),
                         tags = coalesce(:tags, tags), updatedAt = now()
        where id = :id)");
    correctEntry(call, call.values["id"]);
    call.values.update(changedMeanings(call, former));
    call.run(
        "update words set meaning = :meaning, meaningKo = :meaningKo, copyOf = null where id = :id "
        "and :meaning is not null");
    followCorrections(call, call.values["id"]);
    correctHistory(call);
    return wordOf(call, call.values["id"]);
}

/// A studied word whose owner doesn't share it at the moment, as it was when it was rated. Null if
/// it never was.
static Json hiddenWord(const Call &call) {
    call.found("select 1 from wordTerms where wordId = :id and userId is not :me");
    const Json review = call.row(
        R"(select termId, word as "word[]" from history where userId = :me and studyId = )" +
        studySql("(select termId from wordTerms where wordId = :id)") +
        " and word ->> 'userId' <> :me order by number desc");
    if (review.is_null()) return {};
    Json word = ratedWord(call, review);
    const bool mastered = call.values.value("mastered", Json()) == true;
    word["mastered"] = mastered;
    word["masteredAt"] = mastered ? Json(call.backend.data.now()) : Json();
    return word;
}

static Response setMastered(Call &call) {
    const bool isSeen = !call.row("select " + wordMeantSql(":id") + " as id")["id"].is_null();
    const Json hidden = isSeen ? Json() : hiddenWord(call);
    if (isSeen) takeSeenWord(call, "id");
    if (call.values.value("mastered", Json()) == true) {
        call.values["studyId"] = beginStudy(call, call.values["id"]);
        call.run("insert or ignore into mastered values (:me, :studyId, now())");
        unlockAchievements(call);
    } else {
        learnAgain(call, call.values["id"]);
    }
    if (isSeen) return wordOf(call, call.values["id"]);
    if (!hidden.is_null()) return hidden;
    // it counts when the word returns
    return HttpError{404, "NOT_FOUND", "This word isn't shared at the moment."}.answer();
}

/// Today's quiz forgets it, so that a day on which nothing else was due is a rest day.
static Response remove(Call &call) {
    call.found("select id from words where id = :id and userId = :me");
    keepRatedWord(call);
    call.run("delete from words where id = :id");
    call.values["day"] = today(call);
    call.run(
        R"(update decks set terms = json_remove(terms, '$."' || :id || '"') where userId = :me and studyDate = :day)");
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
