-- The past of a learner, made up as a person's is. `learner` names the account and for how many days it has studied, up to yesterday.
-- Chance comes from `luck`, a chain of numbers that is the same each time: the past depends on nothing but the days.

-- The days, counted back from today. On some of them only a part of what is due is kept up with; the rest waits for one of the days that
-- begin with `later`, up to `spread` of them. The mood tells how well words come to mind: it rises from 0 to 8; 9 is that of the bad week.
create temp table calendar as
    with recursive days(ago) as (select days from learner union all select ago - 1 from days where ago > 1),
    kinds as (
        select ago, days, case
            when days < 100 then 'usual' when ago between 118 and 129 then 'holiday' when ago between 12 and 16 then 'bad'
            when ago % 49 = 24 then 'forgotten' when ago % 7 in (2, 3) then 'quiet' else 'usual' end as kind
        from days, learner)
    select ago, date(now(-86400 * ago)) as day, now(-86400 * ago) as at,
        case kind when 'usual' then 100 when 'quiet' then 55 when 'bad' then 25 else 0 end as kept,
        case kind when 'holiday' then 106 when 'bad' then 6 else ago / 7 * 7 - 1 end as later,
        case kind when 'holiday' then 12 when 'bad' then 6 else 3 end as spread,
        case kind when 'bad' then 9 else min((days - ago) / 45, 8) end as mood,
        case kind when 'usual' then min(4 + (days - ago) / 30, 5 + ago % 2) when 'quiet' then 3 else 0 end as newWords
    from kinds;
create unique index temp.calendarDays on calendar (ago);

-- The rating for each mood and each roll of a hundred-sided die. 10 is the mood for words that are new.
create temp table odds as
    with recursive rolls(roll) as (select 0 union all select roll + 1 from rolls where roll < 99),
    moods(mood, again, hard, good) as (
        select 0, 28, 20, 40 union all select mood + 1, again - 2.4, hard - 1, good + 1.6 from moods where mood < 8),
    chances as (select * from moods union values (9, 44, 30, 22), (10, 34, 20, 32))
    select mood * 100 + roll as id,
        case when roll < again then 1 when roll < again + hard then 2 when roll < again + hard + good then 3 else 4 end as quality
    from chances, rolls;
create unique index temp.oddsIds on odds (id);

-- The words, easy ones first, were collected faster than they are studied.
insert into words (id, userId, dictionaryEntryId, term, reading, meaning, meaningKo, notes, partOfSpeech, jlptLevel, semanticCategory, tags,
                   createdAt, updatedAt)
    select newId(), learner.id, dictionaryEntryId, term, reading, meaning, meaningKo, iif(n % 60 = 7, '자꾸 헷갈린다', null), partOfSpeech, jlptLevel,
        semanticCategory, iif(n % 9 = 4, '["시험"]', '[]'), now(-86400.0 * days * (count - n + 1) / count), now()
    from learner, (
        select *, row_number() over () as n, count() over () as count from (
            select * from words where userId = (select id from accounts order by rowid limit 1)
            order by jlptLevel is null, jlptLevel desc, rowid limit (select 8 * days from learner)))
    order by n;

-- Each word is asked when its day has come, and again whenever it is due, until it was easy twice.
create temp table ratings as
    with recursive own as (select row_number() over (order by rowid) as n, id from words where userId = (select id from learner)),
    starts as (
        select id, ago, n * 48271 % 2147483647 * 48271 % 2147483647 as luck
        from own join (select ago, newWords, sum(newWords) over (order by ago desc) as upTo from calendar) on n > upTo - newWords and n <= upTo),
    ratings(wordId, step, ago, luck, quality, stability, difficulty, lapses, easy) as (
        select starts.id, 0, ago, luck, quality, case quality when 1 then 0.4 when 2 then 1.2 when 3 then 3.3 else 9 end, 8.5 - quality, 0, quality = 4
        from starts join odds on odds.id = 1000 + luck / 1000 % 100
        union all
        select wordId, step + 1, asked.ago, luck * 48271 % 2147483647, next.quality,
            case next.quality
                when 1 then max(0.4, min(1.4, stability / 20)) when 2 then stability * 1.5 when 3 then stability * 2.9 else stability * 4.2 end,
            max(1, min(10, difficulty + case next.quality when 1 then 1.1 when 2 then 0.5 when 3 then -0.1 else -0.8 end)),
            lapses + (next.quality = 1 and last.quality > 1), iif(next.quality = 4, easy + 1, 0)
        from ratings last join calendar due on due.ago = last.ago - max(1, cast(round(stability) as integer))
        join calendar asked on asked.ago = iif(luck / 7 % 100 < due.kept, due.ago, due.later + luck / 700 % due.spread)
        join odds next on next.id = asked.mood * 100 + luck * 48271 % 2147483647 / 1000 % 100
        where easy < 2)
    select * from ratings join calendar using (ago) order by ago desc, luck;

-- Some cards were no plain ones. A gap needs a sentence that holds the word, or its beginning, and two wrong choices.
create temp table gaps as
    select id as wordId, sentence, iif(instr(sentence, term), term, stem) as target, wrong, alsoWrong
    from (
        select w.id, w.term, substr(w.term, 1, length(w.term) - 1) as stem, min(e.rowid), e.sentenceJa as sentence,
            lead(w.term, 5, '電話') over (order by w.rowid) as wrong, lead(w.term, 11, '料理') over (order by w.rowid) as alsoWrong
        from words w join examples e using (dictionaryEntryId) where userId = (select id from learner) group by w.id)
    where instr(sentence, term) or stem <> '' and instr(sentence, stem);
create unique index temp.gapsWords on gaps (wordId);
create temp view cards as
    select r.*, r.rowid as n, termId, term, sentence, target, wrong, alsoWrong, case
        when quality <> 2 and target is not null and luck / 11 % 3 = 0 then 'example'
        when quality in (2, 4) and luck / 11 % 7 = 0 then 'writing' else 'word' end as cardType
    from ratings r left join gaps using (wordId) join words on id = wordId;

-- What the server would have made of all this.
insert into reviews
    select learner.id, newId(), 1, termId, day, at, cardType, quality, case cardType
            when 'example' then json_object('example', json_object(
                'answer', term, 'choices', case luck % 3 when 0 then json_array(term, wrong, alsoWrong) when 1 then json_array(wrong, term, alsoWrong)
                                                         else json_array(alsoWrong, wrong, term) end,
                'maskTarget', target, 'picked', iif(quality = 1, wrong, term), 'sentence', sentence))
            when 'writing' then json_object('writing', json_object(
                'answer', term, 'correct', json(iif(quality = 4, 'true', 'false')), 'recognized', iif(quality = 4, term, nullif(substr(term, 2), ''))))
        end, step = 0, easy - (quality = 4), easy = 2, null, null
    from learner, cards order by n;
insert into progress
    select newId(), learner.id, termId, iif(quality > 1, 2, 1 + 2 * (step > 0)), easy, difficulty, 2.5, wait, wait, lapses, at, 0,
        strftime('%Y-%m-%dT%H:%M:%fZ', at, wait || ' days'), step + 1, wait, stability
    from learner, (select *, max(step), iif(quality > 1, max(1, cast(round(stability) as integer)), 0) as wait from ratings group by wordId) join words on words.id = wordId;
insert into studies select distinct learner.id, wordId, termId, termId from learner, cards;
insert into studiedTerms select userId, termId, studyId from studies, learner where userId = learner.id;
insert into mastered select learner.id, termId, at from learner, cards where easy = 2;
insert into decks (userId, studyDate, terms, goal) select learner.id, day, json_group_object(wordId, termId), sessionSize
    from learner join settings s on s.userId = learner.id, ratings join words on words.id = wordId group by day;
insert into practices
    select learner.id, day, iif(luck % 3, 'practice', 'writing'), 0 from learner, ratings where step and ago % 4 = 1 and luck % 5 = 0;
insert into achievements
    with runs as (
        select ago, row_number() over (partition by run order by ago desc) as length
        from (select ago, ago + row_number() over (order by ago desc) as run from (select distinct ago from ratings))),
    won(type, ago) as (
        select 'first_quiz', max(ago) from ratings
        union all select 'streak_' || length, max(ago) from runs where length in (3, 7, 14, 30, 60, 100) group by length
        union all select 'reviews_' || rowid, ago from ratings where rowid in (500, 1000, 5000)
        union all select 'words_' || n, ago from (select ago, row_number() over (order by rowid) as n from ratings where easy = 2)
                  where n in (50, 100, 250, 500, 1000))
    select newId(), learner.id, type, at from learner, won join calendar using (ago) order by at;
insert into subscriptions select newId(), learner.id, b.id, now(-500000) from learner, wordbooks b where system and name = '여행 일본어';

drop view cards;
drop table gaps;
drop table ratings;
drop table odds;
drop table calendar;
