#!/usr/bin/env python3
"""Lists the words of the dictionary as MeCab finds them in texts, and teaches it to prefer everyday ones: lexicon.py <dictionary> <list> <dictionary for MeCab>
Each row of the list is <key>, <term>, <reading>, <as it is usually written>, the most usual first. The key is <lemma>/<its reading> of what is one word for
MeCab, else the text itself, with ~ if it inflects."""
import csv
import re
import sqlite3
import subprocess
import sys
import tempfile
from collections import defaultdict
from pathlib import Path

from collocations import COLLOCATIONS, GRAMMAR, IDIOMS
from words import HIRAGANA, KANJI, READINGS, hiragana

UNIDIC = "/usr/share/mecab/dic/unidic/lex_3_1.csv", "/var/lib/mecab/dic/unidic"  # its words, and compiled
TEXT, COST, PART, KIND, DETAIL, LEMMA_READING, LEMMA, BASE, BASE_READING = 0, 3, 4, 5, 6, 10, 11, 14, 25
KNOWN, COMMON = 1000, 700  # how much cheaper everyday words are than MeCab has them from its texts
INFLECTED = re.compile("v[15kz]|vs-[is]|adj-i")
ADVERBS = {"int", "adv", "conj", "pn", "adj-pn"}
FORMS = re.compile("([かがさたなばまらわ]れる|[^い]った|[れきけ]た|ない|けて|てくる|てい?る|ま(す|せん|した)|(ないで|いて|して)(くれ)?|すぎる?|過ぎる?|やすい|易い|にくい|難い|続ける|始める|終わる|かける|する|になる|[^な]くなる)$")  # 食べられる is 食べる
ENDINGS = re.compile(".(っぱなし|たて|そう|方|さ|中|時|用|後|さん|に)$")  # what can follow any word
NUMBER = re.compile("[一二三四五六七八九十][^一二三四五六七八九十]$")


def codes(line):
    """The parts of speech and remarks before the first meaning."""
    return set(re.findall(r"[^(), ]+", re.search(r" /((?:\([^)]*\) ?)*)", line)[1]))


class Entries:
    def __init__(self, data):
        data.row_factory = sqlite3.Row
        self.all = data.execute("select term, reading, common, taught, inKana, line from entries order by rowid").fetchall()
        self.easy, self.first = {term for term, in data.execute("select term from everyday")}, {}
        for entry in self.all:
            if READINGS.get(entry["term"], entry["reading"]) == entry["reading"]:
                self.first.setdefault(entry["term"], entry["reading"])
        self.readings = defaultdict(list)  # that a word usually has: UniDic reads 風 also ふう, and 故郷 ふるさと
        for entry in self.all:
            if self.is_known(entry) or READINGS.get(entry["term"]) == entry["reading"]:
                self.readings[entry["term"]].append(entry["reading"])
        for entry in self.all:
            if entry["reading"] == self.first.get(entry["term"]) and not self.readings[entry["term"]]:
                self.readings[entry["term"]].append(entry["reading"])
        for term, reading in READINGS.items():
            self.readings[term] = [reading]
        self.common = {entry["term"] for entry in self.all if entry["common"] or self.is_known(entry)}

    def is_known(self, entry):
        """Whether learners meet the word early, with this reading."""
        term, reading = entry["term"], entry["reading"]
        is_easy = term in self.easy and self.first.get(term) == reading or f"{term}/{reading}" in self.easy
        return bool(entry["taught"]) or is_easy or bool(entry["inKana"]) and reading in self.easy

    def is_whole(self, entry):
        """Whether a term of several morphemes is rather learnt as one word, unlike 経済対策 and 手紙を出す."""
        term, kinds, is_known = entry["term"], codes(entry["line"]), self.is_known(entry)
        if entry["taught"] or {term, entry["reading"]} & IDIOMS or NUMBER.match(term):
            return True
        if FORMS.search(term) and not ((is_known or entry["common"]) and kinds & ADVERBS):
            return False
        if is_known:
            return True
        if ENDINGS.search(term) and not entry["common"] or re.match("[おご御]", term):
            return False
        if re.search("[０-９]", term) or "exp" in kinds and not kinds & ADVERBS and not (entry["common"] and not term.startswith("事") and (entry["inKana"] or re.search("[をに]..", term))):
            return False
        if not entry["common"] and ("exp" in kinds or kinds & ADVERBS or HIRAGANA.match(term)):
            return False
        if entry["inKana"] or HIRAGANA.match(term):
            return bool(kinds & ADVERBS or kinds & {"n"} or KANJI.search(term) and "exp" in kinds)
        is_two_words = any(term[:cut] in self.common and term[cut:] in self.common for cut in range(2, len(term) - 1))
        return bool(entry["common"]) or len(term) > 2 and not is_two_words


def words_of_mecab():
    with open(UNIDIC[0]) as lines:
        for line in lines:
            yield line, next(csv.reader([line])) if '"' in line else line.split(",")


def lemmas_and_prices(entries):
    """How MeCab tells the dictionary's words, and its rows of everyday ones with lower costs."""
    cheaper, terms = {}, set()
    for entry in entries.all:
        reading = hiragana(entry["reading"])
        terms.add((entry["term"], reading))
        if entry["inKana"]:
            terms.add((entry["reading"], reading))
        price = KNOWN if entries.is_known(entry) else COMMON * entry["common"]
        if price:
            cheaper[entry["term"], reading] = max(price, cheaper.get((entry["term"], reading), 0))
    lemmas, rows = defaultdict(dict), []
    for line, row in words_of_mecab():
        word = row[BASE], hiragana(row[BASE_READING])
        if word not in terms or row[DETAIL] == "人名":
            continue
        if row[TEXT] == row[BASE] and (row[PART] != "動詞" or row[LEMMA_READING] == row[BASE_READING]):  # 書ける is a form of 書く
            lemmas[word][f"{row[LEMMA].partition('-')[0]}/{hiragana(row[LEMMA_READING])}"] = None
        if word in cheaper and row[PART] != "接尾辞" and row[KIND] != "固有名詞" and (KANJI.search(row[TEXT]) or row[PART] == "形容詞" and len(row[TEXT]) > 2):
            fields = line.split(",", COST + 1)
            rows.append(",".join([*fields[:COST], str(int(fields[COST]) - cheaper[word]), fields[COST + 1]]))
    return lemmas, rows


def compile_dictionary(rows, file):
    with tempfile.NamedTemporaryFile("w", suffix=".csv") as source:
        source.writelines(rows)
        source.flush()
        command = "/usr/lib/mecab/mecab-dict-index", "-d", UNIDIC[1], "-u", file, "-f", "utf-8", "-t", "utf-8", source.name
        subprocess.run(command, check=True, capture_output=True)


def keys(entries, entry, lemmas):
    """What the word may look like in texts."""
    term, reading, is_known = entry["term"], entry["reading"], entries.is_known(entry)
    in_kana = entry["inKana"] and (entry["common"] or is_known)
    kinds = codes(entry["line"])
    inflects = "~" if any(map(INFLECTED.match, kinds)) else ""
    for text in dict.fromkeys(([term] if is_known or not entry["inKana"] or not re.search("[とでにす]$", term) else []) + ([reading] if in_kana else [])):
        alone = lemmas.get((text, hiragana(reading))) or lemmas.get((re.sub("じる$", "ずる", text), hiragana(re.sub("じる$", "ずる", reading))), ())
        yield from alone
        if inflects and alone and (is_known or entry["common"]) and re.search("[かがさたなばまらわ]す$", text):
            if text[:-1] + "せる" not in entries.first:
                yield inflects + text[:-1] + "せる"  # 動かせます isn't from 動く
        if len(text) > 1 and (not alone or is_known and (KANJI.search(text) or kinds & ADVERBS) or NUMBER.match(term)) and not text.endswith("は") and (KANJI.search(text) or kinds & ADVERBS or len(text) > 3) and entries.is_whole(entry):  # 今日は is rarely こんにちは
            yield inflects + text
            if text.startswith("ついて"):
                yield inflects + "に" + text  # について is only grammar
            if inflects and term.endswith("らない"):
                yield from (inflects + text[:-2] + "ぬ", inflects + text[:-3] + "んない")  # つまらん, つまんない
            if inflects:  # who speaks often leaves out particles: 風邪ひいた
                yield inflects + re.sub("(?<!^)[をが](?!$)", "", text, count=1)


def collocations(entries, data):
    """Which verb or adjective is meant beside a thing."""
    usual, categories = {}, defaultdict(list)
    for entry in reversed(entries.all):
        written = [entry["reading"]] * entry["inKana"] + [entry["term"], f"{entry['term']}/{entry['reading']}"]
        usual |= dict.fromkeys(written, (entry["term"], entry["reading"]))
    for term, category in data.execute("select term, category from words where part like 'noun%'"):
        categories[category].append(term)
    for verb, _, *nouns in map(str.split, COLLOCATIONS.strip().splitlines()):
        term, reading = usual[verb]
        for noun in (one.partition("/")[0] for noun in nouns for one in categories.get(noun, [noun])):
            yield f"{noun}>{reading}", term, reading, term


if __name__ == "__main__":
    database, file, dictionary = sys.argv[1:]
    data = sqlite3.connect(database)
    entries = Entries(data)
    lemmas, cheaper = lemmas_and_prices(entries)
    compile_dictionary(cheaper, dictionary)
    rows = [(phrase, "", "", "") for phrase in GRAMMAR]
    for entry in entries.all:
        term, reading = entry["term"], entry["reading"]
        usual = entry["taught"] or (reading if entry["inKana"] else term)
        rows += [(key, term, reading, usual) for key in keys(entries, entry, lemmas)]
    rows += [(f"={term}", term, reading, term) for term, readings in entries.readings.items() if KANJI.search(term) for reading in readings]
    rows += collocations(entries, data)
    Path(file).write_text("".join("\t".join(row) + "\n" for row in sorted(dict.fromkeys(rows), key=lambda row: row[0].encode())))
