#include "devserver/text/dictionary_forms.h"
#include "devserver/text/morphemes.h"

namespace dev {

static bool isVerb(const Morpheme &word) { return word.part == "動詞" || word.part == "形容詞"; }

/// Whether a morpheme only inflects the word before it: たべ|たく|ない, 食べ|て|いる, 静か|な. But
/// 思い|出し has two verbs.
static bool inflects(const Morpheme &next, const Morpheme &before) {
    static const QStringList behindAll{"無い", "過ぎる", "為る", "為さる", "下さる"},
        connecting{"て", "ば", "と", "は", "も"}, allowing{"駄目", "行ける"}, modern{"ず", "べし"},
        copulas{"だ", "です"};  // 食べちゃだめ
    const bool isClassical = next.inflection.startsWith("文語") && !modern.contains(next.lemma);
    if (isClassical) return false;  // いつも isn't from いる
    if (next.part == "助詞") return next.kind != "格助詞" || before.lemma == "ず";
    if (copulas.contains(next.lemma) && before.part == "動詞") return false;  // 嫌いだ
    if (next.part == "接尾辞") return next.lemma != "等";                     // 若らない isn't said
    if (next.part == "助動詞" || next.kind == "助動詞語幹" || behindAll.contains(next.lemma))
        return true;
    return connecting.contains(before.lemma) &&
        (next.kind == "非自立可能" || allowing.contains(next.lemma));
}

/// Whether a form may stand before the next morpheme, or at the end: かんが is the beginning of
/// かんがえる.
static bool fits(const Morpheme &word, const Morpheme *next) {
    static const QStringList ends{"終止形", "連体形", "命令形", "意志推量形", "仮定形"},
        behindNegative{"ない", "ず", "れる", "られる", "せる", "させる"};
    const QString form = word.form.section('-', 0, 0);
    if (!next) return form.isEmpty() || ends.contains(form) || word.lemma == "だ";
    const bool isAuxiliary = next->part == "助動詞" || next->kind == "助動詞語幹";
    if (form == "仮定形") return next->lemma == "ば";
    if (behindNegative.contains(next->lemma) && form != "未然形" && word.part == "動詞")
        return false;
    if (form == "未然形" || form == "語幹") return next->part != "助詞";
    if (form == "連用形" && next->part == "助詞")
        return next->kind == "接続助詞" || next->lemma == "たり" || !isVerb(word);
    return !ends.contains(form) || next->part == "助詞" || isAuxiliary;
}

static bool isForm(const std::vector<Morpheme> &morphemes) {
    const Morpheme &word = morphemes[0];
    const bool isWhole = morphemes.size() == 1;
    if (isVerb(word) ? isWhole && word.written == word.base && !isAbleTo(word)
                     : isWhole || (word.part != "形状詞" && !word.detail.startsWith("サ変")))
        return false;
    for (size_t i = 0; i < morphemes.size(); ++i)
        if ((i && !inflects(morphemes[i], morphemes[i - 1])) ||
            !fits(morphemes[i], i + 1 < morphemes.size() ? &morphemes[i + 1] : nullptr))
            return false;
    return true;
}

/// The beginning of the dictionary's code for words that inflect like this.
static QString inflectionOf(const std::vector<Morpheme> &morphemes) {
    static const std::pair<const char *, const char *> codes[] = {{"五段", "v5"}, {"上一段", "v1"},
        {"下一段", "v1"}, {"カ行変格", "vk"}, {"サ行変格", "vs"}, {"形容詞", "adj-i"}};
    for (const auto &[type, code] : codes)
        if (morphemes[0].inflection.startsWith(type)) return code;
    if (isVerb(morphemes[0])) return "(v";  // from classical Japanese
    return morphemes[1].lemma == "為る" ? "vs" : "adj-na";
}

/// Whether it is a word that doesn't inflect here, such as あったかい, or one of which something is
/// said: いぬです isn't from いる.
static bool isSomethingElse(const std::vector<Morpheme> &morphemes) {
    static const QStringList copulas{"だ", "です", "くださる"}, nouns{"名詞", "代名詞"};
    const Morpheme &word = morphemes[0];
    if (morphemes.size() == 1) return isVerb(word) && word.written == word.base && !isAbleTo(word);
    return nouns.contains(word.part) && copulas.contains(morphemes[1].base);
}

static bool isWord(const std::vector<Morpheme> &morphemes) {
    return morphemes.size() == 1 && !isVerb(morphemes[0]) && morphemes[0].kind != "固有名詞";
}

std::vector<Json> dictionaryFormsOf(const std::string &text) {
    static const int most = 30, fewest = 8;
    auto likely = likelyMorphemesOf(QString::fromStdString(text), most);
    if (likely.empty() || likely[0].empty() || likely[0][0].part == "接頭辞") return {};  // おすし
    // きって is a stamp or from 切る, but いす hardly anything else
    if (isWord(likely[0]) || isForm(likely[0]))
        likely.resize(std::min<size_t>(likely.size(), fewest));
    std::vector<Json> forms;
    size_t place = 0;
    const auto add = [&](const QString &base, const QString &inflection, bool isLikely) {
        const Json form = {{"base", base.toStdString()}, {"inflection", inflection.toStdString()},
            {"isLikely", isLikely}};
        const auto isSame = [&](const Json &other) {
            return other["base"] == form["base"] && other["inflection"] == form["inflection"];
        };
        if (std::ranges::none_of(forms, isSame)) forms.insert(forms.begin() + place++, form);
    };
    qsizetype longest = 0;  // つかれた is from 疲れる rather than 突く
    for (const auto &morphemes : likely) {
        const Morpheme &word = morphemes[0];
        if (isSomethingElse(morphemes))
            longest = std::max(longest, word.written.size() + (morphemes.size() == 1));
        if (word.written.size() < longest || !isForm(morphemes)) continue;
        if (word.written.size() > longest) place = 0;
        longest = word.written.size();
        const bool isLikely = &morphemes == &likely[0];
        if (isAbleTo(word)) add(isKana(word.base) ? word.lemmaReading : word.lemma, "(v", isLikely);
        add(word.base, inflectionOf(morphemes), isLikely);
    }
    return forms;
}

}  // namespace dev
