-- Columns bear the names that travel over the wire. Times are texts in UTC, which sort as they follow each other.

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
    emailVerifiedAt text,
    termsAgreedAt text,
    privacyAgreedAt text,
    createdAt text not null
);

create table sessions (
    accountId text not null references accounts on delete cascade,
    accessHash text not null unique,
    accessUntil text not null,
    refreshHash text not null unique,
    refreshUntil text not null
);

-- Links in mails: each opens one thing once.
create table links (
    hash text primary key,
    kind text not null check (kind in ('verify', 'reset')),
    accountId text not null references accounts on delete cascade,
    until text not null
);

create table mailRequests (email text not null collate nocase, kind text not null, at text not null);

create table avatars (
    id text primary key,
    accountId text not null unique references accounts on delete cascade,
    type text not null,
    picture blob not null
);
