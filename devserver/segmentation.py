#!/usr/bin/env python3
"""Builds a MeCab user dictionary with words that its own dictionary lacks, and kana spellings of common words:
segmentation.py <edict> <list of words> <MeCab's texts> <user dictionary>"""
import ctypes
import os
import re
import subprocess
import sys
import tempfile
from collections import Counter, defaultdict
from dataclasses import replace
from itertools import product
from pathlib import Path

from collocations import IDIOMS
from everyday_forms import everyday_forms
from language_model import LanguageModel
from phrases import NOUNS, Phrases
from words import HIRAGANA, KANJI, MODELS, READINGS, Known, definitions, entries, hiragana, inflected, katakana, parts

WORD = re.compile("[ぁ-ゖァ-ヺー一-鿿々ヶ]+$")
WITH_PARTICLE = re.compile("[一-鿿々ァ-ヺー][のがをにはともで][一-鿿ァ-ヺ]")
DESCRIBED_NOUN = re.compile("[一-鿿]し?い[一-鿿]+$|ある.$|[一-鿿][うくる][一-鿿]{2}$")  # 良い男, 質問がある人, 会う約束
NUMBERS = "一二三四五六七八九十何"
ROUGH = dict(zip("かがさざただなばまらわごどとそこよもろおのほぼくぐすずつぬふぶむる", "けげせぜてでねべめれえげでてせけえめれえねへべきぎしじちにひびみり"))
PARTICLES = "かどうか かもしれない かもしれません かもしれん かもしれぬ によると によりますと によれば によらず にかかわらず にもかかわらず にはいられない にはいられません に違いない につきまして につきましては をはじめ しかない とはいえ とは言え てんの てんだ てたまる てもうた てしもうた でしもうた よのう とちゃう"
# How much cheaper forms are that conversations have more often than the news from which MeCab learnt, by form and word. Sorted, so that several people can add some.
SAID = {
    ("あれ", "あれ"): 1800,
    ("あんた", "あんた"): 6000,
    ("いい", "いい"): 1500,
    ("いい加減", "いい加減"): 4500,
    ("いき", "いく"): 2000,
    ("いっ", "いく"): 2000,
    ("いつ", "いつ"): 4600,
    ("いつか", "いつか"): 3000,
    ("いら", "いる"): 1000,
    ("いり", "いる"): 1000,
    ("うち", "うち"): 1000,
    ("おき", "おき"): 2400,
    ("おき", "おきる"): 2400,
    ("おしまい", "おしまい"): 3000,
    ("おれ", "おれ"): 3000,
    ("お前", "お前"): 2000,
    ("かも", "かも"): 3000,
    ("かれ", "かれ"): 4000,
    ("き", "くる"): 2000,
    ("けが", "けが"): 3000,
    ("こい", "くる"): 3000,
    ("この", "この"): 600,
    ("ごみ", "ごみ"): 3000,
    ("じゃあ", "じゃあ"): 1500,
    ("すみません", "すみません"): 1500,
    ("それ", "それ"): 2000,
    ("それから", "それから"): 2000,
    ("たく", "たい"): 1500,
    ("ただいま", "ただいま"): 3000,
    ("たまに", "たまに"): 4000,
    ("ため息", "ため息"): 3000,
    ("っぱなし", "っぱなし"): 3000,
    ("つかれ", "つかれる"): 2000,
    ("てっ", "てく"): 3000,
    ("とき", "とく"): 5000,
    ("とこ", "とく"): 4500,
    ("どうにか", "どうにか"): 3000,
    ("なくさ", "なくす"): 4500,
    ("なくし", "なくす"): 4500,
    ("なくなっ", "なくなる"): 1500,
    ("なくなる", "なくなる"): 1500,
    ("なんで", "なんで"): 1500,
    ("なんとか", "なんとか"): 3000,
    ("はいる", "はいる"): 1700,
    ("はねる", "はねる"): 2000,
    ("ぶり", "ぶり"): 2000,
    ("ほっと", "ほっと"): 4000,
    ("まったく", "まったく"): 1000,
    ("みたい", "みたい"): 4300,
    ("めったに", "めったに"): 3000,
    ("もう一度", "もう一度"): 6500,
    ("もたれ", "もたれる"): 3000,
    ("もやし", "もやし"): 3000,
    ("もらい", "もらう"): 2500,
    ("もらう", "もらう"): 2500,
    ("よく", "よく"): 1200,
    ("わけ", "わけ"): 4600,
    ("中", "中"): 1000,
    ("今夜", "今夜"): 3000,
    ("今年", "今年"): 3000,
    ("元気", "元気"): 4000,
    ("先ほど", "先ほど"): 3000,
    ("入れ", "入れる"): 2500,
    ("入れ替え", "入れ替える"): 5000,
    ("初", "初"): 3500,
    ("別に", "別に"): 2500,
    ("吐き気", "吐き気"): 7000,
    ("回復", "回復"): 2000,
    ("大盛り", "大盛り"): 4000,
    ("千切り", "千切り"): 5000,
    ("嫌い", "嫌い"): 3000,
    ("寒気", "寒気"): 7000,
    ("帰る", "帰る"): 2000,
    ("心配", "心配"): 2000,
    ("感じ", "感じ"): 2000,
    ("本気", "本気"): 4000,
    ("来", "来る"): 2000,
    ("眠気", "眠気"): 7000,
    ("祝日", "祝日"): 3000,
    ("米", "米"): 1000,
    ("行き止まり", "行き止まり"): 4000,
    ("連れ", "連れる"): 2000,
}
# Places that Korean learners write about, which MeCab lacks or reads as Japanese ones.
KOREAN_PLACES = dict(zip("明洞 梨泰院 江南 弘大 仁寺洞 東大門 南大門 景福宮 汝矣島 狎鴎亭 三清洞 清渓川 板門店 海雲台 南浦洞 仁川 大邱 光州 慶州 全州 水原 蔚山 江陵 済州島 済州".split(),
                         "ミョンドン イテウォン カンナム ホンデ インサドン トンデムン ナンデムン キョンボックン ヨイド アックジョン サムチョンドン チョンゲチョン パンムンジョム ヘウンデ ナンポドン インチョン テグ クァンジュ キョンジュ チョンジュ スウォン ウルサン カンヌン チェジュド チェジュ".split()))
KOREAN_SURNAMES = {"李": "イ", "朴": "パク", "崔": "チェ"}
# What I and you are called in tales.
PRONOUNS = "わらわ せっしゃ それがし おぬし そなた わし".split()
HELPING = "いる ある おく みる くれる あげる もらう しまう いく くる やる".split()
KANA_BASES = {"なくなる": "無くなる", "なれる": "なる", "ついてる": "付く"}  # 慣れる is usually written in kanji
SUFFIXES = {"大": {"ダイ": 3500}, "頃": {"ゴロ": 3500}, "本": {"ホン": 500}, "風": {"フウ": 2500}}  # how much more frequent they are: 一口大, 十月頃, 3本手に入れた, 昔風
CONTRACTED = {("ところ", "非自立"): "とこ", ("られ", "接尾"): "らん", ("なかっ", "*"): "んかっ", ("なさっ", "非自立"): "なすっ"}
EXPLAINED = {"基本形": ["ん"], "連用形": ["たん"], "連用タ接続": ["たん", "だん"]}  # what んだ makes of a verb's forms


def read_alone(terms):
    """How MeCab's own dictionary reads each term, what that costs, and of how many words."""
    library = ctypes.CDLL("libmecab.so.2")
    library.mecab_new2.restype, library.mecab_sparse_tostr.restype = ctypes.c_void_p, ctypes.c_char_p
    library.mecab_sparse_tostr.argtypes = ctypes.c_void_p, ctypes.c_char_p
    tagger = library.mecab_new2(b"-r /dev/null -d /var/lib/mecab/dic/ipadic-utf8 --node-format=%f[7]+ --unk-format=?+ --eos-format=|%pc")
    read = {term: library.mecab_sparse_tostr(tagger, term.encode()).decode().split("|") for term in terms}
    return {term: (reading.replace("+", ""), int(cost), reading.count("+")) for term, (reading, cost) in read.items()}


def notions(texts):
    """What English texts are about: the beginnings of their longer words, so that "economy" and "economic" are the same."""
    return {word[:5] for text in texts for word in re.findall("[a-z]{3,}", text)}


class Vocabulary:
    def __init__(self, found, known, levels):
        self.notions = defaultdict(set)
        for entry in found:
            if entry.usual:
                self.notions[entry.term] |= notions(definitions(entry.line.partition("(2)")[0])[:3])
        self.known, self.levels = known, levels
        spoken = {(entry.term, katakana(entry.reading)) for entry in found if entry.common}
        self.spoken = {term for term, _ in spoken}
        self.endings = {word.text for word in known.words if word.kind == "接尾"}
        self.alone = {word.text for word in known.words if word.kind not in ("接尾", "数") and word.part != "接頭詞"}
        usual = {entry.term for entry in found if entry.usual} | {term for term, _ in levels}
        self.common = {term for term in self.alone if term in usual or not KANJI.search(term)}
        self.nouns = {word.text for word in known.words if word.part == "名詞" and word.kind not in ("接尾", "数", "非自立") and len(word.text) > 1} | {term for term, _ in levels if len(term) > 1}
        self.grammar = defaultdict(lambda: 20000)  # what it costs
        for form in known.every:
            if form.part in ("助詞", "助動詞", "副詞", "接続詞", "連体詞") or form.kind == "副詞可能":
                self.grammar[form.text] = min(self.grammar[form.text], form.cost if form.part in ("副詞", "接続詞") else 0)
        self.inflections = {form.text for form in known.every if form.part == "形容詞" or form.kind == "接尾" and form.state == "*" or form.kind == "非自立" and len(form.text) > 2}
        self.inflections |= {form.text + end for form in known.every if form.part in ("動詞", "形容詞") for end in EXPLAINED.get(form.state, [])}
        self.sounds = defaultdict(set)
        for word in known.words:
            self.sounds[word.text].add(word.reading)
        self.readings = {word.text: word.reading for word in sorted(known.words, key=lambda word: -word.cost) if (word.text, word.reading) in spoken}
        self.readings |= {term: katakana(reading) for term, reading in READINGS.items()}
        self.learnt = {reading for _, reading in levels}
        self.shortened = {(entry.term[:-1], entry.reading) for entry in found if HIRAGANA.match(entry.term[-1])}
        self.auxiliary = tuple(word.text for word in known.words if word.part == "動詞" and word.kind == "非自立" and len(word.text) > 1)
        self.texts = {form.text for form in known.every}
        self.helping = {form.text for form in known.every if form.kind == "非自立" and form.base in HELPING}
        self.read = read_alone({entry.term for entry in found})
        self.cheaper = Counter({form.text: cheaper_for(form) for form in known.every if is_time(form, known)} | {term: 2500 for term, _ in levels if term not in self.alone})
        self.verbs = {form.text for form in known.every if form.state == "連用形" and form.kind == "自立"}
        self.prefixes, self.model = {word.text for word in known.words if word.part == "接頭詞"}, LanguageModel()
        self.inflected = {text[0] for text in self.verbs}
        self.without = {word.text + "ない" for word in known.words if word.kind == "ナイ形容詞語幹"}
        # わけ is hardly ever 分け, and よけれ not from 避ける
        self.followers = {form.text for form in known.every if form.kind == "非自立" and form.part in ("名詞", "形容詞") and len(form.text) > 1}

    def is_glued(self, entry):
        """Whether the word contains an affix: 文化祭, 二十歳, お宅. But 五段 is one more often in 五段階."""
        term = entry.term
        return (term[0] in NUMBERS and term.lstrip(NUMBERS) in self.endings and (entry.usual or term[0] == "何") or term[0] == "お" and entry.usual and (term[1:] in self.alone or term[-1] in self.endings)
                or term[-1] in self.endings and term[:-1] in self.nouns)

    def is_two_words(self, entry):
        """Compounds that are better learnt in parts, such as 経済対策 and 森の奥, but not 巻き寿司, whose 寿司 is read ずし, nor 暗証番号: 暗証 is hardly ever alone.
        Nor those for which the dictionary doesn't speak of both parts: 正面衝突 is a head-on collision."""
        term, reading, whole = entry.term, entry.reading, notions(definitions(entry.line))
        halves = [(term[:at], term[at:]) for at in range(2, len(term)) if KANJI.search(term[at:]) or at < len(term) - 1]
        return WITH_PARTICLE.search(term) or any({first, second} <= self.common and second not in self.endings and self.sounds_like(reading, first, second) and all(self.notions[part] & whole for part in (first, second)) for first, second in halves)

    def is_better_whole(self, entry):
        """Two kanji that mean something else together, as 赤点, a failing mark, if people write it, or of which nobody would be told the first, as of 生卵."""
        whole = notions(definitions(entry.line))
        is_told = all(self.notions[part] & whole for part in entry.term)
        return entry.term[0] in self.prefixes if is_told else self.model.knows(entry.reading, entry.term)

    def sounds_like(self, reading, first, second):
        return any(katakana(reading) == start + end for start in self.sounds[first] for end in self.sounds[second])

    def cost_in_kana(self, entry):
        """The cost of the kana spelling. None where it usually is another word: どう is not 銅, いいん not 委員, わかん not 和漢."""
        kana, known = entry.reading, self.known.costs.get((entry.term, katakana(entry.reading)))
        level = self.levels.get((entry.term, kana), 0)
        if not KANJI.search(entry.term) or not HIRAGANA.match(kana) or self.grammar[kana] < (6050 if level > 4 else 20000):  # いえ is 家 more often than a conjunction
            return None
        if kana in self.inflections and (len(kana) < 3 or (entry.term, kana) not in self.levels):
            return None
        if kana in ("いたい", "あいたい", "かいたい", "おいる", "いれば", "かしてあげる", "なれる", "はいる", "はう", "そうなん", "ようご", "してん", "どうだい", "おろししょう") or entry.term[-1] == "内" and kana != "あんない":  # more often from いる, なる, おく, ない and よう
            return None
        if kana.startswith(("ない", "もう")) and (entry.term, kana) not in self.levels and not re.search("[ぁ-ゖ]", entry.term):
            return 7500 if kana.startswith("ない") and len(kana) == 3 else None  # usually the end or beginning of a phrase: ないか is rarely 内科, もうだめ never 猛打 and め
        if kana.endswith(("さん", "なん")) and (entry.term, kana) not in self.levels:  # ぞうさん is an elephant, not 増産, and 誰のせいなんだ has no 西南
            return None
        if entry.part == "vs-s" and (entry.term, kana) not in self.levels:  # お話しした has no 資する
            return None
        if entry.term.endswith("んない") and not entry.in_kana and entry.term[:-3] + "る" in self.alone:
            return None  # わかんない is from 分かる
        if entry.term in ("居なくなる", "お代わり"):  # they are no いる and 変わる
            return 3000
        if entry.term == "着る":  # きました is more often from くる
            return 9600
        if entry.part in ("n", "n-adv", "n-t") and (entry.term, kana) not in self.levels and kana in self.helping:
            return 11000  # 待ってくれ has no 暮れ
        if not entry.common and kana[-1] in "はがにともので" and kana[:-1] in self.learnt:  # せきが isn't 席画
            return None
        if entry.common:
            return min(known or 5600, 5600 if level > 4 and entry.part in NOUNS else 20000) + 2000 - 300 * level  # easier words are more frequent
        is_clear = entry.in_kana or known or len(kana) > 4 and not self.is_two_words(entry)
        return (known or 5600) + 3500 if is_clear and len(kana) > 2 else None

    def cost_without_kanji(self, entry):
        """The cost of a word without kanji: アプリ, ググる, びくびく and うっせえ, but None for phrases such as びっくりした."""
        term, is_said = entry.term, entry.part in ("int", "adv")
        if term == 2 * term[:len(term) // 2]:  # onomatopoeia: バクバク doesn't mean two tapirs
            return 3000
        if is_said and (term in self.texts or katakana(term) == term and hiragana(term) in self.texts or term[-1] in "はがも" and term[:-1] in self.learnt or any(term[:at] in self.alone for at in range(2, len(term)))):
            return None
        is_particle = term[0] in "もはがをにでと" and term[1:] in self.alone  # 今日もやる has no もやる
        if entry.part.startswith(("v1", "v5", "adj-i")) and (term in self.alone or is_particle and not entry.usual or re.match("し[たと]", term)):  # したい and しとく are from する
            return None
        if entry.usual:
            return 4000
        return 6000 if term not in self.texts and (is_said or len(term) > 2) else None

    def whole(self, term):
        """The cost of a compound: less than that of its parts, so that 利用料 is one word, but 利用料金 isn't 利用料."""
        cheaper = max((self.cheaper[part] for part in parts(term) if part != term), default=0)
        return min(self.read[term][1] - 1500 - cheaper, 5000)

    def cost(self, entry):
        """None where MeCab already segments it, or its parts, well enough."""
        term, part = entry.term, entry.part
        is_learnt, is_noun = (term, entry.reading) in self.levels, part in ("n", "vs", "adj-na", "adj-no", "n-adv")
        if term in IDIOMS:
            return self.whole(term) - 3000
        if not is_learnt and (entry.in_kana or not entry.common) and self.readings.get(term, katakana(entry.reading)) != katakana(entry.reading):
            return None  # 一時 is usually いちじ, not いっとき
        if is_learnt and term not in self.alone:
            return max(self.whole(term) - 2500, -1500) if is_noun else -1500
        if not KANJI.search(term):
            return self.cost_without_kanji(entry)
        if DESCRIBED_NOUN.match(term):
            return None
        if term[-1] == "方" and not entry.common and term[:-1] in self.verbs and katakana(entry.reading) != self.read[term][0]:  # 温泉の入り方 is no いりかた
            return None
        if entry.in_kana and part.startswith(("v1", "v5")):
            return None
        is_polite = term[0] == "ご" or term[0] == "お" and ("adj-na" in entry.line.partition(")")[0] or entry.in_kana and term not in self.alone)  # お手元 in kanji has no chopsticks
        if is_polite and not entry.usual and term[1:] in self.alone:  # ご案内 is a polite 案内, and お上手 a polite 上手
            return None
        if term[0] == "お" and not entry.usual and not KANJI.match(term[-1]) and term[:2] not in self.common:  # more often a polite verb, as in お待ちください, but お金持ち is no お金
            return None
        if term.endswith("でもあり"):  # 何でもありません
            return None
        if term.endswith("がい") and term[:-2] in self.nouns:  # 友達がいない has no true friendship
            return None
        if part.startswith(("v1", "v5")) and "?" in self.read[term][0] and (term[0] + term[2:] in self.texts or not entry.odd and term[0] not in self.inflected):  # 癒やす, of which MeCab only has 癒す, and 淹れる
            return 5000
        if term in ("間中", "日中", "食付き"):  # 休業期間中, 今日中 and 昼食付き don't have them
            return 9500
        begins_verb = {term, term + "し"} & self.verbs  # 思い出した is from 思い出す
        if is_noun and len(term) > 1 and not begins_verb and self.is_glued(entry):
            return self.whole(term)
        if term not in self.alone and term in self.known.surnames and (not entry.common or katakana(entry.reading) in self.known.surnames[term]):
            return None  # 上野, 千葉
        if term in ("お越し", "推し", "思い切って"):  # 越す, 推す and 思い切る mean something else
            return self.whole(term)
        if term in self.alone:
            reading, _, count = self.read[term]
            is_torn = entry.common and count > 1 and reading != katakana(entry.reading)  # 右上 isn't 右 and 上 as じょう
            return self.whole(term) if is_torn else None
        if entry.usual and part != "adj-na" and part[0] in "nv":
            return self.whole(term) if (len(term) > 3 or part in ("n-adv", "n-t")) and not begins_verb else 5000
        if is_noun and part != "adj-na" and len(term) > 2:
            return None if self.is_two_words(entry) else 5000
        if term in self.texts:
            return None
        if part.startswith(("v1", "v5")) and len(term) > 3 and KANJI.search(term[1:]):
            return 5000  # 割り入れる isn't 割り
        if not is_noun or not re.match("[一-鿿]{2}$", term) or not term.strip(NUMBERS) or term[0] in self.known.counters and term[1] == "半":  # 2年半
            return None
        is_misread = katakana(entry.reading) != self.read[term][0] and (term, entry.reading) not in self.shortened  # 虹色 isn't 虹 with 色 as しょく, but 傘持って has a verb, not 傘持ち
        if term[1] + "す" in self.spoken and ",vs" not in entry.line and not self.is_better_whole(entry):  # 席外して and 水足して have verbs, unlike 赤点
            return None
        return min(self.whole(term), 9000) if is_misread or self.is_better_whole(entry) else 9000  # 既読 is better than an unknown word


def part_of_idiom(entry):
    """What it inflects like: 気にする like a verb. お大事に stands before して, too, and ご愁傷様 before です, but others are only said."""
    part = re.search("exp,([a-z0-9-]+)", entry.line)
    return part[1] if part else {"に": "adv", "様": "n"}.get(entry.term[-1], "int")


def new_forms(found, known, levels):
    """Among several readings, the common word's is used. Forms of rare words don't replace those of others."""
    vocabulary, words = Vocabulary(found, known, levels), {}
    whole = {(entry.term[:-1], entry.reading) for entry in found if HIRAGANA.match(entry.term[-1]) and len(entry.term) > 3}  # お見舞い would become お見舞 and い
    found = [replace(entry, part="n") if entry.part == "exp" and re.match("何.$|何年生$|[ァ-ヺー]+$" + "|[一-鿿]の.$" * entry.common, entry.term) else entry for entry in found]  # 何日, ゲームオーバー, 目の前
    found = [replace(entry, part=part_of_idiom(entry)) if entry.term in IDIOMS and entry.part == "exp" else entry for entry in found]
    usable = [entry for entry in found if (entry.part in MODELS or entry.part == "vk" and entry.term in IDIOMS) and not entry.odd and entry.term not in ("年より", "回分", "から風") and WORD.match(entry.term) and not re.search(f"^[{NUMBERS}]分 .*[^ふぷ]ん]", entry.line) and (entry.common or (entry.term, entry.reading) not in whole)]
    for entry in sorted(usable, key=lambda entry: (READINGS.get(entry.term, entry.reading) != entry.reading, not entry.usual, not entry.usual and katakana(entry.reading) != vocabulary.read[entry.term][0])):
        is_said = entry.in_kana and entry.term in IDIOMS
        ways = [(entry.reading, vocabulary.whole(entry.term) if is_said else vocabulary.cost_in_kana(entry))]
        if READINGS.get(entry.term, entry.reading) == entry.reading:  # 何人 is no pronoun
            ways.append((entry.term, vocabulary.cost(entry)))
        if entry.usual and HIRAGANA.match(entry.reading) and (entry.part == "pn" or len(entry.reading) > 2 and not entry.part.startswith(("v1", "v5", "vs-", "adj-i"))):
            ways.append((katakana(entry.reading), 5000))  # for emphasis, such as オマエ
        for text, cost in ways:
            if text in vocabulary.without:  # しょうがない isn't しょうが
                cost = -1500
            if cost is not None:
                is_done = text == entry.term and KANJI.search(text) and entry.part == "n" and re.search(r"/\((n,|adj-no,|adj-na,)+vs[,)]", entry.line)  # 初期化します
                word = words.setdefault((text, entry.part), ("vs" if is_done else entry.part, text, katakana(entry.reading), cost))
                if text == entry.reading and entry.part in NOUNS and cost < word[-1]:  # ちち is 父 more often than 乳
                    words[text, entry.part] = (*word[:-1], cost)
    for word in words.values():
        for form in inflected(known, *word):
            if form.text not in vocabulary.followers:
                yield form
            if form.text in vocabulary.without:
                yield form._replace(text=form.text[:-2] + "ねえ")


def spoken(form):
    """Colloquial variants of a form: すげえ, すげー, スゴく and スゴイ for すごい, わかんない for わからない."""
    if form.state == "未然特殊" and form.inflection == "五段・ラ行" and len(form.text) > 2 or form.state == "体言接続特殊" and len(form.text) > 2 or form.state == "未然ウ接続" and not re.match("しょ$|たと$|[ぁ-ゖ]+も$", form.text):  # ちくしょう, 〜たところ, 今日はもう
        yield form.text
    if form.part != "形容詞" or len(form.base) < 3 and HIRAGANA.match(form.base):
        return
    stem = len(form.base) - 1
    if HIRAGANA.match(form.text):
        yield katakana(form.text[:stem]) + form.text[stem:]
    if form.state == "基本形":
        yield katakana(form.text)
        if not "ァ" <= form.text[-2] <= "ヺ" and form.text != "からい":  # お疲れー has no からい, nor 最高ー 高い
            ends = "いぃー" if form.text[-2] in "くぐすずつぬふぶむる" else "えぇー" if HIRAGANA.match(form.text[-2]) else "えぇ"
            yield from (form.text[:-2] + ROUGH.get(form.text[-2], form.text[-2]) + end for end in ends)


def evidence(found):
    """How much the dictionary tells for each reading of a noun: whether it is common, and how many compounds have it, as すいしゃ in 水車小屋."""
    nouns = defaultdict(Counter)
    for entry in found:
        if entry.part in (*NOUNS, "n-adv", "n-t") and not entry.odd:
            nouns[entry.term][katakana(entry.reading)] += 10 * entry.common
    for term, heard in [*nouns.items()]:
        for reading, at in product([*heard], range(2, len(term) - 1)):
            for part, fits in (term[:at], reading.startswith), (term[at:], reading.endswith):
                if same := [*filter(fits, nouns.get(part, ()))]:
                    nouns[part][max(same, key=len)] += 1
    return nouns


def spoken_as(form, term, reading):
    """This form of a term that is read so: 熟し has じゅくし of じゅくす."""
    stem = len(os.path.commonprefix([form.text, term]))
    spoken = reading[:len(reading) - len(term) + stem] + katakana(form.text[stem:])
    return form._replace(cost=form.cost - 1, reading=spoken, sound=spoken)


def likelier(known, found, model):
    """The common reading of a word that the texts of an input method have far more often than MeCab's: 汚す is よごす, not けがす."""
    heard = defaultdict(set)
    for entry in found:
        if entry.common and KANJI.search(entry.term) and not entry.odd:
            heard[entry.term].add(entry.reading)
    first = {word.text: hiragana(word.reading) for word in sorted(known.words, key=lambda word: -word.cost) if word.kind in ("一般", "サ変接続", "自立")}
    for term, readings in heard.items():
        mecabs = first.get(term)
        if not mecabs or len(term) == 1 and len(readings) > 1:  # 主 is しゅ, ぬし or おも
            continue
        end = -1 if HIRAGANA.match(term[-1]) else None  # the model has stems
        likelihood = {reading: model.likelihood(reading[:end], term[:end]) for reading in {*readings, mecabs}}
        usual = max(readings, key=likelihood.get)
        is_usual = model.knows(mecabs[:end], term[:end]) and (mecabs in readings or len(term) == 1)
        if not is_usual and likelihood[usual] > likelihood[mecabs] + 1:
            yield term, usual


def usual_readings(known, levels, found):
    """Prefers the reading of our list where MeCab's is about as frequent: 角 is かど, and 明後日 あさって. But 辛い is only からい beside food.
    Of others, the one for which the dictionary tells more, if MeCab hardly knows which is more frequent, or has one that isn't in the dictionary."""
    first = {word.text: word.reading for word in sorted(known.words, key=lambda word: -word.cost) if word.kind in ("一般", "サ変接続")}
    usual = {}
    for term, heard in evidence(found).items():
        reading, told = heard.most_common(1)[0]
        if first.get(term) not in heard and told > 9:
            usual[term] = reading, 2000
        elif first.get(term) in heard and told > heard[first[term]] + 1:
            usual[term] = reading, 500
    usual |= {term: (reading, 20000) for term, reading in likelier(known, found, LanguageModel()) if term[0] not in NUMBERS}
    usual |= {term: (reading, 2000) for term, reading in levels if term[0] not in NUMBERS and term != "辛い"}
    usual |= {term: (reading, 0) for term, reading in READINGS.items()}
    for term, (reading, apart) in usual.items():
        forms = defaultdict(list)
        for form in known.forms[term]:
            if form.kind not in ("接尾", "数") and (form.kind != "非自立" or term in READINGS) and form.part != "接頭詞":
                forms[form.inflection, form.state].append(form)
        stem = katakana(reading[:-1] if HIRAGANA.match(term[-1]) else reading)
        for same in forms.values():
            first = min(same, key=lambda form: form.cost)
            wanted = [form for form in same if form.reading.startswith(stem)]
            if term in READINGS:
                yield from (spoken_as(form, term, katakana(reading)) for form in same)
            elif wanted and first not in wanted and all(form.cost < first.cost + apart for form in wanted):
                yield first._replace(cost=first.cost - 1, reading=wanted[0].reading, sound=wanted[0].sound)


def in_modern_kana(forms, found):
    """MeCab spells some words as before 1946: 図形 as ヅケイ, and 預ける as アヅケル. But 縮む is ちぢむ."""
    heard = defaultdict(set)
    for entry in found:
        heard[entry.term].add(katakana(entry.reading))
    for form in forms:
        modern = form.reading.replace("ヅ", "ズ").replace("ヂ", "ジ")
        is_word = [any(word.startswith(reading[:-1]) for word in heard[form.base] | heard[form.text]) for reading in (form.reading, modern)]
        if modern != form.reading and is_word == [False, True] and form.kind != "接尾":
            yield form._replace(cost=form.cost - 1, reading=modern)


def is_time(form, known):
    return (form.part == "名詞" and (form.kind == "副詞可能" or re.match(".+中$", form.text) and form.reading.endswith("ジュウ"))
            or form.text[0] in NUMBERS and form.text.lstrip(NUMBERS) in known.counters)


def cheaper_for(form):
    """For each kanji, so that 夕暮れ isn't 夕 and 暮れ."""
    return 1800 * len(KANJI.findall(form.text))


def with_endings(known, found, levels):
    """住みたい and 楽しみたい have verbs, not 住 and みたい, though 傷みたい compares something with a wound. 正しすぎる isn't from 正す, nor 熱そう from 熱す, and 酷すぎる has no noun 酷."""
    learnt, common = {term for term, _ in levels}, {entry.term for entry in found if entry.common}
    verbs = {form.text: form for form in known.every if form.part == "動詞" and form.state in ("連用形", "未然ウ接続")}
    wish = [form for form in known.forms["たい"] if form.part == "助動詞"]
    seeming = [*(form for form in known.forms["すぎる"] if form.kind == "非自立"), *(form for form in known.forms["そう"] if form.kind == "接尾")]
    for form in known.every:
        if not KANJI.match(form.text):
            continue
        if form.state == "連用形" and form.inflection == "五段・マ行" and form.text[:-1] not in learnt:
            endings, cheaper = wish, 5000
        elif form.state == "ガル接続" and form.base in common and ({form.text, form.text + "そ"} & verbs.keys() or any(word.part == "名詞" and word.reading != form.reading for word in known.forms[form.text]) or form.text[-1] == "し"):
            endings, cheaper = seeming, 2500
        else:
            continue
        for ending in endings:
            reading = form.reading + ending.reading
            yield form._replace(text=form.text + ending.text, right=ending.right, cost=form.cost - cheaper, reading=reading, sound=reading)


def verbs_before_te(known, found):
    """押して has a verb, unless the dictionary marks the adverb as common, as 初めて."""
    common = {entry.term for entry in found if entry.common}
    verbs = {form.text + end: form for form in known.every if form.part == "動詞" and form.base in common and KANJI.match(form.text)
             for end in {"連用タ接続": "てで", "連用形": "て"}.get(form.state, "")}
    conjunctions = {word.text for word in known.words if word.part == "接続詞"}
    te = next(form for form in known.forms["て"] if form.kind == "接続助詞")
    for word in known.words:
        if word.part == "副詞" and word.text in verbs and word.text not in common | conjunctions:
            verb = verbs[word.text]
            yield verb._replace(text=word.text, right=te.right, cost=word.cost - 3500, reading=verb.reading + katakana(word.text[-1]), sound=verb.reading + katakana(word.text[-1]))


def times(known, forms):
    """When and how often, which hardly any suffix follows, as after とき: 水 is read みず in 毎日水を飲む and 二回水を飲む, not すい."""
    when = next(form for form in known.forms["とき"] if form.kind2 == "副詞可能")
    for form in [*known.every, *forms]:
        if is_time(form, known):
            yield form._replace(right=when.right, cost=form.cost - cheaper_for(form))
        elif form.kind2 == "助数詞":
            yield form._replace(right=when.right)
        elif form.part == "名詞" and form.text[0] in NUMBERS and len(form.text) > 2:  # 三日坊主
            yield form._replace(cost=form.cost - cheaper_for(form))


def particles(known):
    """Grammar that MeCab would take apart: かどう is not 稼働, and より not 寄る. Each behaves like its first particle."""
    for text in PARTICLES.split():
        particle = min((form for form in known.forms[text[0]] if form.part == "助詞"), key=lambda form: form.cost)
        yield particle._replace(text=text, cost=-7000, base=text, reading=katakana(text), sound=katakana(text))
    no, quote = (next(form for form in known.forms[text] if form.kind == kind) for text, kind in (("な", "終助詞"), ("って", "格助詞")))
    yield no._replace(text="なって", right=quote.right, cost=7700, base="なって", reading="ナッテ", sound="ナッテ")  # 泣くなって isn't from なる
    said = next(form for form in known.forms["そう"] if form.kind2 == "助動詞語幹")
    yield from (form._replace(text="だそう", right=said.right, cost=form.cost - 3000) for form in known.forms["だ"] if form.part == "助動詞" and form.state == "基本形")  # 難しいからだそうです
    yield from (form._replace(text="たそう", right=said.right, cost=form.cost - 3000) for form in known.forms["た"] if form.part == "助動詞" and form.state == "基本形")  # 倒れたそうよ has no 足す
    place = next(form for form in known.forms["ところ"] if form.kind == "非自立")
    yield from (form._replace(text="たとこ", right=place.right, cost=form.cost - 2000) for form in known.forms["た"] if form.part == "助動詞" and form.state == "基本形")  # 上がったとこの建物 has no この
    te, seeming = (next(form for form in known.forms[text] if form.kind == kind) for text, kind in (("て", "接続助詞"), ("そう", "接尾")))
    yield te._replace(text="てそう", right=seeming.right, cost=te.cost + 2000, reading="テソウ", sound="テソー")  # 溜まってそう has no adverb
    yield from (form._replace(text="来そう", right=seeming.right, cost=form.cost - 7000, reading="キソウ", sound="キソー") for form in known.forms["来る"] if form.text == "来" and form.kind == "自立" and form.state == "連用形")  # 夕立来そう isn't from 来す
    insisting = next(form for form in known.forms["よ"] if form.kind == "終助詞")
    yield from (insisting._replace(text=text, cost=4000, base=text, reading=katakana(text), sound=katakana(text)) for text in ("ったら", "ってば"))  # やめろったら！
    yield from (form._replace(kind="非自立", cost=form.cost - 1) for form in known.forms["おける"])  # 放っておけない
    yield from inflected(known, "v5k", "ほっとく", "ホットク", 1000)  # ほっといて isn't hot
    yield from inflected(known, "adj-i", "いけない", "イケナイ", 6300)  # いけない、遅刻だ has no いける
    yen = next(form for form in known.forms["円"] if form.kind2 == "助数詞")
    for change, reading in ("安", "ヤス"), ("高", "ダカ"):  # 200円安 isn't 円安
        yield yen._replace(text="円" + change, cost=5000, reading="エン" + reading, sound="エン" + reading)
    for form in known.every:
        if (form.text, form.kind) in CONTRACTED:
            yield form._replace(text=CONTRACTED[form.text, form.kind], cost=form.cost - 1500)
    yield from (form._replace(cost=form.cost - 4000) for text in ("ちゃう", "じゃう") for form in known.forms[text] if form.kind == "非自立" and form.state == "基本形")  # 帰っちゃうんだ has no 生む
    yield from (form._replace(cost=form.cost - 1, base="どこか") for form in known.forms["どっか"])  # no 読過
    yield from (form._replace(cost=form.cost - 1, base="北", reading="キタノホウ") for form in known.forms["北の方"])  # hardly ever a nobleman's wife
    prefix = min((form for form in known.forms["お"] if form.kind == "名詞接続"), key=lambda form: form.cost)
    yield prefix._replace(text="ワン", cost=3500, base="ワン", reading="ワン", sound="ワン")  # ワンサイズ has no 湾, and ワンピース no ピース
    because = next(form for form in known.forms["ん"] if form.kind == "非自立")
    yield from (form._replace(text="くるん", right=because.right, cost=form.cost - 3000) for form in known.forms["くる"] if form.kind == "非自立" and form.state == "基本形")  # 帰ってくるんだ has no くるむ
    yield from (form._replace(text="たん", right=because.right, cost=form.cost - 1600) for form in known.forms["た"] if form.part == "助動詞" and form.state == "基本形")  # 待ってたんだ has no tongue, and 猫がいたんだ no 痛む
    asking = next(form for form in known.forms["かい"] if form.kind == "終助詞")
    yield from (asking._replace(text=text, cost=5500, base=text, reading=katakana(text), sound=katakana(text)) for text in ("だい", "んだい"))  # どうだい has no 台
    will, whether = (next(form for form in known.forms[text] if form.part == part) for text, part in (("う", "助動詞"), ("か", "助詞")))
    yield will._replace(text="っか", right=whether.right, cost=-1000, base="か", reading="ッカ", sound="ッカ")  # しよっか has no 四日
    please = next(form for form in known.forms["なさる"] if form.text == "なさい" and form.kind == "非自立")
    yield please._replace(text="たまえ", cost=please.cost - 6500, base="たまう", reading="タマエ", sound="タマエ")  # 見たまえ has no 前
    yield from (form._replace(cost=form.cost - 5000) for form in known.forms["とく"] if form.kind == "非自立" and form.state == "命令ｅ")  # やめとけ solves nothing
    yield from (form._replace(cost=form.cost - 4000) for form in known.forms["く"] if form.kind == "非自立" and form.state == "未然ウ接続")  # 着てこう has no こう
    yield please._replace(text="んさい", cost=please.cost - 3000)  # 上がりんさい has no 輪栽
    even = next(form for form in known.forms["でも"] if form.kind == "副助詞")
    for what in known.forms["何"] + known.forms["なん"]:
        if what.kind == "代名詞":
            yield what._replace(text=what.text + "でも", right=even.right, cost=what.cost - 1000, base="何でも", reading="ナンデモ", sound="ナンデモ")
    yield known.forms["おはよう"][0]._replace(text="じゃあな", cost=4500, base="じゃあ", reading="ジャアナ", sound="ジャアナ")  # it has no 穴
    friend = known.forms["友達"][0]
    yield friend._replace(text="友だち", cost=friend.cost - 3000)  # 友だちがいない has no 違いない
    early = next(form for form in known.forms["相"] if form.kind == "動詞接続")
    yield early._replace(text="早", cost=2000, base="早", reading="ハヤ", sound="ハヤ")  # 早炊き isn't "already"
    for form in known.forms["いく"]:  # who うまくいった is neither skilful nor going
        if form.kind == "自立":
            yield form._replace(text="うまく" + form.text, cost=form.cost - 4000, base="うまくいく", reading="ウマク" + form.reading, sound="ウマク" + form.sound)
    for form in known.forms["てく"]:  # nor has ついてっちゃだめ
        text = "つい" + form.text
        yield form._replace(text=text, kind="自立", cost=form.cost - 4000, base="ついていく", reading=katakana(text), sound=katakana(text))
    for form in [*known.forms["くる"], *known.forms["いく"]]:  # 俺についてこい has no 着く
        if form.kind == "自立":
            cheaper = 1000 if form.state == "連用形" else 3000  # 駅についてきいた has 聞く
            yield form._replace(text="ついて" + form.text, cost=form.cost - cheaper, base="ついて" + form.base, reading="ツイテ" + form.reading, sound="ツイテ" + form.reading)
    for form in known.forms["きる"]:  # 寝坊しやがった scolds; it has no 視野
        if form.kind == "非自立":
            text = "やが" + form.text[1:]
            yield form._replace(text=text, cost=form.cost - 3000, base="やがる", reading=katakana(text), sound=katakana(text))


def mimetic(known):
    """カサつく and ベタつき have verbs, which MeCab has in hiragana, and none of 付く. べたつきのない and べたつき防止 have their nouns."""
    noun = known.forms["勇者"][0]
    for base in [*(base for base in known.forms if re.match("[ぁ-ゖ]{2}つく$", base)), "かさつく"]:
        for form in inflected(known, "v5k", base, katakana(base), 5000):
            yield from (form._replace(text=text) for text in (form.text, katakana(form.text[:2]) + form.text[2:]))
            if form.state == "連用形":
                yield from (noun._replace(text=text, cost=5000, base=base, reading=form.reading, sound=form.sound) for text in (form.text, katakana(form.text[:2]) + form.text[2:]))


def ways(known, found):
    """遊び方 and 始め方 aren't in the dictionary, but have verbs that are."""
    terms, verbs = {entry.term for entry in found}, {form.text + "方": form.base for form in known.every if form.kind == "自立" and form.state == "連用形"}
    known_ways = [word for word in known.words if word.text in verbs and word.text not in terms]
    for word in [*known_ways, known_ways[0]._replace(text="始め方")]:
        yield word._replace(cost=word.cost - 1, base=verbs[word.text])


def forced(known, found):
    """立たされる and 歩かされる are from 立つ and 歩く, unless there is a common verb such as 動かす."""
    common, made = {entry.term for entry in found if entry.common}, next(form for form in known.forms["動かす"] if form.state == "未然形")
    for form in known.every:
        if form.state == "未然形" and form.kind == "自立" and form.inflection.startswith("五段") and not form.inflection.startswith("五段・サ") and KANJI.match(form.text) and form.text + "す" not in common:
            yield made._replace(text=form.text + "さ", cost=form.cost - 1500, base=form.base, reading=form.reading + "サ", sound=form.sound + "サ")


def negated(known):
    """わからん is from わかる, and つまらん from つまらない."""
    for form in known.every:
        for ending, short in ("る", "らん"), ("ない", "ん"):
            is_verb = ending == "る" and form.inflection == "五段・ラ行" and (len(form.text) > 2 or form.text == "なる")
            if form.state == "基本形" and (is_verb or form.text.endswith("ら" + ending) and form.part == "形容詞"):
                reading = form.reading.removesuffix(katakana(ending)) + katakana(short)
                yield form._replace(text=form.text.removesuffix(ending) + short, cost=form.cost - 3000, reading=reading, sound=reading)


def said(known, found):
    """Interjections that MeCab lacks, such as おっと. They are so expensive that only punctuation tells them from other words: see `criesIn`."""
    pronoun, cry = known.forms["彼女"][0], known.forms["おはよう"][0]
    cries = {entry.term for entry in found if entry.part == "int" and WORD.match(entry.term) and not KANJI.search(entry.term)}
    cries = {spelt: term for term in sorted(cries) for spelt in (hiragana(term), katakana(term))} | {term: hiragana(term) if hiragana(term) in cries else term for term in cries}
    for word in known.words:
        if word.part == "感動詞":
            cries.pop(word.text, None)
    for text, base, model, cost in [*((text, text, pronoun, 4000) for text in PRONOUNS), *((text, base, cry, 14000 if text == katakana(text) else 20000) for text, base in sorted(cries.items()))]:  # less than an unknown cry in katakana
        yield model._replace(text=text, cost=cost, base=base, reading=katakana(text), sound=katakana(text))


def polite(known, found):
    """お待ちください has a verb, and お忙しい an adjective. MeCab takes some for nouns, which the dictionary doesn't have."""
    usual = {word.text: word.reading for word in sorted(known.words, key=lambda word: -word.cost)}
    terms, prefix = {entry.term for entry in found}, min((form for form in known.forms["お"] if form.kind == "名詞接続"), key=lambda form: form.cost)
    common = {entry.term for entry in found if entry.common}
    for word in known.every:
        is_other = word.state == "連用形" and word.inflection.startswith("五段") and word.text + "る" in common  # お降りください is from 降りる
        if word.kind == "自立" and word.state in ("連用形", "基本形") and word.base in common and not is_other and re.match("[一-鿿].*[ぁ-ゖ]$", word.text):
            text = "お" + word.text
            forms = [word._replace(left=prefix.left, cost=word.cost - 400)] if word.state == "連用形" else []
            if text not in terms or text == "お決まり":  # hardly ever a routine
                right, cheaper = (word.right, 2000) if word.part == "形容詞" else (None, 1)
                forms += [word._replace(left=noun.left, right=right or noun.right, cost=noun.cost - cheaper) for noun in known.forms[text] if usual.get(word.text, word.reading) == word.reading]
            for form in forms:
                base = text if text == "お越し" else form.base  # 越す means something else
                yield form._replace(text=text, base=base, reading="オ" + word.reading, sound="オ" + word.sound)


def polite_nouns(known, found):
    """お釣り isn't what somebody fishes, nor お疲れ only tired. `politeNoun` finds them by the mark 丁寧."""
    about, verbs, costs, noun = defaultdict(set), defaultdict(set), defaultdict(lambda: 20000), known.forms["勇者"][0]
    for entry in found:
        about[entry.term] |= notions(definitions(entry.line))
    for form in known.every:
        if form.part == "動詞" and form.kind == "自立" and form.state == "連用形":
            verbs["お" + form.text].add(form.base)
            costs["お" + form.text] = min(form.cost, costs["お" + form.text])
    for entry in found:
        main = notions(definitions(entry.line.partition("(2)")[0]))
        if entry.term in verbs and KANJI.search(entry.term) and not entry.odd and (entry.common or not any(about[verb] & main for verb in verbs[entry.term])):
            reading = katakana(entry.reading)
            yield noun._replace(text=entry.term, cost=costs[entry.term] + 600, kind2="丁寧", base=entry.term, reading=reading, sound=reading)


def after_nouns(known, found):
    """ゴミ出し has the verb 出す. As a noun, 出し is soup stock. Suffixes that are usually written in kana are rather other nouns in kanji: サヨナラ勝ち isn't ～がち."""
    nouns = {entry.term for entry in found if entry.common and entry.part in NOUNS and not entry.in_kana or re.search("[(,-](suf|ctr)[,)]", entry.line)}
    verbs = {form.text: form for form in known.every if form.state == "連用形" and form.kind == "自立" and form.inflection.startswith(("五段", "一段"))}
    in_kana = {(entry.term, katakana(entry.reading)) for entry in found if entry.in_kana and not entry.common and entry.term in nouns}
    for word in known.words:
        if word.kind == "接尾" and word.text in verbs and word.text not in nouns:
            yield verbs[word.text]._replace(left=word.left, right=word.right, cost=word.cost - 1)
        if word.kind == "接尾" and word.reading in SUFFIXES.get(word.text, ()):
            yield word._replace(cost=word.cost - SUFFIXES[word.text][word.reading])
        if word.kind == "接尾" and (word.text, word.reading) in in_kana:
            yield from (noun._replace(left=word.left, right=word.right, cost=word.cost - 1) for noun in known.words if noun.text == word.text and noun.kind == "一般")


def nouns_of_verbs(known, found):
    """打ち上げ is a party as often as a form of 打ち上げる."""
    nouns = {entry.term for entry in found if entry.common and entry.part in NOUNS}
    costs = {form.text: form.cost for form in known.every if form.part == "動詞" and form.state == "連用形" and form.kind == "自立"}
    for word in known.words:
        if word.part == "名詞" and word.text in nouns and len(word.text) > 2 and word.cost > costs.get(word.text, word.cost):
            yield word._replace(cost=costs[word.text])


def rather(known, found):
    """薄めです is no form of the verb 薄める. The dictionary has 薄め, but not 狭め, which is from 狭い."""
    terms, model = {entry.term for entry in found}, min(known.forms["元気"], key=lambda form: form.cost)
    nouns = {word.text for word in known.words if word.part == "名詞"}
    for form in known.every:
        text = form.text + "め"
        if form.part == "形容詞" and form.state == "ガル接続" and KANJI.match(text) and text not in nouns:
            yield model._replace(text=text, cost=6000, base=text if text in terms else form.base, reading=form.reading + "メ", sound=form.sound + "メ")


def partly_in_kana(known, found):
    """Verbs whose second half is in kana, as children write them: 見わたす for 見渡す."""
    heard = defaultdict(set)
    for word in known.words:
        if word.part == "動詞" and word.kind == "自立" and KANJI.match(word.text):
            heard[word.text].add(hiragana(word.reading))
    for entry in found:
        if entry.common and entry.part in MODELS and entry.part.startswith(("v1", "v5")):
            for at in range(1, len(entry.term) - 1) if KANJI.match(entry.term) else ():
                for end in heard.get(entry.term[at:], ()):
                    if entry.reading.endswith(end) and len(end) > 1:
                        for form in inflected(known, entry.part, entry.term[:at] + end, katakana(entry.reading), 4000):
                            yield form._replace(base=entry.term)


def seldom_in_kanji(known, found):
    """Words that only novels write in kanji, where MeCab sees others: 兎に角 has no rabbit, nor 矢張り an arrow. But 甘く is from 甘い, and 何の has no どの."""
    texts, readings = {form.text for form in known.every}, defaultdict(set)
    for entry in found:
        readings[entry.term].add(entry.reading)
    terms = [entry for entry in found if entry.in_kana and entry.usual and len(entry.term) > 1 and KANJI.search(entry.term) and WORD.match(entry.term)
             and entry.term not in texts and len(readings[entry.term]) == 1 and not (entry.term[-1] in "のにをはがもと" and entry.term[:-1] in texts) and not entry.term.endswith("な風に")]
    read = read_alone({entry.term for entry in terms})
    for entry in terms:
        part = {"exp": "adv", "conj": "adv", "adj-pn": "adv"}.get(entry.part, entry.part)
        reading, cost, _ = read[entry.term]
        if part in MODELS and reading != katakana(entry.reading):
            yield from inflected(known, part, entry.term, katakana(entry.reading), min(cost - 1500, 5000))


def with_less_kana(known, found):
    """閉る for 閉まる, as people wrote before, where MeCab lacks that. But 休ん is from 休む."""
    texts = {form.text for form in known.every}
    for entry in found:
        older = entry.term[0] + "る"
        if entry.common and entry.part == "v5r" and re.match("[一-鿿]まる$", entry.term) and older not in known.forms:
            yield from (form._replace(base=entry.term) for form in inflected(known, entry.part, older, katakana(entry.reading), 5000) if form.text not in texts)


def foods(known, rows):
    """りんごジュース isn't りん and ご: before katakana, foods are more frequent than grammar."""
    before, noun = min((form for form in known.forms["お"] if form.kind == "名詞接続"), key=lambda form: form.cost), known.forms["勇者"][0]
    for food in ("しょうが", "にんにく", "わさび"):  # おろししょうが has no wholesaler
        yield noun._replace(text="おろし" + food, cost=4000, base=food, reading="オロシ" + katakana(food), sound="オロシ" + katakana(food))
    made = next(form for form in known.forms["製"] if form.kind == "接尾")
    yield noun._replace(text="たん", left=made.left, cost=5500, base="タン", reading="タン", sound="タン")  # 塩たん has no past
    for term, reading, level, part, category, *_ in rows:
        if category == "food" and part == "noun" and HIRAGANA.match(reading) and len(reading) > 2:
            yield noun._replace(text=reading, right=before.right, cost=6000, base=reading, reading=katakana(reading), sound=katakana(reading))


class Able:
    """書く for 書ける, which the dictionary doesn't have. But 片づける isn't from 片づく, since it has an object, nor はじける from はじく, which few learners know."""

    def __init__(self, known, found, levels):
        self.known, self.learnt = known, {katakana(reading) for _, reading in levels}
        usual, own = [entry for entry in found if entry.usual], [entry for entry in found if entry.part == "v1" and not entry.odd]
        self.usual = {text for entry in usual for text in (entry.term, katakana(entry.reading))}
        self.own = {(text, katakana(entry.reading)): "vt" in entry.line.partition(")")[0] for entry in own for text in (entry.term, entry.reading)}

    def verb(self, form):
        base = form.base
        stem = base[:-2] + dict(zip("えけげせてねべめれ", "うくぐすつぬぶむる")).get(base[-2:-1], "") if base[-1] == "る" else ""
        if {base, katakana(base)} & self.usual:
            return None
        for verb in self.known.forms.get(stem, ()):
            if verb.text == stem and verb.inflection.startswith("五段"):
                able = verb.reading[:-1] + dict(zip("ウクグスツヌブムル", "エケゲセテネベメレ"))[verb.reading[-1]]
                has_object = self.own.get((base, able + "ル"))
                if form.reading.startswith(able) and (has_object is None or not has_object and verb.reading in self.learnt):
                    return verb
        return None


def more_forms(known, usual, every_term, usually_read, able):
    """Makes the modern verb cheaper where forms are ambiguous: 愛し is from 愛する, not 愛す, and 足り from 足りる, not 足る."""
    texts = {form.text for form in known.every}
    past = {form.text for form in known.every if form.state == "連用タ接続" and KANJI.match(form.text)}
    terms = {term for term, _ in usual}
    partly_in_kana = {word.text: word.cost for word in known.words if word.part == "名詞" and word.text not in every_term}
    of_verbs = {form.text for form in known.every if form.state == "連用タ接続" and form.part == "動詞" and form.base in terms}
    done = next(form for form in known.forms["行う"] if form.state == "連用タ接続")
    did = next(form for form in known.forms["する"] if form.inflection == "サ変・スル" and form.state == "連用形")
    for form in known.every:
        if re.match(".+合わせ", form.text) and form.text.partition("わせ")[0] + "う" in known.forms:  # 混ぜ合わせる isn't 混ぜ合う
            yield form._replace(cost=form.cost - 5000)
        if form.state == "命令ｅ" and form.kind == "自立" and KANJI.match(form.text):  # こっちを向け has no noun
            yield form._replace(cost=form.cost - 2400)
        if form.text in partly_in_kana and KANJI.match(form.text) and form.kind == "自立" and form.state == "命令ｒｏ":  # 表へ出ろ has no 出廬
            yield form._replace(cost=min(form.cost, partly_in_kana[form.text] - 3000))
        made = form.base[:-3] + dict(zip("かがさたなばまらわ", "くぐすつぬぶむるう")).get(form.base[-3:-2], "-")
        if form.part == "動詞" and form.base.endswith("せる") and KANJI.match(form.base) and form.base not in every_term and made in every_term:  # 取らせる is from 取る
            yield form._replace(cost=form.cost - 3001, base=made)
        if form.inflection == "サ変・−スル" and form.state == "未然形" and form.base[:-1] not in known.forms:  # MeCab lacks 瀕した
            yield form._replace(right=did.right, cost=form.cost - 2500, state=did.state)
        if form.part == "形容詞" and form.state == "仮定形" and KANJI.match(form.text) and form.base in terms:  # 髪が長ければ isn't from 長ける
            yield form._replace(cost=form.cost - 3000)
        if form.part == "形容詞" and form.state == "基本形" and KANJI.match(form.text) and form.text[:-1] + "っ" not in of_verbs:  # 熱っ isn't from 熱る, but 眠っ from 眠る
            yield form._replace(text=form.text[:-1] + "っ", cost=form.cost + 800, reading=form.reading[:-1] + "ッ")
        if form.state == "未然形" and re.match("[一-鿿]か$", form.text) and form.base in terms and form.kind == "自立" and any(word.part == "名詞" for word in known.forms[form.text[0]]):  # 既読付かない and 手届かない don't ask whether there is a noun
            yield form._replace(cost=form.cost - 3000)
        if form.part == "名詞" and re.match("初[一-鿿]", form.text) and form.reading.startswith("ハツ"):  # 初雪 is one word, unlike 初 in 初デート
            yield form._replace(cost=form.cost - 6000)
        if "々" in form.text[1:]:  # 時々 isn't 時 and a mark
            yield form._replace(cost=form.cost - 2500)
        if form.part == "感動詞" and form.text == "いや":  # it is no conjunction
            yield form._replace(cost=form.cost - 1500)
        if form.part == "感動詞" and re.match("[ぁ-ゖ]+[とよ]う$", form.text):  # おはよ！
            yield form._replace(text=form.text[:-1], reading=form.reading[:-1])
        if form.part == "形容詞" and re.match("[ぁ-ゖ]{3,}ない$", form.base):  # つまらなかった isn't from つまる
            yield form._replace(cost=form.cost - 5000)
        if form.inflection == "五段・ラ行特殊" and form.state == "連用形" and form.text[-1] == "い" and form.text[:-1] + "り" not in texts:  # 来てくださり isn't from 下す
            yield form._replace(text=form.text[:-1] + "り", reading=form.reading[:-1] + "リ", sound=form.sound[:-1] + "リ")
        if (form.text, form.base) in SAID:
            yield form._replace(cost=form.cost - SAID[form.text, form.base])
    for form in [*(form for form in known.every if form.kind == "自立"), *usually_read]:
        if form.state != "未然特殊" or form.text not in past:  # 頼ん is from 頼む, not 頼る
            yield from (form._replace(text=text, cost=form.cost - 3000) for text in spoken(form) if text == form.text or text not in texts)
        if form.text == "行っ" and form.base == "行く":  # 行う only after を
            yield form._replace(right=done.right, cost=form.cost - 3900)
        if verb := able.verb(form):
            cost = min(other.cost for other in known.forms[form.base] if (other.text, other.state) == (form.text, form.state))  # 弾ける is ひける
            yield form._replace(cost=cost - 1, base=verb.base, inflection=verb.inflection)
        if form.base in KANA_BASES:
            yield form._replace(cost=form.cost - 1, base=KANA_BASES[form.base])
        if form.state == "連用形" and form.inflection.startswith("五段"):
            suru = form.text[-1] == "し" and (form.text[:-1] + "する", form.reading[:-1] + "スル")
            for word in {suru, (form.text + "る", form.reading + "ル")} & usual:
                yield form._replace(base=word[0], cost=form.cost - 500)


def compile_dictionary(forms, folder, dictionary):
    with tempfile.NamedTemporaryFile("w", suffix=".csv", encoding="utf-8") as file:
        file.writelines(",".join(map(str, form)) + "\n" for form in forms)
        file.flush()
        subprocess.run(["/usr/lib/mecab/mecab-dict-index", "-d", folder, "-u", dictionary, "-f", "utf-8", "-t", "utf-8", file.name], check=True, stdout=subprocess.DEVNULL)


if __name__ == "__main__":
    words_file, list_file, folder, dictionary = sys.argv[1:]
    known = Known(folder)
    found = entries(words_file, known)
    rows = [line.split("|") for line in Path(list_file).read_text().splitlines() if line[0] != "#"]
    levels = {(term, reading): int(level) for term, reading, level, *_ in rows if level}
    categories = defaultdict(list)
    for term, _, _, part, category, *_ in rows:
        if part.startswith("noun"):
            categories[category].append(term)
    forms = [*new_forms(found, known, levels)]
    usually_read = [*usual_readings(known, levels, found)]
    forms += [*usually_read, *more_forms(known, {(entry.term, katakana(entry.reading)) for entry in found if entry.usual}, {entry.term for entry in found}, usually_read, Able(known, found, levels))]
    forms += [*said(known, found), *polite(known, found), *polite_nouns(known, found), *particles(known), *negated(known), *mimetic(known), *forced(known, found), *ways(known, found), *after_nouns(known, found), *nouns_of_verbs(known, found), *rather(known, found), *foods(known, rows), *with_endings(known, found, levels), *verbs_before_te(known, found), *partly_in_kana(known, found), *with_less_kana(known, found), *seldom_in_kanji(known, found), *times(known, forms)]
    forms += [*in_modern_kana([*known.every, *forms], found)]
    forms += [*Phrases(found, known, levels, categories, forms).forms()]
    forms += [(name, 1290, 1290, 3000, "名詞", "固有名詞", "人名", "姓", "*", "*", name, reading, reading) for name, reading in KOREAN_SURNAMES.items()]  # as 佐藤
    forms += [(place, 1293, 1293, 3000, "名詞", "固有名詞", "地域", "一般", "*", "*", place, reading, reading) for place, reading in KOREAN_PLACES.items()]  # as 京都
    # Single hiragana as a last resort. Without them MeCab reads everything after a wrong split as one unknown word.
    forms += [(chr(letter), 5, 5, 32000, "記号", "一般", *"****", chr(letter), "*", "*") for letter in range(ord("ぁ"), ord("ゖ") + 1)]
    compile_dictionary(forms, folder, dictionary)
    forms += everyday_forms(dictionary, known, found, {term for term, _ in levels})
    compile_dictionary(forms, folder, dictionary)
