"""Phrases that tell which words stand there: かく isn't 書く in 汗をかく, and 空く is read すく in お腹が空く."""
import re
from collections import defaultdict
from itertools import product
from typing import NamedTuple

from collocations import COLLOCATIONS
from words import HIRAGANA, KANJI, MODELS, Entry, entry, hiragana, inflected, katakana, meanings

MISSING = ["表に出る [おもてにでる] /(exp,v1) to go outside/"]
BEFORE_PARTICLE = {"米を": "米/コメ", "米の": "米/コメ", "そばに": "側/ソバ", "そばにする": "蕎麦/ソバ"}
AFTER_PARTICLE = {"にはいる": "はいる", "にはまる": "はまる", "にいたい": "いる", "がいたい": "いたい", "でいたい": "いる", "がくる": "くる", "にくる": "くる", "をきる": "きる", "をおく": "おく", "をつく": "突く/つく", "をいう": "いう", "といい": "いい", "のそば": "側/そば", "の下": "下/した", "を下": "下/した", "はなん": "なん", "においで": "おいで"}  # what kana mean there: 入る, not は and いる
ENDINGS = {"未然形": ("ない", 700), "連用形": ("ます", 3700), "連用タ接続": ("た", 2600)}  # what tells a verb's form from other words, and how much cheaper both are
NOUNS, INFLECTED = ("n", "vs", "adj-na", "adj-no"), ("v1", "v5", "adj-i")


class Phrase(NamedTuple):
    entry: Entry  # of the phrase, or else of its verb
    part: str
    noun: str
    noun_reading: str
    particle: str
    verb: str
    verb_reading: str


class Phrases:
    def __init__(self, found, known, levels, categories, forms):
        """The forms are those that are added to MeCab's own."""
        self.found, self.known, self.levels, self.categories, self.added = found, known, levels, categories, forms
        self.particles = {word.text for word in known.words if word.part == "助詞"}
        self.costs, self.heard = defaultdict(lambda: 7000), defaultdict(set)
        for form in [*known.words, *forms]:
            if form.text == form.base and form.part in ("名詞", "動詞", "形容詞") and form.kind not in ("接尾", "非自立", "数"):
                self.costs[form.text] = min(form.cost, self.costs[form.text])
                self.heard[form.text, form.part != "名詞"].add(form.reading)
        self.mistaken = set(known.forms) - {one.term for one in found}  # お気 is no word
        self.texts = {form.text for form in known.every}
        self.in_kana = {(one.term, one.reading) for one in found if one.in_kana and one.common}
        self.verbs = defaultdict(list)  # common ones by reading
        self.readings, self.common = defaultdict(set, {word: set(readings) for word, readings in self.heard.items()}), defaultdict(dict)
        for one in found:
            inflects = one.part.startswith(INFLECTED)
            if one.part in NOUNS or inflects and one.common:
                self.readings[one.term, inflects].add(katakana(one.reading))
                if one.common:
                    self.common[one.reading, inflects][one.term] = meanings(one.line)
                if inflects:
                    self.verbs[one.reading].append(one)

    def is_unclear(self, kana):
        """Whether several common verbs sound so."""
        return len({tuple(meant) for meant in self.common[kana, True].values()}) > 1

    def of_dictionary(self):
        """Phrases that have an entry, such as 汗をかく [あせをかく]."""
        usual = {word.text: word.kind for word in sorted(self.known.words, key=lambda word: -word.cost) if word.part == "名詞"}
        for one in [*self.found, *map(entry, MISSING)]:
            part = re.search(r" /\((?:exp,(v1|v5[a-z]|adj-i)|(v1|v5[a-z]),exp)[,)]", one.line)
            if not part or one.odd or (part[1] or part[2]) not in MODELS:
                continue
            for particle in re.finditer("[をがにでと]", one.term):
                noun, verb = one.term[:particle.start()], one.term[particle.end():]
                if usual.get(noun) == "非自立" or (particle[0] + verb, True) in self.readings:  # ことがある is grammar; できる has no particle
                    continue
                for reading in self.readings.get((verb, True), ()):
                    start = katakana(one.reading).removesuffix(katakana(particle[0]) + reading)
                    if start in self.readings.get((noun, False), ()):
                        yield Phrase(one, part[1] or part[2], noun, start, particle[0], verb, reading)

    def of_remarks(self):
        """What a common verb goes with, as the dictionary says in parentheses: 降る is "to fall (of rain, snow, ash, etc.)"."""
        nouns, verbs, learnt = defaultdict(list), defaultdict(dict), {term for term, _ in self.levels}
        for one in self.found:
            if (one.term, one.reading) in self.levels and one.part in NOUNS:
                for meaning in meanings(one.line)[:2]:
                    nouns[meaning.rstrip("s")].append((one.term, katakana(one.reading)))
        for one in self.found:
            if not one.common or one.part not in MODELS or not one.part.startswith(("v1", "v5")) or one.term in learnt and (one.term, one.reading) not in self.levels:
                continue
            for meaning in one.line.split("/")[1:] if self.is_unclear(one.reading) or len(self.heard[one.term, True]) > 1 else ():
                if codes := re.match(r"\(v[^)]*\)", meaning):
                    particle = "を" if "vt" in codes[0] else "が"
                for thing in re.split(", | and | or ", ", ".join(re.findall(r"\(([^)]+)\)", meaning))):
                    for noun in nouns.get(re.sub(r"^((e\.g\.|i\.e\.|esp\.|of|an?|the) )*", "", thing).rstrip("s"), ()):
                        verb = self.verb_that_means(meanings("/" + meaning), one)
                        verbs[one.reading, particle, noun][verb.term] = verb
        for (reading, particle, noun), found in verbs.items():
            if len({tuple(meanings(one.line)) for one in found.values()}) == 1:
                one = max(found.values(), key=lambda one: self.levels.get((one.term, reading), 0))
                yield Phrase(one, one.part, *noun, particle, one.term, katakana(reading))

    def of_everyday_words(self):
        known = sorted(self.found, key=lambda one: ((one.term, one.reading) in self.levels, one.common))
        usual = {one.written: one for one in known} | {f"{one.term}/{one.reading}": one for one in known} | {one.term: one for one in known}
        for verb, particle, *nouns in map(str.split, COLLOCATIONS.strip().splitlines()):
            one = usual[verb]
            for noun in (term for noun in nouns for term in self.categories.get(noun, [noun])):
                yield Phrase(one, one.part, noun.partition("/")[0], katakana(usual[noun].reading), particle, one.term, katakana(one.reading))

    def verb_that_means(self, meaning, verb):
        """Of verbs that sound the same, the one that mainly means this: "to turn on (light)" is 点ける, though 付ける has it too."""
        main = [one for one in self.verbs[verb.reading] if meanings(one.line)[:1] == meaning and f" to {meaning[0]}/" in one.line]
        return main[0] if main and meanings(verb.line)[:1] != meaning else verb

    def forms(self):
        """All forms of the phrases. They have more features than other forms: the noun as written, its base form and reading, the verb as written,
        and the reading of its base form."""
        alike, done, everyday = defaultdict(list), set(), [*self.of_everyday_words()]
        self.everyday = {(phrase.noun, phrase.particle, phrase.verb) for phrase in everyday}
        meant = {(phrase.noun, phrase.particle, phrase.verb): phrase.noun_reading for phrase in everyday}  # who says 音を上げて rarely means ね
        for phrase in [*self.of_dictionary(), *self.of_remarks(), *everyday]:
            if meant.get((phrase.noun, phrase.particle, phrase.verb), phrase.noun_reading) != phrase.noun_reading:
                continue
            alike[phrase.noun_reading, phrase.particle, phrase.verb_reading].append(phrase)
        for phrases in alike.values():
            for phrase in phrases:
                in_katakana = [phrase.noun_reading] * ((phrase.noun_reading, False) in self.heard)  # アクを取る
                for noun, verb in product((phrase.noun, hiragana(phrase.noun_reading), *in_katakana), (phrase.verb, hiragana(phrase.verb_reading))):
                    if (noun, phrase.particle, verb) not in done:
                        done.add((noun, phrase.particle, verb))
                        yield from self.forms_written(noun, verb, phrase, phrases)
        for text, word in AFTER_PARTICLE.items():
            base, _, reading = word.partition("/")
            particle = next(form for form in self.known.forms[text[0]] if form.kind == {"の": "連体化", "は": "係助詞"}.get(text[0], "格助詞"))
            for form in [*self.known.forms[text[1:]], *(form for form in self.added if form.base == text[1:])]:
                if form.state in ("未然ウ接続", "未然ヌ接続", "ガル接続") or form.part == "接頭詞":  # をおこなう isn't from 置く, がいたから and がいたはず not from 痛い, and を下げろ has no prefix
                    continue
                yield (*form._replace(text=text[0] + form.text, left=particle.left, cost=particle.cost + form.cost - 6200, base=base), "", "", "", form.text, katakana(reading or base))
        def cheapest(text, *kinds):
            return min((form for form in self.known.forms[text] if form.kind in kinds), key=lambda form: form.cost)

        for text, word in BEFORE_PARTICLE.items():
            written, after = re.fullmatch("(.+?)(には|にする|.)", text).groups()
            noun = cheapest(written, "非自立", "一般")
            if after == "にする":
                for form in (form for form in self.known.forms["する"] if "特殊" not in form.state):
                    yield (*form._replace(text=written + "に" + form.text, left=noun.left, cost=form.cost - 2000), written, *word.split("/"), form.text, "スル")
            else:
                yield (*cheapest(text[-1], "係助詞", "格助詞", "連体化")._replace(text=text, left=noun.left, cost=3800, base=after), written, *word.split("/"), after, katakana(after))

        common, usual = {one.term for one in self.found if one.common}, {word.text: word for word in sorted(self.known.words, key=lambda word: -word.cost) if word.kind == "一般"}
        for word in self.known.words:  # 野菜は種を取る has no は種
            noun = usual.get(word.text[1:])
            if word.part == "名詞" and word.text[:1] in "はがもと" and noun and noun.part == "名詞" and KANJI.match(noun.text) and word.text not in common:
                particle = next(form for form in self.known.forms[word.text[0]] if form.kind == {"は": "係助詞", "も": "係助詞"}.get(word.text[0], "格助詞"))
                yield (*noun._replace(text=word.text, left=particle.left, cost=word.cost - 3000), "", "", "", noun.text, noun.reading)

        terms, nouns = {text for one in self.found for text in (one.term, one.reading)}, {reading for _, reading in self.levels}
        for word in self.known.words:
            noun, particle = word.text[:-1], word.text[-1:]
            if word.part == "副詞" and word.text not in terms and noun in nouns and particle in "とに":  # ちちと has 父, since the dictionary lacks that adverb
                last = next(form for form in self.known.forms[particle] if form.kind == "格助詞")
                yield (*last._replace(text=word.text, left=self.known.forms["勇者"][0].left, cost=word.cost - 2500), noun, noun, katakana(noun), particle, katakana(particle))

    def forms_written(self, noun, verb, phrase, phrases):
        in_kana = HIRAGANA.match(verb)
        if noun != phrase.noun and in_kana and phrase.entry.part == "exp" and (phrase.noun, noun) not in self.levels and (phrase.noun, noun) not in self.in_kana:
            return  # えんをはらう isn't 宴を張る, but いびきをかく 鼾をかく
        base, reading = self.word_meant(verb, phrase, phrases)
        others = self.common[hiragana(noun), False]
        is_one_word = phrase.entry.part == "exp" and others and not any(one.noun in others for one in phrases)  # あく isn't 悪 in あくを取る
        if is_one_word:
            base, reading = phrase.entry.term, katakana(phrase.entry.reading)
        elif phrase.entry.part == "exp" and base == verb and not in_kana and not HIRAGANA.match(noun) and len(self.heard[noun, False]) < 2 and len(self.heard[verb, True]) < 2:
            return
        is_one_word = is_one_word or base.startswith("気")  # 気をつける has no spirit
        meant = next((one.noun for one in phrases if (one.noun, noun) in self.levels), phrase.noun)
        cost = min(self.costs[noun], self.costs[phrase.noun]) + min(self.costs[one.verb] for one in phrases) - (6300 if in_kana or phrase.entry.part == "exp" else 7500)
        if noun != phrase.noun and HIRAGANA.match(noun):
            cost += 2500
        if phrase.part == "adj-i":  # 天気がよい doesn't contain 気がよい
            cost += 500
        for form in self.forms_of_verb(verb, phrase, cost):
            is_clear = form.state == "連用タ接続" or not {form.text, form.text + "て"} & self.particles  # ご飯のみ has no 飲む, but 汗かいた かく
            is_clear = is_clear and not (form.state == "基本形" and form.text + "ん" in self.texts)  # nor 足むくんでる 向く
            for particle in (phrase.particle, "") if in_kana and phrase.particle in "をが" and is_clear else phrase.particle:
                text = noun + particle + form.text
                whole = form._replace(text=text, left=self.known.forms["勇者"][0].left, cost=form.cost + 3000 * (not particle), base=base)
                if is_one_word:
                    whole = whole._replace(reading=katakana(phrase.noun_reading + particle) + form.reading)
                for before in ("", "お") if "お" + noun in self.mistaken else ("",):
                    parts = ("", "", "", before + text) if is_one_word else (before + noun, meant, phrase.noun_reading, form.text)
                    yield (*whole._replace(text=before + text), *parts, reading)

    def forms_of_verb(self, verb, phrase, cost):
        """MeCab knows which forms of a verb are more frequent: つき is cheaper than つく."""
        own = {(form.inflection, form.state): form.cost for form in self.known.forms[verb] if form.part == "動詞" and form.kind == "自立"}
        for form in inflected(self.known, phrase.part, verb, phrase.verb_reading, cost):
            usual = own.get((form.inflection, "基本形"), 0)
            form = form._replace(cost=min(form.cost, cost + own.get((form.inflection, form.state), usual) - usual))
            is_particle = {phrase.particle + form.text, phrase.particle + form.text + "て"} & self.particles
            if not is_particle and (form.state != "未然形" or not self.verbs.get(form.text + "う")):
                yield form
                continue
            # によって has no verb, but 駅についた has, and 嘘をつかない, though 薬をもらう isn't from 盛る
            ending, cheaper = ENDINGS.get(form.state, ("", 0))
            for end in self.known.forms[ending]:
                if end.part == "助動詞" and end.text[0] == ending[0]:
                    reading = form.reading + end.reading
                    yield form._replace(text=form.text + end.text, right=end.right, cost=form.cost - cheaper, reading=reading, sound=reading)

    def word_meant(self, verb, phrase, phrases):
        """The base form of the verb and its reading, or those of the phrase if the verb means something else without it."""
        named = [one.entry for one in phrases if one.entry.part == "exp"]
        kanji = [one.verb for one in phrases if not HIRAGANA.match(one.verb)]
        everyday = [one for one in phrases if (one.noun, one.particle, one.verb) in self.everyday]
        if HIRAGANA.match(verb) and everyday and not any(one.common for one in named):  # きをきる is 切る rather than 伐る
            return everyday[0].verb, phrase.verb_reading
        if HIRAGANA.match(verb) and kanji and self.is_unclear(verb):
            meant = {meaning for one in named for meaning in meanings(one.line)}
            for one in kanji:
                if not named or meant & set(self.common[verb, True].get(one, ())[:1]):
                    return one, phrase.verb_reading
        elif not any(one.common or phrase.noun == "気" for one in named):  # 気 means something else in each phrase
            return verb, phrase.verb_reading
        name = min(named, key=lambda one: (not one.common, not one.term.endswith(hiragana(phrase.verb_reading)), not one.term.startswith(phrase.noun)))
        return name.term, katakana(name.reading)
