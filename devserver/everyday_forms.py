"""Everyday forms that MeCab takes for other words: 休んでない isn't from 休まる, and 洗ったら has no 洗. Their words are made cheaper, until they are read as they are meant."""
import ctypes
from array import array
from collections import defaultdict
from itertools import pairwise
from pathlib import Path

from words import KANJI, Form

# What people say behind nouns, and behind each form of a verb or adjective.
ENDINGS = {
    "連用タ接続": "て た たら たり ちゃった ちゃう とく てる てるから てた てない てください てから てもいい たの たよ",
    "連用形": "ます ました ません ましょう たい たくない すぎた すぎる ながら なさい やすい にくい 始めた 続ける",
    "未然形": "ない なかった なきゃ ないで なくて なくちゃ なければ ずに",
    "ガル接続": "そう そうだね すぎる すぎて",
    "連用テ接続": "て ない なかった",
    "*": "です だった が は を の と とか って何 ってどう どう？ どこ？ いつ？",
}
OF_KIND = {"形容動詞語幹": "そう そうだね すぎる すぎて な な人 に", "サ変接続": "した する できた できない 中"}  # behind some nouns
# Verbs that have the same form before て as before ます.
ALIKE = {**ENDINGS, "連用形": " ".join([ENDINGS["連用形"], ENDINGS["連用タ接続"]])}
ICHIDAN = {**ALIKE, "未然形": ENDINGS["未然形"] + " られる られた させる させて"}
SYSTEM = "/var/lib/mecab/dic/ipadic-utf8"
BORDER = Form("", 0, 0, 0, *["*"] * 9)  # of a text
VOICED = str.maketrans("てたちと", "でだじど")
NOUN = "熱"  # that may stand before them without a particle: 熱出しちゃった
DEEPEST, MARGIN, MOST = 40, 300, 6000  # how far to look for the right word, and by how much it may become cheaper


class Tagger:
    """MeCab with a user dictionary."""

    def __init__(self, dictionary):
        self.library = ctypes.CDLL("libmecab.so.2")
        self.library.mecab_new2.restype = ctypes.c_void_p
        self.library.mecab_nbest_sparse_tostr.restype = ctypes.c_char_p
        self.library.mecab_nbest_sparse_tostr.argtypes = ctypes.c_void_p, ctypes.c_size_t, ctypes.c_char_p
        node = r"%m,%phl,%phr,%c,%H\n"
        self.tagger = self.library.mecab_new2(rf"-r /dev/null -d {SYSTEM} -u {dictionary} --node-format={node} --unk-format={node} --eos-format=\n".encode())
        self.contexts, _, *self.connections = array("h", Path(SYSTEM, "matrix.bin").read_bytes())

    def likely(self, text, count):
        """The likeliest ways to split a text into forms."""
        for path in self.library.mecab_nbest_sparse_tostr(self.tagger, count, text.encode()).decode().split("\n\n")[:-1]:
            rows = (line.split(",") for line in path.splitlines())
            yield [Form(*row[:3], int(row[3]), *(row[4:] + ["*"] * 9)[:9]) for row in rows]  # unknown words have fewer features

    def between(self, form, following):
        return self.connections[int(form.right) + self.contexts * int(following.left)]

    def joined(self, form, ending):
        return form._replace(text=form.text + ending.text, right=ending.right, cost=form.cost + self.between(form, ending) + ending.cost, reading=form.reading + ending.reading, sound=form.sound + ending.sound)

    def cost(self, path):
        path = [BORDER, *path, BORDER]
        return sum(form.cost + self.between(before, form) for before, form in pairwise(path))


def phrases(known, terms, others):
    """What people say with these words, unless it may be two of them, as 降ります from 降る or 降りる, or begins with another word, as 従ってない."""
    meant = defaultdict(dict)
    for form in known.every:
        if len({other.reading for other in known.forms[form.base] if other.text == form.base}) > 1:
            continue  # 辛い is からい or つらい
        if form.part == "副詞" or form.kind not in ("自立", "一般", *OF_KIND) or form.base not in terms or len(form.base) == 1 or not KANJI.match(form.text):
            continue
        is_voiced = form.state == "連用タ接続" and (form.text[-1] == "ん" or form.inflection == "五段・ガ行")
        if others & {form.text + "て", form.text + "で"}:
            continue
        endings = ICHIDAN if form.inflection == "一段" else ALIKE if form.inflection == "五段・サ行" else ENDINGS
        for ending in [*endings.get(form.state, "").split(), *OF_KIND.get(form.kind, "").split()]:
            if form.part == "動詞" or form.state != "連用タ接続" or ending[0] == "た":
                meant[form.text + (ending[0].translate(VOICED) + ending[1:] if is_voiced else ending)][form.base] = form
    return {text + end: next(iter(words.values())) for text, words in meant.items() if len(words) == 1 for end in ("", "。")}


def is_of(read, form, learnt):
    """Whether MeCab has read this word, perhaps with its usual spelling as 友達 for 友だち, or a compound of it: 食べすぎる for 食べる. What learners know is no name: 出口 is an exit."""
    if read.kind == "固有名詞" and form.base in learnt:
        return False
    is_spelling = form.part == "名詞" and (read.text, read.reading) == (form.text, form.reading)
    is_compound = len(read.base) > len(form.base) and read.text.startswith(form.text)
    return read.part == form.part and (read.base == form.base or is_spelling or is_compound)


def misread(tagger, before, text, is_meant):
    """The words from the meant one on, and by how much it has to become cheaper. None if the likeliest reading has it."""
    at, (likeliest,) = bool(before), tagger.likely(before + text, 1)
    if before not in ("", likeliest[0].text) or is_meant(likeliest[at]):
        return None
    for path in tagger.likely(before + text, DEEPEST):
        if before in ("", path[0].text) and is_meant(path[at]):
            return path[at:], tagger.cost(path) - tagger.cost(likeliest) + MARGIN
    return None


def everyday_forms(dictionary, known, found, learnt):
    """The forms that the dictionary should have as well, so that each phrase has its common word."""
    terms = {entry.term for entry in found if entry.common and entry.part != "pn"} | learnt
    others = {entry.term for entry in found if entry.usual and entry.part in ("adv", "conj", "exp")}
    tagger, costs, bases = Tagger(dictionary), {}, defaultdict(set)
    for form in known.every:
        bases[form.text].add((form.base, form.part))
    for text, meant in phrases(known, terms, others).items():
        for before in ("", NOUN) if meant.part == "動詞" else ("",):
            (form, *rest), by = misread(tagger, before, text, lambda read: is_of(read, meant, learnt)) or ([None], MOST)
            if by >= MOST:
                continue
            if rest and (before or len(form.text) == 1 or len(bases[form.text]) > 1 or rest[0].kind == "接尾"):  # 始めてる has a verb, but 年の始め has none, and 駐車場 no 駐車 unlike 駐車中
                if rest[0].kind in ("自立", "一般", "代名詞"):
                    continue  # it is a word of its own
                form = tagger.joined(form, rest[0])
            same = form._replace(cost=0)
            costs[same] = min(form.cost - by, costs.get(same, form.cost))
    return [form._replace(cost=cost) for form, cost in costs.items()]
