#!/usr/bin/env python3
"""Builds the dictionary database from Debian's dictionary files and our own word lists: dictionary.py <edict> <kanjidic> <MeCab's texts> <list>… <database>"""
import re
import sqlite3
import sys
import uuid
from collections import Counter, defaultdict
from itertools import product
from math import inf, log2
from os.path import commonprefix
from pathlib import Path
from unicodedata import normalize
from zlib import crc32

from words import KANJI, READINGS, Known, Reader, definitions, entries, entry, hiragana, katakana, lines, meanings, parts


LONG = re.compile("ー|(?<=[あかさたなはまやらわがざだばぱゃ])あ|(?<=[いきしちにひみりぎじびぴ])い|(?<=[うくすつぬふむゆるぐずぶぷゅおこそとのほもよろごぞどぼぽょ])う|"
                  "(?<=[えけせてねへめれげぜでべぺ])え|(?<=[おこそとのほもよろごぞどぼぽょ])お")


# Readings that only parts of words have, as in 五月 and 歌手. The dictionary lacks them, but lists teach them.
PARTS = """月 [がつ] /(suf,ctr) month of the year/
国 [こく] /(suf) country/state/
古 [こ] /(pref) old/ancient/
手 [しゅ] /(suf) person who does something, as a job/
海 [かい] /(suf) sea/
犬 [けん] /(suf) dog/
祭 [さい] /(suf) festival/
船 [せん] /(suf) ship/boat/""".splitlines()

# Places that many travel to, and others that the dictionary lacks.
MISSING = """新宿 [しんじゅく] /(n) Shinjuku (area of Tokyo)/
渋谷 [しぶや] /(n) Shibuya (area of Tokyo)/
原宿 [はらじゅく] /(n) Harajuku (area of Tokyo)/
池袋 [いけぶくろ] /(n) Ikebukuro (area of Tokyo)/
秋葉原 [あきはばら] /(n) Akihabara (area of Tokyo)/
浅草 [あさくさ] /(n) Asakusa (area of Tokyo)/
上野 [うえの] /(n) Ueno (area of Tokyo)/
品川 [しながわ] /(n) Shinagawa (area of Tokyo)/
雷門 [かみなりもん] /(n) Kaminarimon (gate of a temple in Tokyo)/
羽田 [はねだ] /(n) Haneda (airport in Tokyo)/
成田 [なりた] /(n) Narita (city and airport near Tokyo)/
箱根 [はこね] /(n) Hakone (town with hot springs)/
梅田 [うめだ] /(n) Umeda (area of Osaka)/
甲子園 [こうしえん] /(n) Koshien (baseball stadium near Osaka)/
清水寺 [きよみずでら] /(n) Kiyomizu-dera (temple in Kyoto)/
金閣寺 [きんかくじ] /(n) Kinkaku-ji (temple in Kyoto)/
祇園 [ぎおん] /(n) Gion (area of Kyoto)/
博多 [はかた] /(n) Hakata (area of Fukuoka)/
四日間 [よっかかん] /(n) four days/
五日間 [いつかかん] /(n) five days/
六日間 [むいかかん] /(n) six days/
七日間 [なのかかん] /(n) seven days/
八日間 [ようかかん] /(n) eight days/
九日間 [ここのかかん] /(n) nine days/
十日間 [とおかかん] /(n) ten days/
そうなんだ /(exp) I see/is that so/
そうなの /(exp) is that so?/
どうする /(exp) what shall we do?/what will you do?/
どうかした /(exp) is something wrong?/
いいな /(exp) how nice!/I envy you/
いいじゃん /(exp) that's good!/why not?/
いいんじゃない /(exp) I think that's fine/
そうします /(exp) I'll do so/
お頭 [おかしら] /(n) boss (of a gang)/chief/""".splitlines()


def entry_id(*texts):
    """Derived from the content, so that IDs stay stable across versions of the dictionary."""
    return str(uuid.uuid5(uuid.UUID(int=0), ":".join(texts)))


def senses(line):
    """What all spellings of a word have in common."""
    return re.sub(r"\((ateji|gikun|io|[io][Kk])\) ", "", line.partition(" /")[2].removesuffix("(P)/"))


def sound(reading):
    """The same as `soundKey` in the application: コーヒー is こひ, and つづく つずく."""
    return LONG.sub("", hiragana(reading).replace("づ", "ず").replace("ぢ", "じ"))


def lexemes(found, in_use):
    """Finds the spelling that stands for each word. All of them have the same sound and meanings: 友達 is 友だち, 西瓜 スイカ, and コンピュータ コンピューター.
    But 聴く is worth learning beside 聞く, which has another kanji, unless that is no longer in use, as in 云う, or the word is usually written in kana.
    Compounds such as 乗り替える differ from a common one only in how they are written."""
    alike, written, first = defaultdict(list), defaultdict(list), {}
    for entry in sorted(found, key=lambda entry: (not entry.common, not in_use.issuperset(KANJI.findall(entry.term)))):
        kanji, meant = set(KANJI.findall(entry.term)), senses(entry.line)
        known, pronounced = alike[sound(entry.reading), first_sense(entry.line)], written[entry.term, meant]
        same = next((first for first, others, means in known
                     if not kanji <= in_use or means == meant and (entry.in_kana or kanji <= others or kanji >= others or min(len(kanji), len(others)) > 1 and not entry.common)), None)
        if not same and not entry.in_kana:
            same = next((first for first, reading in pronounced if is_pronounced_alike(reading, entry.reading)), None)
        if not same:
            same = entry
            known.append((same, kanji, meant))
        pronounced.append((same, entry.reading))
        first[entry.line] = same.line
    plain = plain_forms(found)
    return {line: first[plain.get(same, same)] for line, same in first.items()}


def is_pronounced_alike(reading, other):
    """Whether one sound differs at most: 言う is いう or ゆう, and 日本 にほん or にっぽん. But きのう and さくじつ are two words, and so are に and ふ."""
    sounds, others = ("".join(letter for letter in normalize("NFD", hiragana(text)) if letter.isalpha() and letter != "っ") for text in (reading, other))
    same = len(commonprefix([sounds, others]))
    rest, others = sounds[same:], others[same:]
    return bool(same or rest[1:]) and (rest[1:] == others[1:] or rest[1:] == others or rest == others[1:])


def plain_forms(found):
    """The words of which others are only more polite: 風呂 for お風呂. But お釣り is no 釣り, and one can say お帰り."""
    words = {(entry.term, hiragana(entry.reading)): entry.line for entry in found}
    polite = [entry for entry in found if re.match("[おご御].", entry.term) and entry.reading[0] in "おご" and not re.search(r"\((int|exp)", entry.line)]
    plain = {entry.line: words.get((entry.term[1:], hiragana(entry.reading)[1:])) for entry in polite}
    return {line: other for line, other in plain.items() if other and first_sense(line) & first_sense(other)}


def first_sense(line):
    return frozenset(definitions(line.partition("(2)")[0]))


def hardest(term, kanji_levels):
    """The level of its hardest kanji."""
    return min((kanji_levels[letter] or 0 for letter in term if letter in kanji_levels), default=3)


def rows(found, known, taught, easy, kanji_levels, in_use):
    """Everyday words come first: those for learners, common ones, and those of which many others consist, as of 工事 and hardly any of 麹. Newspapers,
    which MeCab's costs are from, alone would put 禁錮 before 金庫. Words in no wordbook have an estimated JLPT level: everyday words and verbs with a
    grammatical use, such as いる, are N5, frequent words and common ones in kana are N3, and others have the level of their hardest kanji."""
    grammar = {word.text for word in known.words if word.part == "動詞" and word.kind == "非自立"}
    terms = {entry.term for entry in found if KANJI.search(entry.term)}
    readings = defaultdict(set)
    for text, reading in known.costs:
        readings[text].add(reading)
    reader, ways = Reader(), Counter(entry.term for entry in found)
    uses = Counter(part for entry in found for part in parts(entry.term) & terms)

    def easiness(entry):
        is_grammar = entry.in_kana and entry.part.startswith("v") and entry.reading in grammar
        return taught.get(entry.line) or easy.get(entry.line) or 5 * is_grammar

    def is_misread(entry):
        """Whether MeCab reads the spelling otherwise: サケ isn't 梟, an owl, but 鮭, a salmon."""
        return not entry.common and readings[entry.term] and katakana(entry.reading) not in readings[entry.term]

    def rarity(entry):
        sound = katakana(entry.reading)
        written = [entry.term, *([sound] if entry.in_kana and not is_misread(entry) else [])]  # リス is a squirrel
        cost = min(known.cost(entry), *(known.costs.get((text, sound), 12000) for text in written), 12000)
        if entry.part.startswith(("v1", "v5", "vk")):  # MeCab counts each form for itself
            cost -= 2000
        if READINGS.get(entry.term, entry.reading) != entry.reading:
            cost += 8000
        if not entry.common and ways[entry.term] > 1 < len(entry.term) and reader.read(entry.term) == hiragana(entry.reading):  # 五百 is rather ごひゃく than いお
            cost -= 500
        if "n-pref" in entry.line.partition(")")[0] and not entry.common:  # 米 is only short for アメリカ
            cost += 4000
        return cost - 700 * log2(uses[entry.term] or 1) - 4000 * entry.common - 3000 * min(easiness(entry), 4) - 300 * (entry.line in taught)

    def level(entry):
        return easiness(entry) or (3 if entry.in_kana or known.cost(entry) < 4500 else min(max(hardest(entry.term, kanji_levels), 1), 3))

    ids, lexeme = {}, lexemes(found, in_use)
    for entry in sorted(found, key=lambda entry: (known.cost(entry), not entry.common)):
        id = entry_id(entry.term, entry.reading)  # unless that is another word, such as the bus beside the bass
        ids[id if id not in ids else entry_id(entry.term, entry.reading, entry.line)] = entry
    id_of = {entry.line: id for id, entry in ids.items()}
    usual = {}  # of the words that have a common spelling, and of their readings
    for entry in ids.values():
        if entry.common:
            for word in (lexeme[entry.line], (lexeme[entry.line], entry.reading)):
                usual[word] = min(rarity(entry), usual.get(word, inf))

    def rank(entry):
        """An uncommon spelling comes behind a common one, 廿 behind 二十, and so does what is only more polite: お粥 behind 粥, but 御金 also behind お金."""
        if not entry.common and re.match("[おご御]", entry.term) and lexeme[entry.line].startswith(entry.term[1:] + " ") and lexeme[entry.line] in usual:
            return max(usual[lexeme[entry.line]], usual.get((lexeme[entry.line], entry.reading), -inf)) + 1
        return rarity(entry) if entry.common else max(rarity(entry), usual.get(lexeme[entry.line], -inf) + 1)

    for id, entry in sorted(ids.items(), key=lambda one: rank(one[1])):
        is_known = entry.common or entry.line in taught or entry.line in easy
        yield id, entry.term, entry.reading, entry.common, level(entry) if is_known else 2 if entry.usual else None, entry.in_kana, entry.line, id_of[lexeme[entry.line]], sound(entry.reading)


def entry_of(found, term, reading, english, kanji_levels):
    """The entry of a word in a wordbook. Kana may stand for several words: だんだん is 段々, "gradually", not a dialect's "thank you"."""
    wanted = set(meanings("/" + re.sub("[,;] ", "/", english)))
    same = [entry for entry in found if entry.term == term or term == reading and entry.in_kana]
    return max(same, key=lambda entry: (bool(wanted & set(meanings(entry.line))), entry.term == term, entry.common, hardest(entry.term, kanji_levels))).line


def level(line):
    """Converts the four old JLPT levels. The old second level was split into N2 and N3; the kanji in common use went to N3."""
    old = re.search(r" J([1-4]) ", line)
    if not old or old[1] == "1":
        return old and 1
    return {"4": 5, "3": 4, "2": 3 if re.search(r" F[1-6]\d\d ", line) else 2}[old[1]]


def kanji(file):
    return [(line[0], level(line), line) for line in lines(file) if " U" in line]


def add_list(data, file):
    """Creates a table named after the file. The last comment line holds the column names; empty fields become null."""
    *comments, columns = [line[2:] for line in file.read_text().splitlines() if line.startswith("# ")]
    rows = [[part or None for part in line.split("|")] for line in file.read_text().splitlines() if line[:1] != "#"]
    data.execute(f"create table {file.stem} ({columns.replace('|', ', ')})")
    data.executemany(f"insert into {file.stem} values ({', '.join('?' * len(rows[0]))})", rows)


def ways_to_write(definition):
    """Without the words that verbs begin with, as "tired" for "to be tired", the hyphen of "make-up", the marks of "how are you?", and the spaces that Koreans leave out."""
    definition = definition.rstrip("?!")
    if re.search("[가-힣]", definition):
        return {re.sub("[ ()]", "", definition)}
    return {re.sub(before, "", written) for before in ("", "^to ", "^to (be|get|become) ") for written in (definition, definition.replace("-", ""))}


def entry_called(data, word, english=""):
    """The entry of a word in a list, such as 分/ふん."""
    term, _, reading = word.partition("/")
    id, = data.execute("""select id from entries where (term = ?1 or inKana and reading = ?1) and ?2 in (reading, '')
                          order by iif(inKana, reading, term) <> ?1, taught is null, instr(line, ?3) = 0, rowid""", [term, reading, english]).fetchone()
    return id


def add_translations(data, korean):
    """Adds the meanings that the lists give. The wordbooks decide which word is meant, and what is shown."""
    for id, term, en, ko in data.execute("select entry, term, en, ko from words").fetchall():
        data.execute("update entries set taught = ?, en = ?, ko = ? where id = ?", [term, en, ko, id])
    for word, en, ko in data.execute("select term, en, ko from everyday").fetchall():
        id = entry_called(data, word, en or "")
        data.execute("update entries set en = coalesce(en, ?), ko = coalesce(ko, ?), alsoEn = ?, alsoKo = ? where id = ?", [en, ko, en, ko, id])
    for word, ko in data.execute("select term, ko from korean").fetchall():
        column = "counted" if word[0] == "～" else "translation"
        data.execute(f"update entries set {column} = ? where id = ?", [ko, entry_called(data, word.lstrip("～"))])
    add_meanings(data, korean)
    data.execute("""update entries set (en, ko, jlptLevel) = (select en, ko, jlptLevel from entries same where same.lexeme = entries.lexeme and ko is not null)
                    where ko is null and lexeme in (select lexeme from entries where ko is not null)""")
    data.execute("""update entries set translation = (select translation from entries same where same.lexeme = entries.lexeme and translation is not null)
                    where lexeme in (select lexeme from entries where translation is not null)""")


def add_requests(data):
    """What a teacher would tell learners. Phrases are no entries. Who asks for "donate" means "to donate", but "rain" is also a noun."""
    data.execute("create table requests (meaning text primary key, entry integer, japanese text) without rowid")
    for japanese, *asked in data.execute("select ja, en, ko from translations").fetchall():
        wanted = [re.sub(" (?=.*[가-힣])", "", meaning) for text in asked if text for meaning in text.split(", ")]
        is_entry = data.execute("select 1 from entries where term = ?1 or inKana and reading = ?1", [japanese.partition("/")[0]]).fetchone()
        entry = is_entry and data.execute("select rowid from entries where id = ?", [entry_called(data, japanese)]).fetchone()[0]
        data.executemany("insert or replace into requests values (?, ?, ?)", [(meaning, entry, japanese) for meaning in wanted])
    data.execute("""insert or ignore into requests select substr(meaning, 4), entry, japanese from requests r where meaning like 'to %' and not exists (
                        select 1 from meanings noun where noun.meaning = substr(r.meaning, 4) and place < 2 and not exists (
                            select 1 from meanings verb where verb.entry = noun.entry and verb.meaning = r.meaning))""")


def add_senses(data):
    """Finds the entry of each sense. That of 掃除する is 掃除."""
    data.execute("alter table senses add column entry integer")
    for row, term in data.execute("select rowid, term from senses").fetchall():
        data.execute("update senses set entry = (select rowid from entries where id = ?) where rowid = ?", [entry_called(data, re.sub("(?<=.)する$", "", term)), row])


def kinds(line):
    """The word for what is named after its kind, as "cedar" for "Japanese cedar (Cryptomeria japonica)", and "Thai language" for "Thai (language)"."""
    named = re.findall(r"^[^/]*/(?:\([^)]*\) )*(?:[^/(]* (\w+) \([A-Z][a-z]+ [a-z]+|(\w+ )\((language|person)\))", line)
    return ["".join(words).lower() for words in named]


INITIALS, VOWELS, FINALS = ("g gg n d dd r m b bb s ss  j jj ch k t p h".split(" "), "a ae ya yae eo e yeo ye o wa wae oe yo u weo we wi yu eu eui i".split(), " g gg gs n nj nh d l lg lm lb ls lt lp lh m b bs s ss ng".split(" "))


def hangul(sound):
    """The syllable of a Korean reading in the kanji file: 정 for jeong."""
    initial, vowel, final = re.fullmatch("([^aeiouwy]*)([aeiouwy]+)(.*)", sound).groups()
    return chr(0xac00 + (INITIALS.index(initial) * 21 + VOWELS.index(vowel)) * 28 + FINALS.index(final))


def in_korean(kanji):
    """Tells how Koreans read words from Chinese: 過程 [かてい] is 과정. Words begin with neither ㄹ nor 니, and 率 is 율 after a vowel."""
    korean = {character: re.findall(" W([a-z]+)", line) for character, _, line in kanji}
    chinese = {character: {changed for sound in re.findall(" ([ァ-ヶー]+)(?= )", line.partition(" T1")[0])
                           for changed in (hiragana(sound), re.sub("[くつちき]$", "っ", hiragana(sound)), re.sub("^[はひふへほ]", lambda first: chr(ord(first[0]) + 2), hiragana(sound)))}
               for character, _, line in kanji}

    def is_chinese(term, reading):
        if not term or not reading:
            return term == reading
        return any(reading.startswith(sound) and is_chinese(term[1:], reading[len(sound):]) for sound in chinese.get(term[0], ()))

    def readings(term, reading):
        for first, *others in product(*(korean[character] for character in term)) if len(term) > 1 and is_chinese(term, reading) else ():
            sounds = [re.sub("^r", "n", re.sub("^[rn](?=[iy])", "", first))]
            for sound in others:
                sounds.append(re.sub("^r(?=yeol$|yul$)", "", sound) if sounds[-1][-1] in "aeioun" else sound)
            yield "".join(map(hangul, sounds))
    return readings


def add_meanings(data, korean):
    known = set()
    for entry, term, reading, level, line, translation, *translations in data.execute("select rowid, term, reading, jlptLevel, line, translation, en, ko, alsoEn, alsoKo from entries").fetchall():
        if senses(line) in known and not translation and not any(translations):  # a rarer spelling or reading of the same word
            continue
        known.add(senses(line))
        given = [(place + part.startswith("(") + (text not in translations[:2]) / 2, definition) for text in translations if text  # a meaning with a remark is narrower
                 for place, part in enumerate(re.split("[,;] ", text)) for definition in [*definitions("/" + part), *re.findall(r"^\(.*\) .*[가-힣]$", part)]]  # 비가 내리다
        # What a list teaches comes before what other words may mean too. Without an English text, that is the first definition, unless the word is only a
        # politer one, such as いたす for する.
        is_first = any(translations) and not translations[0] and not re.search(r"^[^/]*/[^/]*\((hon|hum)\)", line)
        # who looks for "Korean" wants no insult, and for "Italy" not 伊, as newspapers shorten it
        is_special = not any(translations) and re.search(r"^[^/]*/[^/]*\((derog|vulg|sens|abbr|unc)\)", line)
        places = {}
        for place, definition in sorted([*given, *enumerate(definitions(line), start=4 if is_special else not is_first)]):
            for meaning in ways_to_write(definition):
                places.setdefault(meaning, place)
        if re.match(r"[^/]*/\([^)]*\bvs\b", line):  # 勉強 is "study", and also "to study"
            for meaning, place in list(places.items()):
                places.setdefault(f"to {meaning}", place + 0.5)
        for meaning in kinds(line):
            places.setdefault(meaning, 1.5)
        for meaning in (translation or "").split(", "):
            for written in (meaning, *ways_to_write(meaning)):
                places.setdefault(written, 1.5)
        # 危険 is 위험함, so it is also 위험. But 病気 is 병, so it is hardly 병기.
        told = " ".join(["", *(meaning for meaning in places if "가" <= meaning)])
        for meaning in korean(term, reading) if level else ():
            places.setdefault(meaning, 1.5 if f" {meaning}" in told else 5.5 if told else 2.5)
        data.executemany("insert into meanings values (?, ?, ?)", [(meaning, entry, place) for meaning, place in places.items()])


if __name__ == "__main__":
    words_file, kanji_file, mecab, *lists, database = sys.argv[1:]
    Path(database).unlink(missing_ok=True)
    with sqlite3.connect(database) as data:
        for file in map(Path, lists):
            add_list(data, file)
        data.execute("create table kanji (character text primary key, jlptLevel integer, line text)")
        characters = kanji(kanji_file)
        data.executemany("insert or ignore into kanji values (?, ?, ?)", characters)
        levels = {character: level for character, level, _ in characters}
        in_use = {character for character, _, line in characters if re.search(" G[1-8] ", line)}

        known, by_reading, by_writing, taught, easy = Known(mecab), defaultdict(list), defaultdict(list), {}, {}
        found = [entry for entry in entries(words_file, known) if not re.search(r"^今日わ | /(\(\w+\) )*\([io]k\)", entry.line)]  # misspelt, as ちかずく
        found += map(entry, PARTS + MISSING)
        for entry in found:
            by_reading[entry.reading].append(entry)
            for written in entry.written, f"{entry.term}/{entry.reading}":
                by_writing[written].append(entry)
        data.execute("alter table words add column entry")
        for row, reading, term, en, level in data.execute("select rowid, reading, term, en, level from words").fetchall():
            line = entry_of(by_reading[reading], term, reading, en, levels)
            taught[line] = int(level or 0)
            data.execute("update words set entry = ? where rowid = ?", [line, row])
        for term, level, english in data.execute("select term, level, en from everyday where level > 0"):
            common = [entry for entry in by_writing[term] if entry.common] or by_writing[term]
            named = [entry for entry in common if english and english in entry.line]  # ソウル is Seoul rather than a soul
            easy |= {entry.line: int(level) for entry in named or common}
        data.execute("""create table entries (id text, term text, reading text, common integer, jlptLevel integer, inKana integer, line text, lexeme text, sound text,
                                              taught text, en text, alsoEn text, ko text, alsoKo text, translation text, counted text)""")
        data.executemany("insert into entries values (?, ?, ?, ?, ?, ?, ?, ?, ?, null, null, null, null, null, null, null)",
                         rows(found, known, taught, easy, levels, in_use))
        spellings = data.execute("select group_concat(id || lexeme) from (select id, lexeme from entries where id <> lexeme order by id)").fetchone()[0]
        data.execute(f"pragma user_version = {crc32(spellings.encode()) >> 1}")  # databases of learners depend on them
        for column in "id", "term", "reading", "lexeme", "sound":
            data.execute(f"create index {column}s on entries ({column})")
        data.execute("update words set entry = (select id from entries e where e.reading = words.reading and line = entry)")
        data.execute("alter table sentences add column level integer")  # that of its hardest word
        data.execute("""update sentences set level = (select min(coalesce(nullif(cast(words.level as integer), 0), (select jlptLevel from entries where id = words.entry), 0)) from words
                                                      where instr(' ' || terms || ' ', ' ' || term || ' '))""")
        data.execute("create table meanings (meaning text, entry integer, place integer, primary key (meaning, entry)) without rowid")
        add_translations(data, in_korean(characters))
        add_requests(data)
        add_senses(data)
