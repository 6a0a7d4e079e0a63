#include "devserver/text/dictionary_forms.h"
#include "devserver/text/morphemes.h"

namespace dev {

/// Whether a morpheme only inflects the words before it: たべ|たく|ない, 食べ|て|いる, 静か|な.
static bool inflects(const Morpheme &morpheme) {
    static const QStringList endings{"接続助詞", "終助詞", "副助詞", "助動詞語幹", "非自立可能"};
    return morpheme.part == "助動詞" || morpheme.part == "接尾辞" ||
        endings.contains(morpheme.kind) || morpheme.lemma == "為る";
}

/// Whether a form may end so: かんが is the beginning of かんがえる.
static bool isComplete(const Morpheme &last) {
    return !last.form.startsWith("未然形") && !last.form.startsWith("語幹");
}

/// The beginning of the dictionary's code for words that inflect like this.
static QString inflectionOf(const std::vector<Morpheme> &morphemes) {
    static const std::pair<const char *, const char *> codes[] = {{"五段", "v5"}, {"上一段", "v1"},
        {"下一段", "v1"}, {"カ行変格", "vk"}, {"サ行変格", "vs"}, {"形容詞", "adj-i"}};
    const Morpheme &word = morphemes[0];
    for (const auto &[type, code] : codes)
        if (word.inflection.startsWith(type)) return code;
    return morphemes[1].lemma == "為る" ? "vs" : "adj-na";
}

std::vector<Json> dictionaryFormsOf(const std::string &text) {
    static const int count = 10;
    const auto likely = likelyMorphemesOf(QString::fromStdString(text), count);
    std::vector<Json> forms;
    const auto add = [&](const QString &base, const QString &inflection, bool isLikely) {
        const Json form = {{"base", base.toStdString()}, {"inflection", inflection.toStdString()},
            {"isLikely", isLikely}};
        const auto isSame = [&](const Json &other) {
            return other["base"] == form["base"] && other["inflection"] == form["inflection"];
        };
        if (std::ranges::none_of(forms, isSame)) forms.push_back(form);
    };
    for (const auto &morphemes : likely) {
        const Morpheme &word = morphemes[0];
        const bool isVerb = word.part == "動詞" || word.part == "形容詞",
                   isOther = morphemes.size() > 1 &&
            (word.part == "形状詞" || word.detail.startsWith("サ変"));
        if (!isVerb && !isOther) continue;
        if (morphemes.size() == 1 && word.written == word.base) continue;
        if (!isComplete(morphemes.back()) ||
            !std::all_of(morphemes.begin() + 1, morphemes.end(), inflects))
            continue;
        add(word.base, inflectionOf(morphemes), &morphemes == &likely[0]);
        if (word.lemmaReading != word.baseReading)  // 書ける is also 書く
            add(isKana(word.base) ? word.lemmaReading : word.lemma, "v5", false);
    }
    return forms;
}

}  // namespace dev
