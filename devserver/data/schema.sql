-- Columns have the names of the JSON fields, and tables are strict. Times are ISO 8601 texts in UTC, so that they sort chronologically.

create table accounts (
    id text primary key,
    email text not null unique collate nocase,
    passwordHash text,
    nickname text,
    jlptLevel integer check (jlptLevel between 1 and 5),
    studyPurpose text,
    avatarUrl text,
    appleSubject text unique,
    googleSubject text unique,
    language text not null default 'ko',    -- of the application's last request
    emailVerifiedAt text,
    termsAgreedAt text,
    privacyAgreedAt text,
    studyResetAt text,
    restJudgedUntil text,                   -- the study days before are judged, see restDays
    createdAt text not null
) strict;

create table sessions (
    accountId text references accounts on delete set null,  -- null once the account is deleted
    accessHash text not null unique,
    accessUntil text not null,
    refreshHash text not null unique,
    refreshUntil text not null,
    spentHash text                          -- of the refresh cookie before, until the new cookies are used
) strict;

-- Tokens in mailed links.
create table links (
    hash text primary key,
    kind text not null check (kind in ('verify', 'reset')),
    accountId text not null references accounts on delete cascade,
    until text not null,
    usedAt text                             -- a password can only be reset once
) strict;

-- Identities that Apple and Google would confirm. Only tests insert rows.
create table identityTokens (provider text not null, token text not null, subject text not null, email text not null) strict;

create table mailRequests (email text not null collate nocase, kind text not null, at text not null) strict;

create table avatars (
    id text primary key,
    accountId text not null unique references accounts on delete cascade,
    type text not null,
    picture blob not null
) strict;

-- Words and wordbooks. The built-in ones belong to an account that nobody can sign in to.

create table words (
    id text primary key,
    userId text not null references accounts on delete cascade,
    dictionaryEntryId text not null,        -- of the word that is meant: だんだん is 段々
    term text not null check (term <> ''),
    reading text not null,
    meaning text not null,
    meaningKo text,                         -- null: `meaning` serves every language
    notes text,
    partOfSpeech text,
    jlptLevel integer check (jlptLevel between 1 and 5),
    priority integer not null default 0,
    semanticCategory text,
    tags text not null default '[]' check (json_type(tags) = 'array'),
    copyOf text,                            -- somebody else's word, until the learner changes the copy
    createdAt text not null,
    updatedAt text not null,
    termId text not null as (termIdOf(dictionaryEntryId, term, reading)) stored,    -- the same for everybody's word, in any spelling
    searchText text not null as (searchKey(term || ' ' || reading || ' ' || meaning || ' ' || coalesce(meaningKo, ''))) stored,
    sound text not null as (soundKey(reading)) stored,
    unique (userId, termId)
) strict;
create index wordEntries on words (dictionaryEntryId);
create index termWords on words (termId);
create index copiesOfWords on words (copyOf);

-- Clients may still have the IDs of deleted words, although another word of the same term is there.
create table deletedWords (id text primary key, termId text not null, userId text) strict;
create view wordTerms as select id as wordId, termId, userId from words union all select id, termId, userId from deletedWords;

create table examples (
    id text primary key,
    dictionaryEntryId text not null,
    sentenceJa text not null,
    sentenceReading text,
    sentenceEn text,
    sentenceKo text,
    createdAt text not null
) strict;
create index exampleEntries on examples (dictionaryEntryId);

create table wordbooks (
    id text primary key,
    userId text not null references accounts on delete cascade,
    name text not null check (name <> ''),
    description text,
    tags text not null default '[]' check (json_type(tags) = 'array'),
    shared integer not null default 0,
    system integer not null default 0,
    copies integer not null default 0,      -- made before this server counted them
    createdAt text not null,
    updatedAt text not null,
    unique (userId, name)
) strict;

create table wordbookWords (
    id text primary key,
    wordbookId text not null references wordbooks on delete cascade,
    wordId text not null references words on delete cascade,
    addedAt text not null,
    unique (wordbookId, wordId)
) strict;
create index wordbooksOfWords on wordbookWords (wordId);

create table subscriptions (
    id text primary key,
    subscriberId text not null references accounts on delete cascade,
    wordbookId text not null references wordbooks on delete cascade,
    createdAt text not null,
    unique (subscriberId, wordbookId)
) strict;
create index subscribers on subscriptions (wordbookId);

create table copies (
    wordbookId text not null references wordbooks on delete cascade,
    userId text not null references accounts on delete cascade,
    primary key (wordbookId, userId)
) strict;

create table blocks (
    userId text not null references accounts on delete cascade,
    blockedId text not null references accounts on delete cascade,
    primary key (userId, blockedId)
) strict;

-- The wordbooks that a learner can study: the own ones, and subscribed ones while they are shared.
create view availableWordbooks as
    select userId as learnerId, id as wordbookId from wordbooks
    union all
    select subscriberId, wordbookId from subscriptions join wordbooks b on b.id = wordbookId and b.shared;

-- The words that a learner can see, also those that another one of the same term hides.
create view accessibleWords as
    select userId as learnerId, id as wordId, termId from words
    union all
    select subscriberId, w.id, termId from words w cross join wordbookWords m on m.wordId = w.id   -- asked for a single word
        cross join subscriptions s using (wordbookId) join wordbooks b on b.id = m.wordbookId and b.shared;

-- The word that a learner has for each term: the own one, or else that of the wordbooks chosen for the quiz, or of the first
-- subscribed one. Those that people have written come before the built-in ones.
create view seen as
    select userId as learnerId, termId, id as wordId from words
    union all
    select learnerId, termId, wordId from (
        select s.subscriberId as learnerId, w.termId, w.id as wordId,
               row_number() over (partition by s.subscriberId, w.termId order by s.isChosen desc, b.system, s.createdAt, s.rowid, m.rowid) as place
        from (select rowid, *, exists (select 1 from settings q, json_each(q.wordbookIds) where q.userId = subscriberId and value = wordbookId) as isChosen
              from subscriptions limit -1) s join wordbooks b on b.id = s.wordbookId and b.shared
        join wordbookWords m on m.wordbookId = b.id
        join words w on w.id = m.wordId
        where not exists (select 1 from words own where own.userId = s.subscriberId and own.termId = w.termId))
    where place = 1;

-- Study history. A study is what a learner has learnt of a word: the rows of `progress`, `mastered`, `learntAgain` and `reviews` with its `studyId`.
-- It outlives corrections, and wordbooks that come and go. For example, Mina subscribes to Jun's wordbook, which has 市場:
-- 1. She rates it as いちば. A study begins, for every いちば that she sees: `studies` has a row for each of these words, `studiedTerms`
--    one for the term.
-- 2. Jun corrects the reading to しじょう, which makes it another term. His word takes the study along: `studies` has its new term now,
--    `studiedTerms` still the one that she has rated.
-- 3. She subscribes to Sora's wordbook, which has いちば. That word is new to her, and gets a study of its own when she rates it. If she
--    no longer saw Jun's, it would continue the study.
-- 4. Jun deletes his word. The study stays, and the next しじょう that she sees continues it. Only that of an own
--    word is deleted with it.
-- Had she seen Sora's word before the correction, that would have kept the study, and Jun's would be new. But an own word that she
-- corrects always takes the study along.

create table studies (
    userId text not null references accounts on delete cascade,
    wordId text not null,
    termId text not null,                   -- of the word, or that which it had last
    studyId text not null,
    primary key (userId, wordId)
) strict;
create index studiesOfTerms on studies (termId, userId);
create index studiesOfWords on studies (wordId);
create index wordsOfStudies on studies (userId, studyId);

-- What each term was studied as: the words that had it may be corrected or gone.
create table studiedTerms (
    userId text not null references accounts on delete cascade,
    termId text not null,
    studyId text not null,
    primary key (userId, termId)
) strict;

-- The study of the words of each term. They have several only if the learner has corrected an own word to this term: that says that they
-- are the same, and the one learnt better counts.
create view wordStudies as
    select userId, termId, studyId from studies s
    where not exists (select 1 from studies o where (o.userId, o.termId) = (s.userId, s.termId) and o.wordId <> s.wordId) or wordId = (
        select o.wordId from studies o left join progress p using (userId, studyId) where (o.userId, o.termId) = (s.userId, s.termId)
        order by reviewCount desc, o.rowid limit 1);

-- The study that each term continues. If it has no studied words, that is its last one, unless a corrected word continues that.
create view termStudies as
    select userId, termId, studyId from wordStudies
    union all
    select userId, termId, studyId from studiedTerms t
    where not exists (select 1 from studies s where (s.userId, s.termId) = (t.userId, t.termId))
    and not exists (select 1 from studies s join accessibleWords a on (a.learnerId, a.termId) = (s.userId, s.termId)
                    where (s.userId, s.studyId) = (t.userId, t.studyId));

create table mastered (
    userId text not null references accounts on delete cascade,
    studyId text not null,
    at text not null,
    primary key (userId, studyId)
) strict;

create view masteredTerms as select userId, termId, at from mastered join termStudies using (userId, studyId);

create table progress (
    id text not null,
    userId text not null references accounts on delete cascade,
    studyId text not null,
    cardState integer not null,
    consecutiveEasyCount integer not null,
    difficulty real not null,
    easeFactor real not null,
    elapsedDays integer not null,
    intervalDays real not null,
    lapses integer not null,
    lastReviewedAt text,
    learningSteps integer not null,
    nextReview text not null,
    reviewCount integer not null,
    scheduledDays integer not null,
    stability real not null,
    primary key (userId, studyId)
) strict;

-- When the learner last put a word back to learning, also one that was never rated.
create table learntAgain (
    userId text not null references accounts on delete cascade,
    studyId text not null,
    at text not null,
    primary key (userId, studyId)
) strict;

create table reviews (
    userId text not null references accounts on delete cascade,
    reviewId text not null,
    revision integer not null default 1,
    studyId text,                           -- null: the learner has deleted the word, which ends no streak
    studyDate text not null,
    at text not null,                       -- when the rating was given, which may be long before it arrived
    cardType text not null,
    quality integer not null check (quality between 1 and 4),
    snapshot text check (json_type(snapshot) = 'object'),
    isNew integer not null,                 -- the word's first rating ever
    easyBefore integer not null,            -- Easy ratings in a row before this one
    mastered integer not null,              -- the word is mastered by this rating and the one before
    word text check (json_type(word) = 'object'),   -- somebody else's, a copy or a deleted one, as the learner saw it last: it may be private since
    nextReview text,                        -- as it was planned then
    primary key (userId, reviewId)
) strict;
create index reviewDays on reviews (userId, studyDate);
create index reviewsOfStudies on reviews (userId, studyId);

-- The ratings that all pages show and count, with the term that the learner has for them now. Of three Easy ratings in a row, as when
-- one arrives late, only the second has mastered the word.
create view history as
    select rowid as number, userId, reviewId, revision, studyId, studyDate, at, cardType, quality, snapshot, isNew, easyBefore, mastered and easyBefore = 1 as mastered, word, coalesce((
        select termId from studies s where (s.userId, s.studyId) = (r.userId, r.studyId)
        order by exists (select 1 from accessibleWords a where (a.learnerId, a.termId) = (s.userId, s.termId)) desc limit 1), (
        select termId from studiedTerms t where (t.userId, t.studyId) = (r.userId, r.studyId)), studyId) as termId
    from reviews r where +studyId is not null;   -- the index of days is better

create trigger wordCorrected after update on words when new.termId <> old.termId begin
    -- Learners may have corrected an own word to the former term. That keeps the study that counts for it.
    update studies set studyId = (select studyId from wordStudies t where (t.userId, t.termId) = (studies.userId, old.termId))
        where termId = old.termId and wordId <> new.id and not (userId = new.userId and new.copyOf is null)
        and exists (select 1 from studies c where (c.userId, c.wordId, c.termId) = (studies.userId, new.id, old.termId));
    -- It takes along what its learners see of it: step 2 of the example above.
    insert or ignore into studies
        select learnerId, new.id, old.termId, studyId from (
            select learnerId, (select studyId from termStudies where userId = learnerId and termId = old.termId) as studyId
            from accessibleWords where wordId = new.id)
        where studyId is not null;
    -- So do their other words of the former term, if they have rated that, or don't see the corrected one any more.
    insert or ignore into studies
        select s.userId, a.wordId, old.termId, s.studyId from studies s join accessibleWords a on (a.learnerId, a.termId) = (s.userId, old.termId)
        where s.wordId = new.id and (
            exists (select 1 from studiedTerms t where (t.userId, t.termId, t.studyId) = (s.userId, old.termId, s.studyId))
            or not exists (select 1 from accessibleWords where learnerId = s.userId and wordId = new.id));
    -- Who knows the corrected term already continues that. Who has only marked it as mastered, and taken that back, doesn't know it.
    update studies set termId = new.termId, studyId = coalesce((
        select studyId from termStudies t where (t.userId, t.termId) = (studies.userId, new.termId)
        and not (new.userId = studies.userId and new.copyOf is null)
        and (exists (select 1 from progress p where (p.userId, p.studyId) = (t.userId, t.studyId))
             or exists (select 1 from mastered m where (m.userId, m.studyId) = (t.userId, t.studyId)))), studyId)
        where wordId = new.id;
    -- Who still sees another word of the former term keeps that: the corrected one is new, as when Mina had seen Sora's word before.
    delete from studies where wordId = new.id and not (userId = new.userId and new.copyOf is null)
    and not exists (select 1 from studiedTerms t where (t.userId, t.termId, t.studyId) = (studies.userId, new.termId, studies.studyId)) and exists (
        select 1 from studies o join accessibleWords a on (a.learnerId, a.wordId) = (o.userId, o.wordId)
        where (o.userId, o.termId, o.studyId) = (studies.userId, old.termId, studies.studyId));
    -- For who has corrected it, the other one is, unless the corrected one joins a word that is known better.
    delete from studies where new.copyOf is null and (userId, termId, studyId) = (
        new.userId, old.termId, (select studyId from studies where userId = new.userId and wordId = new.id))
    and studyId = (select studyId from wordStudies where (userId, termId) = (new.userId, new.termId));
end;

create trigger wordDeleted before delete on words begin
    insert or replace into deletedWords values (old.id, old.termId, old.userId);
    update words set copyOf = old.copyOf where copyOf = old.id and old.copyOf is not null;
end;
-- What was learnt of it is deleted with the word, unless the learner has another one of the same study.
create trigger lastWordDeleted after delete on words
when not exists (select 1 from accessibleWords where learnerId = old.userId and termId = old.termId) begin
    delete from studies where userId = old.userId and studyId in (
        select studyId from studies s where userId = old.userId and termId = old.termId and not exists (
            select 1 from studies o join accessibleWords a on (a.learnerId, a.wordId) = (o.userId, o.wordId)
            where (o.userId, o.studyId) = (s.userId, s.studyId)));
end;
create trigger studyDeleted after delete on studies
when not exists (select 1 from studies where (userId, studyId) = (old.userId, old.studyId)) begin
    delete from studiedTerms where (userId, studyId) = (old.userId, old.studyId);
    delete from progress where (userId, studyId) = (old.userId, old.studyId);
    delete from mastered where (userId, studyId) = (old.userId, old.studyId);
    delete from learntAgain where (userId, studyId) = (old.userId, old.studyId);
    update reviews set studyId = null, word = null where (userId, studyId) = (old.userId, old.studyId);
end;

create table practices (
    userId text not null references accounts on delete cascade,
    studyDate text not null,
    kind text not null check (kind in ('practice', 'writing')),
    known integer not null
) strict;

-- On which the quiz had nothing to ask.
create table restDays (
    userId text not null references accounts on delete cascade,
    studyDate text not null,
    primary key (userId, studyDate)
) strict;

create table decks (
    userId text not null references accounts on delete cascade,
    studyDate text not null,
    terms text not null check (json_type(terms) = 'object'),   -- by word ID, as an open quiz still has them
    goal integer not null default 20,       -- cards per day when they were chosen
    scope text,                             -- the filters of that time
    words text check (json_type(words) = 'array'),  -- those of others, as they were asked
    primary key (userId, studyDate)
) strict;

-- A word that was corrected since has its new term, unless the learner still sees another one of the former term.
create view deckTerms as
    select userId, studyDate, id as place, key as wordId, coalesce((
        select termId from words w where id = key and (w.userId = decks.userId and copyOf is null
                                                       or not exists (select 1 from accessibleWords where learnerId = decks.userId and termId = value))),
        value) as termId
    from decks, json_each(terms);

create table achievements (
    id text not null,
    userId text not null references accounts on delete cascade,
    type text not null,
    unlockedAt text not null,
    primary key (userId, type)
) strict;

create table settings (
    userId text primary key references accounts on delete cascade,
    cardDirection text not null default 'JA_TO_KO',
    cardMixMode text not null default 'random',
    exampleQuizEnabled integer not null default 1,
    exampleQuizRatio integer not null default 30,
    followUpHours integer not null default 0,
    jlptFilter integer,
    leechThreshold integer not null default 8,
    maxReviewsPerDay integer not null default 100,
    newCardOrder text not null default 'recent',
    newCardRatio integer not null default 20,
    newMixMode text not null default 'auto',
    newPerDay integer not null default 10,
    notificationEnabled integer not null default 0,
    notificationHour integer not null default 9,
    notificationMinute integer not null default 0,
    priorityFilter integer,
    sessionSize integer not null default 20,
    timeLimitSeconds integer not null default 0,
    wordbookIds text not null default '[]' check (json_type(wordbookIds) = 'array'),
    writingQuizEnabled integer not null default 0,
    writingQuizRatio integer not null default 0
) strict;

-- Assistant: archived conversations, the older backup format, consent and ratings.

create table aiArchives (
    userId text primary key references accounts on delete cascade,
    generation text not null,
    revision text not null,
    backedUpAt text
) strict;

create table aiSessions (
    userId text not null references aiArchives on delete cascade,
    sessionKey text not null,
    revision text not null,
    metadataJson text not null,
    messageCount integer not null,
    partCount integer not null,
    parts text not null,                    -- a list of the parts' texts
    primary key (userId, sessionKey)
) strict;

create table aiUploads (
    uploadId text primary key,
    userId text not null references aiArchives on delete cascade,
    expectedRevision text,
    sessionKey text not null,
    metadataJson text not null,
    messageCount integer not null,
    partCount integer not null,
    committed integer not null default 0
) strict;

create table aiUploadParts (
    uploadId text not null references aiUploads on delete cascade,
    part integer not null,
    messagesJson text not null,
    primary key (uploadId, part)
) strict;

create table aiDeletions (requestId text primary key, userId text not null references accounts on delete cascade) strict;

create table aiBackups (
    userId text primary key references accounts on delete cascade,
    revision text not null,
    sessionCount integer not null,
    snapshotJson text not null,
    backedUpAt text not null
) strict;

create table aiConsents (userId text primary key references accounts on delete cascade, version integer not null, acceptedAt text not null) strict;

create table aiRatings (
    userId text not null references accounts on delete cascade,
    messageId text not null,
    rating text not null check (rating in ('helpful', 'unhelpful')),
    primary key (userId, messageId)
) strict;

-- Reference content.

create table grammar (
    id text primary key,
    jlptLevel integer not null,
    slug text not null unique,
    title text not null,
    titleKo text not null,
    shortExplanation text not null,
    shortExplanationKo text not null,
    formation text not null,
    formationKo text not null,
    longExplanation text not null,
    longExplanationKo text not null,
    examples text not null
) strict;

create table idioms (
    id text primary key,
    type text not null,
    term text not null,
    reading text not null,
    meaning text not null,
    meaningKo text not null,
    linkedTerms text not null
) strict;

-- Feedback and telemetry.

create table reports (
    number integer primary key,
    userId text not null references accounts on delete cascade,
    kind text not null,
    subject text,
    reading text,
    detail text,
    note text,
    status text not null default 'pending',
    createdAt text not null
) strict;

create table contentRequests (
    userId text not null references accounts on delete cascade,
    dictionaryEntryId text not null,
    kind text not null,
    primary key (userId, dictionaryEntryId, kind)
) strict;

create table surveys (
    userId text not null references accounts on delete cascade,
    milestone integer not null,
    answers text not null,
    primary key (userId, milestone)
) strict;

create table activeDays (
    userId text not null references accounts on delete cascade,
    day text not null,
    primary key (userId, day)
) strict;

create table pushTokens (
    token text primary key,
    userId text not null references accounts on delete cascade,
    platform text not null,
    locale text not null
) strict;

create table extensionRequests (
    requestId text primary key,
    userId text references accounts on delete cascade,
    clientName text not null,
    userCode text not null,
    status text not null default 'pending',
    expiresAt text not null
) strict;
