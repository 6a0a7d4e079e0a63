#include "devserver/core/sample.h"

namespace dev {

// `n` numbers the account's words. Two of three were studied; every second one of those is due.
static const char *const statements[] = {R"(
    insert into words
    select newId(), :me, dictionaryEntryId, term, reading, meaning, meaningKo, null, partOfSpeech, jlptLevel, 0, semanticCategory, '[]',
           now(-40000 * row_number() over (order by rowid desc)), now()
    from words where userId = (select id from accounts order by rowid limit 1) and jlptLevel >= 4 order by rowid)", R"(
    create temp table studied as
    select * from (select id, term, row_number() over (order by rowid) as n from words where userId = :me) where n % 3)", R"(
    insert into progress
    select newId(), :me, id, 2, 0, 4 + n % 5, 2.5, 4, 4, iif(term = '難しい', 9, n % 2), now(-86400 * (1 + n % 3)), 0,
           now(86400 * iif(n % 2, -(n % 7), 1 + n % 7)), 3, 4, 6 + n % 9 from studied)", R"(
    insert into reviews
    select :me, newId(), 1, id, day, day || 'T12:00:00.000Z', iif(n % 4, 'word', 'example'),
           case (n + step) % 7 when 0 then 1 when 1 then 2 when 2 then 4 else 3 end, null, step = 0, 0, 0
    from (select *, date(now(), (step * 4 + n % 4 - 12) || ' days') as day from studied, (select 0 as step union select 1 union select 2))
    order by day, n)", R"(
    insert into mastered select :me, id, now(-86400 * n)
    from (select id, row_number() over (order by rowid) as n from words where userId = :me) where n % 12 = 0)", R"(
    insert into wordbooks (id, userId, name, description, tags, createdAt, updatedAt)
    values (newId(), :me, '첫 단어장', '가장 먼저 외울 단어', '["N5"]', now(-1000000), now()))", R"(
    insert into wordbookWords select newId(), b.id, w.id, now() from words w join wordbooks b using (userId)
    where userId = :me and w.jlptLevel = 5 order by w.rowid limit 16)", R"(
    insert into subscriptions select newId(), :me, id, now(-500000) from wordbooks where system and name = '여행 일본어')", R"(
    insert into achievements select newId(), :me, value, now(-86400 * (9 - 3 * key))
    from json_each('["first_quiz", "streak_3", "streak_7"]'))", R"(
    drop table studied)"};

void addSampleStudy(Database &data, const Json &account) {
    for (const auto *statement : statements) data.rows(statement, {{"me", account}});
}

}
