#include "devserver/core/sample.h"
#include "devserver/core/content.h"

namespace dev {

// The days, counted back from today. On some of them a person keeps up with only a part of what is due: in a bad week, on two quieter days of each week,
// not at all on a holiday or when the day was forgotten. The rest waits for one of the days that begin with `later`, up to `spread` of them.
// The mood tells how well the words come to mind. It rises from 0 to 8; 9 is that of the bad week.
static const char *const calendar = R"(
    create temp table calendar as
    with recursive days(ago) as (select :days union all select ago - 1 from days where ago > 1),
    kinds as (select ago, case when :days < 100 then 'usual' when ago between 118 and 129 then 'holiday' when ago between 12 and 16 then 'bad'
                               when ago % 49 = 24 then 'forgotten' when ago % 7 in (2, 3) then 'quiet' else 'usual' end as kind from days)
    select ago, date(now(-86400 * ago)) as day, now(-86400 * ago - 600) as at,
           case kind when 'usual' then 100 when 'quiet' then 55 when 'bad' then 25 else 0 end as kept,
           case kind when 'holiday' then 106 when 'bad' then 6 else ago / 7 * 7 - 1 end as later,
           case kind when 'holiday' then 12 when 'bad' then 6 else 3 end as spread,
           iif(kind = 'bad', 9, min((:days - ago) / 45, 8)) as mood,
           case kind when 'usual' then min(4 + (:days - ago) / 30, 5 + ago % 2) when 'quiet' then 3 else 0 end as news from kinds)";

// A rating for each mood and each roll of a hundred-sided die. 10 is the mood for words that are new.
static const char *const odds = R"(
    create temp table odds as
    with recursive rolls(roll) as (select 0 union all select roll + 1 from rolls where roll < 99),
    moods(mood, again, hard, good) as (select 0, 28, 20, 40 union all select mood + 1, again - 2.4, hard - 1, good + 1.6 from moods where mood < 8),
    chances as (select * from moods union values (9, 44, 30, 22), (10, 34, 20, 32))
    select mood * 100 + roll as id, case when roll < again then 1 when roll < again + hard then 2 when roll < again + hard + good then 3 else 4 end as quality
    from chances, rolls)";

// The learner's words, easy ones first. A third of the last ones still waits to be studied.
static const char *const words = R"(
    insert into words
    select newId(), :me, dictionaryEntryId, term, reading, meaning, meaningKo, iif(n % 60 = 7, '자꾸 헷갈린다', null), partOfSpeech, jlptLevel, 0,
           semanticCategory, iif(n % 9 = 4, '["시험"]', '[]'), now(-86400.0 * :days * (count - n + 1) / count), now()
    from (select *, row_number() over () as n, count() over () as count from (
              select * from words where userId = (select id from accounts order by rowid limit 1)
              order by jlptLevel is null, jlptLevel desc, rowid limit 8 * :days)) order by n)";

// Each word is asked first when its day has come, and again when it is due, until it was easy twice. `luck` is a chain of random numbers that is always the same.
static const char *const ratings = R"(
    create temp table ratings as
    with recursive own as (select row_number() over (order by rowid) as n, id from words where userId = :me),
    starts as (select ago, news, sum(news) over (order by ago desc) as upTo from calendar),
    ratings(wordId, step, ago, luck, quality, stability, difficulty, lapses, easy) as (
        select own.id, 0, ago, n * 48271 % 2147483647 * 48271 % 2147483647, quality, case quality when 1 then 0.4 when 2 then 1.2 when 3 then 3.3 else 9 end,
               8.5 - quality, 0, quality = 4
        from own join starts on n > upTo - news and n <= upTo join odds on odds.id = 1000 + n * 48271 % 2147483647 * 48271 % 2147483647 / 1000 % 100
        union all
        select wordId, step + 1, c.ago, luck * 48271 % 2147483647, o.quality,
               case o.quality when 1 then max(0.4, min(1.4, stability / 20)) when 2 then stability * 1.5 when 3 then stability * 2.9 else stability * 4.2 end,
               max(1, min(10, difficulty + case o.quality when 1 then 1.1 when 2 then 0.5 when 3 then -0.1 else -0.8 end)),
               lapses + (o.quality = 1 and r.quality > 1), iif(o.quality = 4, easy + 1, 0)
        from ratings r join calendar due on due.ago = r.ago - max(1, cast(round(stability) as integer))
        join calendar c on c.ago = iif(luck / 7 % 100 < due.kept, due.ago, due.later + luck / 700 % due.spread)
        join odds o on o.id = c.mood * 100 + luck * 48271 % 2147483647 / 1000 % 100
        where easy < 2)
    select * from ratings order by ago desc, luck)";

// What the words with a sentence were asked with, besides plain cards: the gap in it and two wrong choices.
static const char *const gaps = R"(
    create temp table gaps as
    select id as wordId, sentence, iif(instr(sentence, term), term, stem) as target, wrong, alsoWrong
    from (select w.id, w.term, substr(w.term, 1, length(w.term) - 1) as stem, min(e.rowid), e.sentenceJa as sentence,
                 lead(w.term, 5, '電話') over (order by w.rowid) as wrong, lead(w.term, 11, '料理') over (order by w.rowid) as alsoWrong
          from words w join examples e using (dictionaryEntryId) where userId = :me group by w.id)
    where instr(sentence, term) or stem <> '' and instr(sentence, stem))";

// What the server would have made of all this.
static const char *const consequences[] = {R"(
    insert into reviews
    select :me, newId(), 1, r.wordId, day, at, kind, quality, case kind
               when 'example' then json_object('example', json_object('answer', term, 'choices', case luck % 3
                   when 0 then json_array(term, wrong, alsoWrong) when 1 then json_array(wrong, term, alsoWrong) else json_array(alsoWrong, wrong, term) end,
                   'maskTarget', target, 'picked', iif(quality = 1, wrong, term), 'sentence', sentence))
               when 'writing' then json_object('writing', json_object('answer', term, 'correct', json(iif(quality = 4, 'true', 'false')),
                   'recognized', iif(quality = 4, term, nullif(substr(term, 2), '')))) end,
           step = 0, easy - (quality = 4), easy = 2
    from (select *, ratings.rowid as n, case when quality <> 2 and target is not null and luck / 11 % 3 = 0 then 'example'
                    when quality in (2, 4) and luck / 11 % 7 = 0 then 'writing' else 'word' end as kind
          from ratings left join gaps using (wordId)) r
    join calendar using (ago) join words w on w.id = r.wordId order by n)", R"(
    insert into progress
    select newId(), :me, wordId, iif(quality > 1, 2, 1 + 2 * (step > 0)), easy, difficulty, 2.5, wait, wait, lapses, at, 0,
           strftime('%Y-%m-%dT%H:%M:%fZ', at, wait || ' days'), step + 1, wait, stability
    from (select *, max(step), iif(quality > 1, max(1, cast(round(stability) as integer)), 0) as wait from ratings group by wordId) join calendar using (ago))", R"(
    insert into mastered select :me, wordId, at from ratings join calendar using (ago) where easy = 2)", R"(
    insert into decks select :me, day, json_group_array(wordId) from ratings join calendar using (ago) group by ago)", R"(
    insert into practices select :me, day, iif(luck % 3, 'practice', 'writing'), 0 from ratings join calendar using (ago) where step and ago % 4 = 1 and luck % 5 = 0)", R"(
    insert into achievements
    with runs as (select ago, row_number() over (partition by run order by ago desc) as length
                  from (select ago, ago + row_number() over (order by ago desc) as run from (select distinct ago from ratings)))
    select newId(), :me, type, at from (
        select 'first_quiz' as type, max(ago) as ago from ratings
        union all select 'streak_' || length, max(ago) from runs where length in (3, 7, 14, 30, 60, 100) group by length
        union all select 'reviews_' || rowid, ago from ratings where rowid in (500, 1000, 5000)
        union all select 'words_' || n, ago from (select ago, row_number() over (order by rowid) as n from ratings where easy = 2)
                  where n in (50, 100, 250, 500, 1000)) join calendar using (ago) order by at)", R"(
    insert into subscriptions select newId(), :me, id, now(-500000) from wordbooks where system and name = '여행 일본어')"};

void addSampleStudy(Database &data, const Json &account, int days) {
    const Json values = {{"me", account}, {"days", days}};
    data.rows(calendar, values);
    data.script("create unique index temp.calendarDays on calendar (ago)");
    data.rows(odds);
    data.script("create unique index temp.oddsIds on odds (id)");
    data.rows(words, values);
    data.rows(ratings, values);
    data.rows(gaps, values);
    data.script("create unique index temp.gapsWords on gaps (wordId)");
    for (const auto *statement : consequences) data.rows(statement, values);
    data.script("drop table calendar; drop table odds; drop table ratings; drop table gaps;");
    addWordbooks(data, account);
}

static const char *const traces[] = {R"(
    update accounts set nickname = '민지', jlptLevel = 3 where id = :me)", R"(
    update settings set sessionSize = 50, writingQuizEnabled = 1, writingQuizRatio = 10, notificationEnabled = 1, newCardOrder = 'oldest' where userId = :me)", R"(
    insert into reports (userId, kind, subject, reading, detail, note, status, createdAt)
    select :me, kind, subject, reading, detail, note, status, now(-86400 * ago) from dictionary.reports order by rowid)", R"(
    insert into activeDays select distinct :me, studyDate from reviews where userId = :me)", R"(
    insert into surveys select :me, value, json_object('milestone', value, 'satQuiz', 4) from json_each('[3, 7]'))", R"(
    insert into extensionRequests (requestId, clientName, userCode, expiresAt) values (newId(), 'Browser extension', 'QLT-482', now(86400)))"};

void addSampleTraces(Database &data, const Json &account) {
    for (const auto *statement : traces) data.rows(statement, {{"me", account}});
}

}
