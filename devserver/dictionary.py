#!/usr/bin/env python3
"""Builds the dictionary database from Debian's dictionary files and our own word lists: dictionary.py <edict> <kanjidic> <MeCab's texts> <list>… <database>"""
import re
import sqlite3
import sys
import uuid
from pathlib import Path

from words import Known, entries, hiragana, lines, meanings


def entry_id(*texts):
    """Derived from the content, so that IDs stay stable across versions of the dictionary."""
    return str(uuid.uuid5(uuid.UUID(int=0), ":".join(texts)))


# Words for beginners that are in no wordbook, as they are written.
EVERYDAY = set("""
    ああ あそこ あちら あっち あなた あの あまり いい いかが いくつ いくら いただきます いつ いつも いらっしゃいませ いろいろ うるさい
    うち ええ おいしい おじいさん おばあさん おはよう おめでとう おやすみなさい かばん かわいい きれい ください こう こちら こっち この こんな こんばんは
    ごちそうさま ごめん さようなら しかし じゃあ すぐに そう そうして そして そちら そっち その それから それでは たくさん ちょうど ちょっと つまらない
    どう どういたしまして どうして どうも どちら どっち どなた どの どれ どんな なぜ はがき また まだ まっすぐ みかん みんな もしもし やさしい よく よろしく わかる
    フィルム ペット ボールペン ポスト ラーメン ワイシャツ キロ ページ 一緒 円 回 階 個 歳 冊 時 次 大好き 日 日本人 年 番 匹 分 枚
    一日 一月 二月 三月 四月 五月 六月 七月 八月 九月 十月 十一月 十二月
    一 二 三 四 五 六 七 八 九""".split())


def lexeme(entry):
    """Identifies a word in all its spellings: スイカ and 西瓜 have the same sound and meanings."""
    return entry_id(hiragana(entry.reading), entry.line.partition(" /")[2].removesuffix("(P)/"))


def rows(file, known, levels):
    """Sorts by frequency. Estimates the JLPT level of words that are in no wordbook: everyday words and verbs with a grammatical use, such as いる, are N5,
    frequent words and common ones in kana are N3, and others have the level of their hardest kanji."""
    def hardest(entry):
        return min((levels[letter] or 0 for letter in entry.term if letter in levels), default=3)

    def guess(entry):
        if (entry.reading if entry.in_kana else entry.term) in EVERYDAY:
            return 5
        if entry.in_kana and entry.part.startswith("v") and entry.reading in grammar:
            return 5
        return 3 if entry.in_kana or known.cost(entry) < 4500 else min(max(hardest(entry), 1), 3)

    ids, grammar = set(), {word.text for word in known.words if word.part == "動詞" and word.kind == "非自立"}
    for entry in sorted(entries(file, known), key=lambda entry: (known.cost(entry), -hardest(entry), not entry.common)):
        id = entry_id(entry.term, entry.reading)
        if id in ids:  # another word, such as the bass beside the bus
            id = entry_id(entry.term, entry.reading, entry.line)
        ids.add(id)
        yield id, entry.term, entry.reading, entry.common, guess(entry) if entry.common else 2 if entry.usual else None, entry.in_kana, entry.line, lexeme(entry)


def entry_of(data, term, reading, english):
    """The entry of a word in a wordbook. Kana may stand for several words: だんだん is 段々, "gradually", not a dialect's "thank you"."""
    wanted = set(meanings("/" + re.sub("[,;] ", "/", english)))
    found = [(id, written, line) for id, written, line in data.execute("select id, term, line from entries where reading = ? order by common desc, rowid", [reading])
             if written == term or term == reading and "(uk)" in line.split("/")[1]]
    return max(found, key=lambda entry: (bool(wanted & set(meanings(entry[2]))), entry[1] == term))[0]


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


if __name__ == "__main__":
    words_file, kanji_file, mecab, *lists, database = sys.argv[1:]
    Path(database).unlink(missing_ok=True)
    with sqlite3.connect(database) as data:
        data.execute("create table entries (id text, term text, reading text, common integer, jlptLevel integer, inKana integer, line text, lexeme text)")
        data.execute("create table kanji (character text primary key, jlptLevel integer, line text)")
        characters = kanji(kanji_file)
        data.executemany("insert or ignore into kanji values (?, ?, ?)", characters)
        levels = {character: level for character, level, _ in characters}
        data.executemany("insert into entries values (?, ?, ?, ?, ?, ?, ?, ?)", rows(words_file, Known(mecab), levels))
        data.execute("create table meanings (meaning text, entry integer, place integer, primary key (meaning, entry)) without rowid")
        data.executemany("insert or ignore into meanings values (?, ?, ?)", [
            (meaning, entry, place) for entry, line in data.execute("select rowid, line from entries")
            for place, meaning in enumerate(meanings(line))])
        for column in "id", "term", "reading", "lexeme":
            data.execute(f"create index {column}s on entries ({column})")
        for file in map(Path, lists):
            add_list(data, file)
        data.create_function("entryOf", 3, lambda *word: entry_of(data, *word))
        data.execute("alter table words add column entry")
        data.execute("update words set entry = entryOf(term, reading, en)")
