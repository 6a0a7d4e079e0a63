#!/usr/bin/env python3
"""Generates the word list for handwriting recognition: words.py <edict> <list>"""
import re
import sys
from array import array
from itertools import groupby
from pathlib import Path

KNOWN, COMMON = 1, 2

AFTER_I = "ます ました ません ませんでした たい ながら".split()
AFTER_A = "ない なかった なければ れる せる".split()
STEM = ["", *AFTER_I, *"て た ない なかった なければ よう".split()]
SURU = ["する", "すれば", "できる", *("し" + end for end in STEM[1:])]
ROWS = {row[0]: row[1:] for row in "くかきけこ ぐがぎげご すさしせそ つたちてと ぬなにねの ぶばびべぼ むまみめも るらりれろ うわいえお".split()}


def godan(u, te):
    a, i, e, o = ROWS[u]
    return u, [*(a + end for end in AFTER_A), i, *(i + end for end in AFTER_I), e, e + "ば", e + "る", o + "う", te, te[:-1] + ("た" if te[-1] == "て" else "だ")]


# For each part-of-speech code of the dictionary: the ending and its inflected replacements.
FORMS = {
    "v5k": godan("く", "いて"), "v5k-s": godan("く", "って"), "v5g": godan("ぐ", "いで"), "v5s": godan("す", "して"),
    "v5t": godan("つ", "って"), "v5n": godan("ぬ", "んで"), "v5b": godan("ぶ", "んで"), "v5m": godan("む", "んで"),
    "v5r": godan("る", "って"), "v5u": godan("う", "って"),
    "v1": ("る", [*STEM, "れば", "ろ", "られる", "させる"]),
    "vk": ("来る", ["来" + end for end in [*STEM, "れば", "られる", "させる"]]),
    "vs": ("", SURU), "vs-i": ("する", SURU),
    "adj-i": ("い", "く くて くない くなかった かった ければ さ".split()),
    "adj-na": ("", ["な", "に"]),
}


def forms(text, explanation):
    for mark in re.match(r"\(([^)]*)\)|", explanation)[0].strip("()").split(","):
        ending, others = FORMS.get(mark, ("", []))
        if text.endswith(ending):
            yield from (text.removesuffix(ending) + other for other in others)


def words(file):
    """Maps each word to whether it is common. Readings of rare words are left out, as nobody writes them."""
    found = {}
    for line in Path(file).read_text("euc-jp", errors="replace").splitlines()[1:]:
        head, _, explanation = line.partition(" /")
        term, _, reading = re.sub(r"\(.*?\)", "", head).removesuffix("]").partition(" [")
        common = "/(P)/" in explanation
        found.setdefault(term[0], KNOWN)  # learners look up single kanji
        for text in [term, reading] if common else [term]:
            kind = COMMON if common and (text == term or "(uk)" in explanation) else KNOWN
            for form in [text, *forms(text, explanation)] if common else [text]:
                if re.fullmatch("[々〇ぁ-ー一-龥]{1,10}", form):
                    found[form] = max(kind, found.get(form, 0))
    return found


class Graph:
    """A trie whose nodes are shared between equal suffixes too. word_trie.h describes the file format."""

    def __init__(self, words):
        self.words, self.places = words, {}
        self.letters, self.links = array("H", [0]), array("I", [0])
        self.links[0] = self.place(sorted(words), 0)

    def place(self, words, length):
        """Adds the node for the common prefix of these words and returns its position."""
        kind = self.words[words.pop(0)] if len(words[0]) == length else 0
        after = tuple((letter, self.place(list(some), length + 1)) for letter, some in groupby(words, lambda word: word[length]))
        if (kind, after) not in self.places:
            self.places[kind, after] = len(self.letters)
            self.letters.extend([len(after), *(ord(letter) for letter, _ in after)])
            self.links.extend([kind, *(place for _, place in after)])
        return self.places[kind, after]


if __name__ == "__main__":
    edict, target = sys.argv[1:]
    graph = Graph(words(edict))
    Path(target).write_bytes(graph.links.tobytes() + graph.letters.tobytes())
