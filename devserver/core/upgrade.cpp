/*
 * Brings a database file of an older version to today's schema. The work happens in a database in
 * memory: it starts as a copy of the built-in content, takes over the old rows table by table, and
 * then runs four scripts that repair what plain copying can't. These depend on each other's
 * results and on the temporary table formerWords, so their order matters. The target is replaced
 * only at the very end, so it keeps its content if a step throws.
 */
#include "devserver/core/upgrade.h"
#include "devserver/core/backend.h"
#include "devserver/core/edict.h"

namespace dev {

/// How columns are made from those of older versions, for a row `r`: from the first of these
/// origins that there is. Meanings come from the built-in words: what the owner of a rated word has
/// written may be private by now.
static const char *const madeOfOthers = R"(
    select 1 as place, 'studyId' as name, 'settled' as origin, 'coalesce((
        select s.termId from old.studies s left join old.progress p using (userId, termId) where (s.userId, s.wordId) = (r.userId, r.wordId)
        and (p.userId is not null or (s.userId, s.termId) in (select userId, termId from old.mastered))
        order by exists (select 1 from old.words w where (w.id, w.termId) = (s.wordId, s.termId)) desc, reviewCount desc), r.termId)' as value
    union all select 2, 'studyId', 'termId', 'r.termId'
    union all select 3, 'studyId', 'wordId', '(select idOf(term, reading) from old.words where id = r.wordId)'
    union all select 4, 'terms', 'wordIds', '(
        select json_group_object(value, (select termId from wordTerms where wordId = value)) from json_each(r.wordIds))'
    union all select 5, 'word', 'wordId', '(select json_object(
            ''createdAt'', w.createdAt, ''dictionaryEntryId'', w.dictionaryEntryId, ''id'', w.id, ''jlptLevel'', known.jlptLevel, ''leech'', json(''false''),
            ''mastered'', json(''false''), ''meaning'', coalesce(known.meaningKo, known.meaning, ''''),
            ''partOfSpeech'', known.partOfSpeech, ''priority'', 0, ''reading'', w.reading, ''semanticCategory'', known.semanticCategory,
            ''tags'', json(''[]''), ''term'', w.term, ''updatedAt'', w.updatedAt, ''userId'', w.userId)
        from old.words w left join words known on known.dictionaryEntryId = w.dictionaryEntryId
            and known.userId = (select id from accounts where email = ''system@quelta.invalid'')
        where w.id = r.wordId and w.userId <> r.userId)')";

/// Wordbooks used to hold words of others, too.
static const std::string copyFiledWords =
    "insert or ignore into words (id, userId, copyOf, createdAt, updatedAt, " + copiedFields +
    ") select newId(), b.userId, w.id, w.createdAt, w.updatedAt, " + copiedFields + R"(
        from wordbookWords m join wordbooks b on b.id = m.wordbookId join words w on w.id = m.wordId where w.userId <> b.userId;
    update or replace wordbookWords as m set wordId = own.id
        from wordbooks b, words w join words own using (termId)
        where b.id = m.wordbookId and w.id = m.wordId and w.userId <> b.userId and own.userId = b.userId;)";

/// Which words were studied used to be unknown, and a study had the ID of its term.
static const char *const findStudies = R"(
    update studies set termId = t.termId from wordTerms t where t.wordId = studies.wordId;
    create temp table learnt as select userId, studyId from progress union select userId, studyId from mastered;
    insert or ignore into studies select userId, wordId, termId, studyId from learnt join accessibleWords on (learnerId, termId) = (userId, studyId)
        where (userId, studyId) not in (select userId, studyId from studies);
    insert or ignore into studiedTerms select userId, termId, studyId from studies where termId = studyId;
    insert or ignore into studiedTerms select userId, studyId, studyId from learnt)";

/// Words of the wordbooks that are written in kana used to have the entry of another word, and
/// learners got its meaning.
static const char *const correctEntries = R"(
    create temp table corrected as
        select idOf(w.term, w.reading) as former, entry, w.en, w.ko, line from dictionary.words w left join dictionary.entries e on e.id = former
        where former <> entry;
    update or ignore words set dictionaryEntryId = entry from corrected where dictionaryEntryId = former and jlptLevel is not null;
    update words set meaning = en, meaningKo = ko from corrected
        where idOf(term, reading) = former and dictionaryEntryId = entry and instr(line, ' ' || substr(meaning, 1, instr(meaning || ',', ',') - 1) || '/');
    update examples set dictionaryEntryId = entry from corrected where dictionaryEntryId = former)";

/// Each spelling used to be a word of its own, with its own history. Who had several keeps the
/// first, with the notes and tags of all, and the progress of the one that was studied most. The
/// same kana may be different words: what learners have themselves decides.
static const char *const joinSpellings = R"(
    create temp table spellings as
        select o.id, o.userId, o.notes, o.tags, o.formerTerm as former,
               coalesce(w.termId, termIdOf(o.dictionaryEntryId, o.term, o.reading)) as termId
        from formerWords o left join words w using (id);
    create index temp.formerTerms on spellings (former);
    insert into spellings (former, termId) select id, lexeme from dictionary.entries where id <> lexeme and id not in (select former from spellings);
    create index temp.joinedWords on spellings (userId, termId);
    insert or replace into deletedWords select id, termId, userId from spellings where id not in (select id from words);
    update or replace wordbookWords set wordId = w.id from spellings s join words w using (userId, termId) where wordId = s.id and w.id <> s.id;
    update words set copyOf = w.id from spellings s join words w using (userId, termId) where words.copyOf = s.id and w.id <> s.id;
    update words set
        notes = (select group_concat(notes, char(10)) from (select distinct notes from spellings s where (s.userId, s.termId) = (words.userId, words.termId))),
        tags = (select json_group_array(value) from (select distinct value from spellings s, json_each(s.tags) where (s.userId, s.termId) = (words.userId, words.termId)))
        where (userId, termId) in (select userId, termId from spellings where id not in (select id from words));

    create temp table studied as
        select userId, former, coalesce(own.termId, (
            select termId from spellings s where s.former = history.former
            order by termId = former desc, userId = (select id from accounts where email = 'system@quelta.invalid') desc)) as termId
        from (select userId, studyId as former from progress union select userId, studyId from mastered union select userId, studyId from reviews
              union select userId, value from decks, json_each(terms)) history
        left join spellings own using (userId, former) group by userId, former;
    delete from studied where termId is null;
    create index temp.formerHistory on studied (userId, former);
    delete from progress where rowid not in (select place from (
        select p.rowid as place, max(reviewCount) from progress p left join studied s on (s.userId, s.former) = (p.userId, p.studyId)
        group by p.userId, coalesce(s.termId, p.studyId)));
    update progress set studyId = '>' || s.termId from studied s where (s.userId, former) = (progress.userId, progress.studyId);
    update progress set studyId = ltrim(studyId, '>');
    update or replace mastered set studyId = s.termId from studied s where (s.userId, former) = (mastered.userId, mastered.studyId);
    update reviews set studyId = s.termId from studied s where (s.userId, former) = (reviews.userId, reviews.studyId);
    update studies set studyId = s.termId from studied s where (s.userId, former) = (studies.userId, studies.studyId);
    update or ignore deletedWords set termId = s.termId from spellings s where former = deletedWords.termId;
    update decks set terms = (select json_group_object(key, termId) from (
        select key, coalesce(s.termId, value) as termId, max(key in (select id from words))
        from json_each(terms) card left join studied s on (s.userId, s.former) = (decks.userId, value) group by 2 order by min(card.id))))";

/// By which what was learnt of a word `r` was found. The oldest files don't store it.
static std::string formerTermOf(Database &next) {
    // table_xinfo also lists generated columns, which table_info leaves out.
    const bool isStored =
        !next.rows("select 1 from pragma_table_xinfo('words', 'old') where name = 'termId'")
             .empty();
    // This is SQL text that is evaluated for each old word r, not an ID itself.
    return isStored ? "r.termId" : "idOf(r.term, r.reading)";
}

void upgrade(Database &data, const std::string &file, Database &content) {
    Database next(":memory:");
    next.copy(content);
    attachDictionary(next);
    next.script("pragma foreign_keys = off; delete from words; delete from deletedWords");
    next.rows("attach :file as old", {{"file", file}});
    // Builds the column list and the matching expressions for each table that both databases have.
    // A column that the old table has too is copied as r.name; otherwise the first origin in
    // madeOfOthers that the old table has supplies it. With termId and wordId but no settled,
    // studyId thus comes from termId, place 2, and not from wordId, place 3. Columns without any
    // source are left out and get their defaults. Tables come in the order of the schema, since
    // some expressions read new tables such as words. rows() has collected the whole list before
    // the first table changes.
    for (const Json &table : next.rows(std::string(R"(
             with made as ()") +
             madeOfOthers + R"(),
             filled as (
                 select t.rowid as place, t.name as "table", today.name, coalesce('r.' || former.name, (
                     select value from made where made.name = today.name and origin in (select name from pragma_table_info(t.name, 'old'))
                     order by made.place limit 1)) as value
                 from main.sqlite_schema t join old.sqlite_schema using (type, name) join pragma_table_info(t.name, 'main') today
                 left join pragma_table_info(t.name, 'old') former on former.name = today.name
                 where t.type = 'table' and t.name not like 'sqlite%')
             select "table" as name, group_concat(name) as columns, group_concat(value) as "values" from filled where value is not null
             group by "table" order by place)")) {
        const std::string name = table["name"], columns = table["columns"],
                          values = table["values"];
        // Keeps every old word together with the ID its history was stored under, also those that
        // the insertion below drops. The table words is still empty here, so the select only
        // provides the columns. joinSpellings needs this to merge notes, tags and history.
        if (name == "words")
            next.script(
                "create temp table formerWords as select *, '' as formerTerm from words; "
                "insert into formerWords (" +
                columns + ", formerTerm) select " + values + ", " + formerTermOf(next) +
                " from old.words r order by rowid");
        // Rows go in by rowid. If two old words now clash, the earlier one stays, and the later
        // one lives on in formerWords only; in other tables the later row wins.
        const std::string conflict = name == "words" ? "ignore" : "replace";
        // The built-in rows of a table give way to the old ones. Tables that the old file lacks
        // aren't in the list and keep their built-in content.
        next.script("delete from main." + name + "; insert or " + conflict + " into main." + name +
            " (" + columns + ") select " + values + " from old." + name + " r order by rowid");
    }
    // The owner of a wordbook gets a copy of each word of others in it, unless an own word already
    // takes its place. The entries are then pointed to the own word with the same termId; if the
    // wordbook held that one too, the two entries become one.
    next.script(copyFiledWords);
    // This goes before joinSpellings, which takes the termId that words have by then. A meaning is
    // replaced only if its part before the first comma is in the line of the wrong entry: for "to
    // eat, to dine" that is " to eat/". Meanings that learners wrote themselves thus stay.
    next.script(correctEntries);
    // First, wordbooks and copies are pointed from dropped words to the kept one, which also gets
    // their notes and tags. Then studied maps each former ID in a learner's history to a termId:
    // the learner's own word decides, then an unchanged ID, then the built-in words. If two
    // spellings have progress with 12 and 3 reviews, the one with 12 stays. New IDs in progress
    // first get a leading ">", because SQLite checks uniqueness row by row and a new ID may still
    // be the old one of another row.
    next.script(joinSpellings);
    // This compares studyId with termId, so it must follow joinSpellings, which rewrites the
    // studyId. Progress and mastered words without a study get one if the learner can access a
    // word with that term; studiedTerms receives the ID in any case.
    next.script(findStudies);
    next.script("detach old");
    // Temporary tables and the attached dictionary belong to the connection of next and end with
    // it.
    data.copy(next);
}

}  // namespace dev
