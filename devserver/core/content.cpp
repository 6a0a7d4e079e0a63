/*
 * Fills the tables of a new database from the attached dictionary and from files embedded in the
 * program. addContent() needs the schema and the dictionary in place. It inserts accounts and
 * words before wordbooks, since those find their owner by nickname and their words by term.
 * addWordbooks() can also run alone, to give one account the lists without an owner.
 */
#include "devserver/core/content.h"
#include <QFile>

namespace dev {

std::string builtIn(const char *name) {
    QFile file(QString(":/devserver/") + name);
    if (!file.open(QFile::ReadOnly)) throw std::runtime_error(std::string(name) + " is missing.");
    return file.readAll().toStdString();
}

// The system account must be inserted first, because addWordbooks() takes the account with the
// lowest rowid as the owner of the words. Terms separated by spaces become a JSON array, so "a b"
// turns into ["a","b"].
static const char *const lists = R"(
    insert into accounts (id, email, nickname, createdAt) values (newId(), 'system@quelta.invalid', 'Quelta', now());
    insert into accounts (id, email, nickname, createdAt)
        select newId(), 'learner' || min(rowid) || '@quelta.invalid', owner, now() from dictionary.wordbooks where owner <> 'Quelta' group by owner;
    insert into words (id, userId, dictionaryEntryId, term, reading, meaning, meaningKo, partOfSpeech, jlptLevel, semanticCategory, createdAt, updatedAt)
        select newId(), accounts.id, entry, term, reading, en, ko, part, level, category, now(), now()
        from accounts, dictionary.words where email = 'system@quelta.invalid' order by dictionary.words.rowid;
    insert into examples select newId(), dictionaryEntryId, ja, s.reading, en, ko, now()
        from dictionary.sentences s, json_each('["' || replace(terms, ' ', '","') || '"]') join words on term = value;
    insert into idioms select newId(), type, term, reading, en, ko, iif(terms is null, '[]', '["' || replace(terms, ' ', '","') || '"]')
        from dictionary.idioms;)";

void addWordbooks(Database &data, const Json &account) {
    const Json owner = {{"me", account}};
    // Null selects the lists that have an owner, an account ID those without. Each list is dated a
    // day before the previous one: rowid 3 gives now(-259200), three days ago.
    data.rows(R"(
        insert into wordbooks (id, userId, name, description, tags, shared, system, copies, createdAt, updatedAt)
        select newId(), coalesce(:me, a.id), l.name, l.description, json_array(l.tag), l.copies is not null, l.owner is 'Quelta', coalesce(l.copies, 0),
               now(-86400 * l.rowid), now(-86400 * l.rowid)
        from dictionary.wordbooks l left join accounts a on a.nickname = l.owner where (l.owner is null) = (:me is not null) order by l.rowid)",
        owner);
    // A criterion that is null in the list accepts all words, but one that is set leaves out words
    // that have null there. A list with only a level thus takes every word of that level.
    data.rows(R"(
        insert into wordbookWords select newId(), b.id, w.id, b.createdAt
        from dictionary.wordbooks l join wordbooks b using (name) join dictionary.words d join words w using (term)
        where w.userId = coalesce(:me, (select id from accounts order by rowid limit 1)) and (:me is null or b.userId = :me)
          and coalesce(d.level = l.level, l.level is null) and coalesce(d.category = l.category, l.category is null)
          and coalesce(d.theme = l.theme, l.theme is null) order by w.rowid)",
        owner);
}

void addContent(Database &data) {
    data.script(lists);
    addWordbooks(data, nullptr);
    // The keys of each point must match the parameter names. Arrays among the values are stored as
    // JSON text.
    for (const auto &point : Json::parse(builtIn("grammar.json")))
        data.rows(
            R"(insert into grammar values (newId(), :jlptLevel, :slug, :title, :titleKo, :shortExplanation, :shortExplanationKo,
                     :formation, :formationKo, :longExplanation, :longExplanationKo, :examples))",
            point);
}

}  // namespace dev
