"""Reads words from Debian's dictionary and from MeCab's dictionary files."""
import csv
import ctypes
import re
from collections import defaultdict
from dataclasses import dataclass
from functools import cache
from pathlib import Path
from typing import NamedTuple


def lines(file):
    return Path(file).read_text("euc-jp", errors="replace").splitlines()


# How everyday words are read that other texts read otherwise. Sorted, so that several people can add some.
READINGS = {
    "その他": "そのた",
    "一分": "いっぷん",
    "一昨年": "おととし",
    "一食": "いっしょく",
    "七十": "ななじゅう",
    "万": "まん",
    "三階": "さんがい",
    "不定": "ふてい",
    "世論": "よろん",
    "世論調査": "よろんちょうさ",
    "中高": "ちゅうこう",
    "主": "ぬし",
    "乳母": "うば",
    "二人前": "ににんまえ",
    "二分": "にふん",
    "五分": "ごふん",
    "四時": "よじ",
    "仇": "かたき",
    "他": "ほか",
    "他人事": "ひとごと",
    "代": "だい",
    "仮名": "かな",
    "何人": "なんにん",
    "何人も": "なんにんも",
    "何時から": "なんじから",
    "修業": "しゅぎょう",
    "免れる": "まぬがれる",
    "八百": "はっぴゃく",
    "其処": "そこ",
    "剃る": "そる",
    "前世": "ぜんせ",
    "剥がす": "はがす",
    "十七": "じゅうなな",
    "十四": "じゅうよん",
    "十本": "じゅっぽん",
    "十歳": "じゅっさい",
    "千年": "せんねん",
    "半玉": "はんたま",
    "取り分": "とりぶん",
    "叩き": "たたき",
    "啄木鳥": "きつつき",
    "埋もれる": "うもれる",
    "声音": "こわね",
    "天日": "てんぴ",
    "嫌気": "いやけ",
    "守り": "まもり",
    "宝物": "たからもの",
    "寒気": "さむけ",
    "小人": "こびと",
    "居る": "いる",
    "居所": "いどころ",
    "屍": "しかばね",
    "山川": "やまかわ",
    "山陰": "さんいん",
    "干物": "ひもの",
    "平地": "へいち",
    "床板": "ゆかいた",
    "弄る": "いじる",
    "張り": "はり",
    "後": "あと",
    "後々": "のちのち",
    "後払い": "あとばらい",
    "従兄": "いとこ",
    "従妹": "いとこ",
    "従姉": "いとこ",
    "従弟": "いとこ",
    "手強い": "てごわい",
    "手札": "てふだ",
    "捩る": "ねじる",
    "捻る": "ひねる",
    "擦る": "こする",
    "春風": "はるかぜ",
    "木の実": "きのみ",
    "柄": "がら",
    "楓": "かえで",
    "様": "さま",
    "樽": "たる",
    "正しく": "ただしく",
    "歪む": "ゆがむ",
    "殿": "との",
    "氷上": "ひょうじょう",
    "氷水": "こおりみず",
    "永年": "ながねん",
    "河原": "かわら",
    "海豹": "あざらし",
    "温い": "ぬるい",
    "滑り": "すべり",
    "煽る": "あおる",
    "熟す": "じゅくす",
    "片": "かた",
    "獲る": "とる",
    "球": "たま",
    "田舎暮らし": "いなかぐらし",
    "疫病": "えきびょう",
    "白髪": "しらが",
    "皇女": "こうじょ",
    "直筆": "じきひつ",
    "真逆": "まぎゃく",
    "瞬く": "またたく",
    "碑": "ひ",
    "粉薬": "こなぐすり",
    "紛れ": "まぎれ",
    "細やか": "こまやか",
    "緒": "お",
    "罰": "ばつ",
    "職人気質": "しょくにんかたぎ",
    "肌寒い": "はだざむい",
    "自分勝手": "じぶんかって",
    "荷重": "かじゅう",
    "葱": "ねぎ",
    "薪": "まき",
    "血眼": "ちまなこ",
    "街中": "まちなか",
    "表": "ひょう",
    "見惚れる": "みとれる",
    "親子丼": "おやこどん",
    "言付ける": "ことづける",
    "詩歌": "しいか",
    "貴女": "あなた",
    "辛さ": "からさ",
    "連れ": "つれ",
    "逸れる": "それる",
    "重複": "ちょうふく",
    "金星": "きんせい",
    "鍛冶": "かじ",
    "長靴": "ながぐつ",
    "閾値": "しきいち",
    "雑魚": "ざこ",
    "頭数": "あたまかず",
    "額": "ひたい",
    "風車": "ふうしゃ",
    "館": "やかた",
    "高潮": "たかしお",
    "鶏肉": "とりにく",
    "黄泉": "よみ",
}
HIRAGANA, KANJI = re.compile("[ぁ-ゖー]+$"), re.compile("[一-鿿々]")


def katakana(text):
    return "".join(chr(ord(letter) + 0x60) if "ぁ" <= letter <= "ゖ" else letter for letter in text)


def hiragana(text):
    return "".join(chr(ord(letter) - 0x60) if "ァ" <= letter <= "ヶ" else letter for letter in text)


def parts(term):
    """The term itself, and all that it contains."""
    return {term[start:end] for start in range(len(term)) for end in range(start + 1, len(term) + 1)}


def definitions(line):
    """The meanings of an entry in lower case, without remarks in parentheses."""
    plain = re.sub(r"\((not)\)|\([^)]*\)", r"\1", line.partition("/")[2]).lower()  # "(not) very"
    return [" ".join(meaning.split()) for meaning in plain.split("/") if meaning.strip()]


def meanings(line):
    """The same without the "to" of verbs."""
    return [definition.removeprefix("to ") for definition in definitions(line)]


@dataclass
class Entry:
    """An entry of the dictionary: 食べる [たべる] /(v1,vt) (1) to eat/(2) to live on/(P)/"""
    line: str
    term: str
    reading: str
    part: str  # of speech, such as "v1"
    odd: bool  # archaic, rare or irregular spelling
    in_kana: bool  # usually written in kana
    common: bool
    usual: bool  # common, or known to MeCab

    @property
    def written(self):
        return self.reading if self.in_kana else self.term


def entry(line):
    head, meanings = line.split(" /", 1)
    term, _, reading = head.removesuffix("]").partition(" [")
    codes = re.match(r"(?:\((?:ateji|gikun|io)\) )*\((?:exp,(?=adj-))?([a-z0-9-]+)", meanings)
    first = meanings.split("/")[0]
    odd = bool(re.search(r"[(,](arch|obs|obsc|rare|[oi][Kk]|io)[,)]", first.replace("(io)", "") if re.fullmatch(KANJI.pattern + "+", term) else first))  # signs have 切換
    common = line.endswith("/(P)/")
    return Entry(line, term, reading or term, codes[1] if codes else "", odd, "(uk)" in first, common, common)


def entries(file, known):
    """The dictionary marks few kana words as common. MeCab's dictionary has words found in real texts: a kana word in it that isn't the reading of
    a common word counts as common too."""
    found = [entry(line) for line in lines(file)[1:]]
    uses = defaultdict(set)
    for word in known.words:
        if word.kind not in ("接尾", "非自立", "特殊") and word.part not in ("助詞", "助動詞", "フィラー"):
            uses[word.text].add((word.part, word.kind))
    for one in found:
        one.common |= READINGS.get(one.term) == one.reading
        if one.common:
            uses[one.reading].discard(known.use(one))
    for one in found:
        one.usual = one.common or one.in_kana and not one.odd and bool(uses[one.reading])
    return found


class Form(NamedTuple):
    """An inflected form in MeCab's dictionary. MeCab prefers low costs; most are between 3000 and 9000."""
    text: str
    cost: int
    part: str
    kind: str
    base: str
    reading: str


# For each part of speech a word that MeCab knows, which tells what it calls them.
MODELS = {"n": "勇者", "vs": "装備", "adj-na": "元気", "adj-no": "勇者", "n-adv": "昨日", "n-t": "昨日", "pn": "彼女", "adv": "ゆっくり", "adv-to": "ゆっくり", "int": "おはよう",
          "v1": "食べる", "v5k": "書く", "v5g": "泳ぐ", "v5s": "話す", "v5t": "待つ", "v5b": "呼ぶ", "v5m": "読む", "v5r": "取る", "v5u": "買う", "adj-i": "高い", "vs-s": "する", "vs-i": "する"}


class Known:
    """MeCab's older dictionary, without names."""

    def __init__(self, folder):
        self.forms = defaultdict(list)  # keyed by dictionary form
        for file in Path(folder).glob("*.csv"):
            for values in (line.split(",") for line in lines(file)):
                if len(values) == 13 and values[5] != "固有名詞":
                    self.forms[values[10]].append(Form(values[0], int(values[3]), *values[4:6], *values[10:12]))
        self.words = [form for forms in self.forms.values() for form in forms if form.text == form.base]
        self.costs = {(word.text, word.reading): word.cost for word in sorted(self.words, key=lambda word: -word.cost)}

    def use(self, entry):
        model = self.forms[MODELS[entry.part]][0] if entry.part in MODELS else None
        return model and (model.part, model.kind)

    def cost(self, entry):
        """Rarer words cost more."""
        return self.costs.get((entry.written, katakana(entry.reading)), 20000)


class Reader:
    """Reads a text aloud as MeCab does with the newer dictionary, which knows how words are read today, and numbers with what they count."""

    def __init__(self):
        self.library = ctypes.CDLL("libmecab.so.2")
        self.library.mecab_new2.restype = ctypes.c_void_p
        self.library.mecab_sparse_tostr.restype = ctypes.c_char_p
        self.library.mecab_sparse_tostr.argtypes = ctypes.c_void_p, ctypes.c_char_p
        self.tagger = self.library.mecab_new2(b"-r /dev/null -d /var/lib/mecab/dic/unidic")

    @cache
    def read(self, text):
        words = self.library.mecab_sparse_tostr(self.tagger, text.encode()).decode().splitlines()[:-1]
        return hiragana("".join("".join(features[20:21]) for features in csv.reader(word.partition("\t")[2] for word in words)))
