"""Words for sentences in kana, as in the first lessons of textbooks: there そうじ is as frequent as 掃除 elsewhere."""
from collections import defaultdict

from words import HIRAGANA, KANJI, hiragana, katakana

# How much more often a word is meant than others that sound the same. そば is a noodle only if somebody eats it.
USUALLY = {"起きる": 3500, "行く": 1500, "入る": 3000, "晴れる": 2000, "生きる": -3000, "零": -5000, "遭難": -5000, "三次": -5000, "一敗": -5000, "加算": -6000, "試算": -6000, "言う": -1500, "十字": -5000, "救済": -5000, "買い手": -5000, "読む": 1500, "帰る": 4500, "見る": 2500, "観る": -3000, "同市": -6000, "三時": -5000, "ただいま": 2500, "箸": -1500, "蕎麦": -4000}


def everyday_words(levels, easy, found):
    """Spelling and reading, with the level of each, unless an easier word sounds so: せんたく is 洗濯, not 選択, and いつ not 何時.
    Single kana are particles more often."""
    words = {(one.written, one.reading): 0 for one in found if one.usual and len(one.reading) > 2}
    words |= levels | {(one.term, one.reading): easy[one.term] for one in found if one.common and one.term in easy} | {("側", "そば"): 5, ("お前", "おまえ"): 5}
    written_so, easiest = {term for term, _ in levels} | set(easy), defaultdict(int)
    for (_, reading), level in words.items():
        easiest[reading] = max(easiest[reading], min(level, 4))
    return {(term, reading): level for (term, reading), level in words.items() if HIRAGANA.match(reading) and level >= easiest[reading]
            and (len(reading) > 2 if term == reading else len(reading) > 1 and reading not in written_so)}


def in_kana(forms, phrases, grammar, words):
    """The forms of these words as they sound. Their base form keeps its kanji, which tells words apart that sound alike."""
    stems = defaultdict(list)
    for (term, reading), level in words.items():
        stems[term].append((katakana(reading[:-1] if HIRAGANA.match(term[-1]) else reading), level, 300 * level + 400 * max(len(reading) - 3, 0) + USUALLY.get(term, 0)))
    spelt_so = {form.text for form in forms}  # もうだ is no 猛打
    for form in forms:
        text = hiragana(form.reading)
        if form.kind in ("接尾", "非自立", "数") or text in grammar or text == "わけ" or form.text == text and KANJI.search(form.base):
            continue
        for stem, level, cheaper in stems.get(form.base, ()):
            if form.reading.startswith(stem) and (level or text in spelt_so):
                cost = max(form.cost, 3000) if form.part == "動詞" else form.cost
                yield form._replace(text=text, cost=cost - cheaper + 2000 * is_able(form, stem))
    for text, left, right, cost, *features in phrases:
        noun, reading = features[-4:-2]
        if not KANJI.search(text):
            cheaper = (5000 if text[0] == "を" else 1500) if not noun else 8500 if (noun, hiragana(reading)) in words or not KANJI.search(noun) else 4000
            yield text, left, right, cost - cheaper, *features


def is_able(form, stem):
    """Whether it means being able to, as 送れた beside 遅れた."""
    return form.inflection.startswith("五段") and form.reading[len(stem):len(stem) + 1] in set("エケゲセテネベメレ") and not form.state.startswith(("仮定", "命令"))
