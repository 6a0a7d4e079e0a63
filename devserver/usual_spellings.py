#!/usr/bin/env python3
"""Lists how the words of the dictionary are usually written, by their sound: usual_spellings.py <edict> <list of words> <everyday words> <MeCab's texts> <list>
Each row is <kana>, <spelling>, <JLPT level>, what must follow, <kind>, <kana that the language model knows> <spelling that it knows>, what it often
stands with, and "kana" if it is hardly ever in kanji. Words that are in no list for learners have level 4 if tales have them, 1 if they are common or little else sounds like them, or else 0. The kind is "name", "place", "particle",
"number", "counter", "stem" if anything may follow the stem, or empty. Only other stems and some numbers need what follows."""
import re
import sys
from collections import defaultdict
from itertools import product
from pathlib import Path

from collocations import COLLOCATIONS, COMPANY, ONLY_IN_COMPANY
from language_model import LanguageModel
from tales import TALES
from words import HIRAGANA, KANJI, MODELS, Known, entries, hiragana, lines

NOUNS = "n", "vs", "adj-na", "adj-no"
ROUGH = dict(zip("かがさざただなばまらわごどとそこよもろおのほぼくぐすずつぬふぶむる", "けげせぜてでねべめれえげでてせけえめれえねへべきぎしじちにひびみり"))  # うめえ for うまい


def levels(file, column):
    rows = [line.split("|") for line in Path(file).read_text().splitlines() if line[0] != "#"]
    return {row[0].partition("/")[0] if column == 1 else (row[0], row[1]): int(row[column]) for row in rows if row[column]}


def endings(known, part, model):
    """What may follow the stem of a verb: 書きます and 書いた, but not 書います."""
    if part == "adj-i":  # 高い and 高すぎる, but not 高人
        modern = [form for form in known.forms[model] if form.state not in ("未然ヌ接続", "命令ｅ", "文語基本形", "体言接続")]  # 痛から is no form
        return {form.text[len(model) - 1:] for form in modern if len(form.text) >= len(model)} | set("すそさみがめ")
    if part == "vs-s":  # 熱し, but not 熱い
        return {*"さしすせ"}
    if not part.startswith("v5"):
        return {""}
    ends = {form.text[len(model) - 1:]: form.state for form in known.forms[model] if len(form.text) >= len(model)}
    past = ("で", "だ") if part == "v5g" else ("て", "た", "ち", "と")
    return {end + after for end, state in ends.items() for after in (("で", "だ") if end == "ん" else past if state == "連用タ接続" else [""])}


def usual_spellings(found, known, taught, easy):
    """The level, endings and kind of each kana and spelling. Of words that inflect, it is the stem: 食べ for 食べる."""
    marked = {one.term for one in found if one.common}
    native = {one.reading for one in found if KANJI.search(one.term)}
    loanwords = {hiragana(one.written) for one in found if one.common and len(one.written) > 2 and re.match(r"(?!(.+)\1$)[ァ-ヺー]+$", one.written)} - native  # わくわく is no ワクワク
    words, likely, after = {}, set(), {part: endings(known, part, model) for part, model in {**MODELS, "v5k-s": "行く"}.items()}
    for one in found:
        reading = hiragana(one.reading)  # children's books have らーめん
        level = taught.get((one.term, one.reading)) or reading != one.reading and taught.get((one.reading, one.reading)) or (one.common or one.term not in marked) and easy.get(one.term) or one.in_kana and easy.get(one.reading) or 5 * (one.part == "num" and one.common)
        level = level or one.term[0] == "お" and easy.get(one.term[1:], 0)  # お勘定 is no お感情
        term, ends = one.term, {""}
        is_clear = len(reading) > 4 and one.part in NOUNS and re.match("(?!御)[一-鿿]{3,}$", term) or reading in loanwords  # such as 賞味期限 and ヘルメット
        if not HIRAGANA.match(reading) or one.odd or not (level or is_clear or one.usual and reading == one.reading):
            continue
        if one.part.startswith(("v1", "v5", "vk", "adj-i")) and len(reading) > 1 and term[-1] == reading[-1]:
            term, reading, ends = term[:-1], reading[:-1], after.get(one.part, ends)
        if one.part == "vs-s" and len(term) == 3:
            term, reading, ends = term[:-2], reading[:-2], after[one.part]
        if one.part == "adj-i" and level and reading[-1:] in ROUGH:  # うめえ for うまい
            words |= {(rough, rough): (5, {""}, "") for rough in (reading[:-1] + ROUGH[reading[-1]] + end for end in "えー")}
        spellings = [term] * (one.common or not one.in_kana) + [one.reading[:len(reading)]] * one.in_kana  # hardly anybody writes 御祖母ちゃん
        stems = [(written, reading) for written in spellings] + [(term, stem) for stem in ("き", "こ") if one.part == "vk"]
        for written, kana in stems:
            known_level, known_ends, known_kind = words.get((kana, written), (0, set(), ""))
            kind = "stem" if one.part.startswith(("v1", "vk")) else known_kind
            words[kana, written] = max(known_level, level, taught.get((written, kana), 0)), known_ends | ends, kind
            if is_clear or one.common and not one.in_kana:
                likely.add((kana, written))
    return words, likely


def rather_in_kana(found, taught):
    """The stems of words that texts hardly have in kanji, such as 此方 [こちら] and 出来る [できる], though there is a noun 出来."""
    words, verbs = defaultdict(set), defaultdict(set)
    for one in found:
        ending = one.part.startswith(("v1", "v5", "vk", "adj-i"))
        if (one.common or one.usual and not ending) and one.part not in ("exp", "int"):
            stem = one.reading[:len(one.reading) - ending], one.term[:len(one.term) - ending]
            (verbs if ending else words)[stem].add(one.in_kana and (one.term, one.reading) not in taught)
    return {stem for stem, ways in (words | verbs).items() if all(ways)}


def stem(word):
    """With its reading if that tells which word is meant: 着く/つく isn't 着る."""
    term, _, reading = word.partition("/")
    return (reading[:-1], term[:-1]) if reading else term[:-1]


def companies(file):
    """What each word or stem often stands with: 橋 for 渡, 上に for 置, and 紙 for 枚."""
    categories, found = defaultdict(list), defaultdict(set)
    for row in (line.split("|") for line in Path(file).read_text().splitlines() if line[0] != "#"):
        if row[3].startswith("noun"):
            categories[row[4]].append(row[0])
    for verb, particle, *nouns in map(str.split, COLLOCATIONS.strip().splitlines()):
        found[stem(verb)] |= {term.partition("/")[0] + particle.strip("がを") for noun in nouns for term in categories.get(noun, [noun])}
    for word, *others in map(str.split, COMPANY.strip().splitlines()):
        found[stem(word) if word[-1] in "うくぐすつむるい" else word] |= {*others}
    return found


def names(folder, model):
    """Names of places and people with their kind. Only those that the language model knows, since most are rare, and none that sounds like a verb, as 成増 [なります]."""
    for file, kind in ("place", "地域"), ("name", "人名"):
        for row in (line.split(",") for line in lines(Path(folder) / f"Noun.{file}.csv")):
            if row[6] == kind and KANJI.search(row[0]) and (file == "name" or len(row[0]) > 1) and not row[11].endswith("マス") and model.knows(hiragana(row[11]), row[0]):
                yield (hiragana(row[11]), row[0]), file


def changed(kana):
    """How a word may begin after another, as 会社 in りょこうがいしゃ, and 本 in さんぼん and いっぽん."""
    by = 1 * (kana[0] in "かきくけこさしすせそたちてと") or 2 * (kana[0] in "はひふへほ")
    return {chr(ord(kana[0]) + more) + kana[1:] for more in range(1, by + 1)}


DIGITS = dict(zip("いち に さん よん ご ろく なな はち きゅう".split(), "一二三四五六七八九"))
SHORT = {"いち": "いっ", "ろく": "ろっ", "はち": "はっ", "じゅう": "じゅっ", "ひゃく": "ひゃっ"}  # いっぽん, ろっぴき, はっさい
ABLE = {*"るれたてなまずばよちとそらすり！。"}  # 噛める and 噛め！, but no 噛めでした
AFTER_SHORT = "か き く け こ さ し す せ そ た ち つ てき てん と ぱ ぴ ぷ ぺ ぽ".split()


def powers(sound, written, changed):
    """None, and ひゃく, にひゃく, さんびゃく…"""
    return {"": "", sound: written} | {changed.get(one, one + sound): digit + written for one, digit in DIGITS.items() if one != "いち"}


def numbers():
    """Those below 10,000. The language model knows their last digit, but 七, 八 and 九 as 三, since its texts have them less often."""
    thousands = powers("せん", "千", {"さん": "さんぜん", "はち": "はっせん"}) | {"いっせん": "一千"}
    hundreds = powers("ひゃく", "百", {"さん": "さんびゃく", "ろく": "ろっぴゃく", "はち": "はっぴゃく"})
    ones = {"": "", **DIGITS, "よ": "四", "し": "四", "しち": "七", "く": "九"}
    known = {written: f"{kana} {written}" for kana, written in {**DIGITS, "じゅう": "十", "ひゃく": "百", "せん": "千"}.items()} | dict.fromkeys("七八九", "さん 三")
    for parts in product(thousands.items(), hundreds.items(), powers("じゅう", "十", {}).items(), ones.items()):
        kana, written = map("".join, zip(*parts))
        if not kana:
            continue
        yield kana, written, ["に", "じ", "ね", "え"] if kana[-1] == "よ" else [""], known[written[-1]]
        for end, short in SHORT.items():
            if kana.endswith(end):
                yield kana.removesuffix(end) + short, written, AFTER_SHORT, known[written[-1]]


if __name__ == "__main__":
    words_file, list_file, everyday_file, folder, spellings = sys.argv[1:]
    known, model = Known(folder), LanguageModel()
    found = entries(words_file, known)
    taught, easy = levels(list_file, 2), levels(everyday_file, 1)
    for term, _, reading in (word.partition("/") for word in TALES):
        (taught if reading else easy)[(term, reading) if reading else term] = 4
    words, likely = usual_spellings(found, known, taught, easy)
    rows = {(kana, written): (level, ends, kind, "") for (kana, written), (level, ends, kind) in words.items()}
    rows = {name: (0, {""}, kind, "") for name, kind in names(folder, model)} | rows
    common = {(one.reading, one.term) for one in found if one.common}
    for word in known.words:
        if word.kind == "接尾":  # 中 [じゅう], and what counts something
            kana, is_counter = hiragana(word.reading), word.kind2 == "助数詞"
            level, _, kind, _ = rows.get((kana, word.text), (0, "", "", ""))
            if kind != "name":
                kind = "counter" if is_counter and (level or (kana, word.text) in common) else kind
                level = max(level, 3 * is_counter)
                for sound in changed(kana) if kind == "counter" and len(kana) > 1 else ():
                    rows.setdefault((sound, word.text), (level, {""}, "changed counter", "" if model.knows(sound, word.text) else f"{kana} {word.text}"))
            rows[kana, word.text] = level, {""}, kind, ""
    for (kana, written), (level, _, kind, _) in [*rows.items()]:
        for sound in changed(kana) if level and kind in ("", "stem") and KANJI.match(written[-1]) and len(kana) > 1 else ():
            if model.knows(sound, written):
                rows.setdefault((sound, written), (level, {""}, "changed", ""))
    stems = {kana for (kana, written), (level, ends, *_) in rows.items() if level > 2 and "" not in ends and written[-1] != kana[-1]}
    for (kana, written), (level, ends, *_) in [*rows.items()]:  # the model has 書け for 書ける, but かえる is rather 帰る than 買える
        for end in ends & set("えけげせてねべめれ") if level > 2 else ():
            if kana + end not in stems and model.knows(kana + end, written + end):
                rows.setdefault((kana + end, written + end), (level, ABLE, "stem", ""))
    for (kana, written), (level, ends, kind, _) in [*rows.items()]:
        if (kana, written) in ONLY_IN_COMPANY and level:
            rows[kana, written] = level - 1, ends, kind, f"{kana} {ONLY_IN_COMPANY[kana, written]}"
    rows |= {(form.text, form.text): (5, {""}, "particle" if form.part == "助詞" else "", "") for form in sorted(known.every) if form.part in ("助詞", "助動詞") and HIRAGANA.match(form.text)}
    rows |= {(kana, written): (5, ends, "number", end) for kana, written, ends, end in numbers()}
    company, in_kana = companies(list_file), rather_in_kana(found, taught)
    lines = (f"{kana}\t{written}\t{level or 1 * ((kana, written) in likely)}\t{'' if '' in ends else ' '.join(sorted(ends))}\t{kind}\t{model}\t{' '.join(sorted(level and company.get((kana, written), set()) | company.get(written, company.get(written[:-1], set())) or ()))}\t{'kana' * ((kana, written) in in_kana)}\n" for (kana, written), (level, ends, kind, model) in sorted(rows.items()))
    Path(spellings).write_text("".join(lines))
