#include "devserver/text/dictionary_forms.h"
#include "devserver/text/morphemes.h"
#include <QRegularExpression>

namespace dev {

/// Not in classical Japanese: ゆうき isn't 言う, nor おそうじ 襲う.
static bool continuesForm(const Morpheme &next) {
    static const QStringList others{"方", "たり", "だり"};
    const bool isOld = next.features[4].startsWith("文語");
    if (QStringList{"っか", "じ", "ろ", "く"}.contains(next.written))
        return false;  // さっか is 作家
    return (isEnding(next.features) && isKana(next.written) && !isOld) ||
        others.contains(next.written) || next.features[6] == "する";
}

/// Whether the word has the form that て, た and ば follow: いい but not ない in いいたい, and 書い
/// in かいてる, which isn't from 買う.
static bool fits(const QStringList &word, const Morpheme &next) {
    static const QStringList past{
        "て", "た", "てる", "たら", "たり", "ちゃう", "とく", "で", "だ", "でる", "じゃう", "どく"};
    if (next.written == "ば" || word[5] == "仮定形")  // くれた isn't 来る
        return next.written == "ば" && word[5].startsWith("仮定");
    if (next.written == "じゃ") return word[0] != "動詞";      // もんじゃ isn't 揉む
    if (word[5] == "未然ウ接続") return next.written == "う";  // ほろよい isn't 掘る
    const bool isPast = past.contains(next.written) || past.contains(next.features[6]);
    if (!isPast || !(word[0] == "動詞" || word[0] == "形容詞")) return true;
    static const QRegularExpression voiced("五段・[ガナバマ]行");  // 泳いで, but 置いて
    if (word[4].startsWith("五段") &&
        word[4].contains(voiced) != QStringView(u"でだじど").contains(next.written[0]))
        return false;
    const bool isChanged = word[4].startsWith("五段") && !word[4].contains("サ行");
    return word[0] == "形容詞" ? word[5] == "連用テ接続" || word[5] == "連用タ接続"
                               : word[5] == (isChanged ? "連用タ接続" : "連用形");
}

/// Whether a form may end so. かんが is the beginning of かんがえる.
static bool isComplete(const Morpheme &last) {
    static const QStringList ends{"て", "で", "ば", "な", "に", "たり", "だり", "ながら", "そう",
        "すぎ", "方", "ください", "さ"};
    const QString &inflection = last.features[5];
    return inflection == "基本形" || inflection.startsWith("仮定") ||
        inflection.startsWith("命令") || ends.contains(last.written);
}

/// An order, such as 待て, or 行こ for 行こう.
static bool isOrder(const QStringList &features) {
    return features[5].startsWith("命令") || features[5] == "未然ウ接続";
}

/// Without what only shows how it is said, as in いいね, 行くよ and するなよ.
static std::vector<Morpheme> withoutFinalParticles(std::vector<Morpheme> morphemes) {
    static const QStringList particles{"よ", "ね", "な", "の", "ぞ", "ぜ", "さ", "わ", "か"};
    while (morphemes.size() > 1 && particles.contains(morphemes.back().written) &&
        (isComplete(morphemes[morphemes.size() - 2]) ||
            isOrder(morphemes[morphemes.size() - 2].features)))
        morphemes.pop_back();
    return morphemes;
}

/// As in 行かなくちゃ.
static bool mustBeDone(const std::vector<Morpheme> &morphemes) {
    return morphemes.size() > 2 && morphemes.back().written == "ちゃ" &&
        morphemes[morphemes.size() - 2].written == "なく";
}

/// Whether it is a word with complete endings, also as in 好きな, 好きだった and すみませんでした,
/// 洗濯します, or a verb that the dictionary only has without its ending, as in 書ける. かってた
/// isn't 勝手.
static bool isInflected(const std::vector<Morpheme> &all) {
    const auto morphemes = withoutFinalParticles(all);
    const Morpheme &word = morphemes[0];
    const QStringList &first = word.features;
    if (morphemes.size() < 2) {
        const bool isWhole = all.size() == 1 && word.written == first[6];
        return (first[0] == "動詞" || first[0] == "形容詞") && !isWhole &&
            (first[5] == "基本形" || isOrder(first));
    }
    static const QStringList copulas{"だ", "です", "な", "に", "する"};
    const bool isVerb = (first[0] == "動詞" || first[0] == "形容詞") && first[1] == "自立",
               isOther = QStringList{"名詞", "感動詞", "副詞"}.contains(first[0]) &&
        copulas.contains(morphemes[1].features[6]);
    return (isVerb || isOther) && !first[5].startsWith("体言接続") && fits(first, morphemes[1]) &&
        std::all_of(morphemes.begin() + 1, morphemes.end(), continuesForm) &&
        (isComplete(morphemes.back()) || mustBeDone(morphemes));
}

/// The beginning of the dictionary's code for words that inflect like this. Nouns only do as
/// な-adjectives and with する.
static QString inflectionOf(const std::vector<Morpheme> &morphemes) {
    const QStringList &features = morphemes[0].features;
    if (features[0] == "名詞" && morphemes.size() > 1 && morphemes[1].features[6] == "する")
        return "vs";
    static const std::pair<const char *, const char *> codes[] = {
        {"五段", "v5"}, {"一段", "v1"}, {"カ変", "vk"}, {"サ変", "vs"}, {"形容詞", "adj-i"}};
    for (const auto &[type, code] : codes)
        if (features[4].startsWith(type)) return code;
    return features[0] == "名詞" ? "adj-na" : features[0] == "動詞" ? "v" : "";
}

/// The verb of which this one may say that somebody is able to, or that it is done to them: 会う
/// for 会える, and 笑う for 笑われる.
static QString originalVerb(const QString &verb) {
    static const QString able = "えけげせてねべめれ", done = "わかがさたなばまら",
                         plain = "うくぐすつぬぶむる";
    const bool isPassive =
        verb.size() > 3 && verb.endsWith("れる") && done.contains(verb[verb.size() - 3]);
    const QString stem = verb.chopped(isPassive ? 2 : 1);
    const qsizetype row = stem.size() > 1 && verb.endsWith(u'る')
        ? (isPassive ? done : able).indexOf(stem.back())
        : -1;
    return row < 0 ? QString() : stem.chopped(1) + plain[row];
}

/// Whether somebody says what is done with something: かぎかけて has no 嗅ぐ. But してない has
/// する.
static bool beginsWithNoun(const std::vector<Morpheme> &morphemes) {
    static const QStringList inflecting{"動詞", "形容詞"}, endings{"ない", "すぎる"};
    if (morphemes.size() < 2 || morphemes[0].written.size() < 2) return false;
    const QStringList &next = morphemes[1].features;
    return morphemes[0].features[0] == "名詞" && inflecting.contains(next[0]) &&
        next[1] == "自立" && !endings.contains(next[6]);
}

std::vector<Json> dictionaryFormsOf(const std::string &text) {
    const auto likely = likelyMorphemesOf(text, 10);
    const bool hasNoun = beginsWithNoun(likely[0]);
    std::vector<Json> forms;
    const auto add = [&](const QString &base, const QString &inflection, bool isLikely) {
        const Json form = {{"base", base.toStdString()}, {"inflection", inflection.toStdString()},
            {"isLikely", isLikely}};
        const auto isSame = [&](const Json &other) {
            return other["base"] == form["base"] && other["inflection"] == form["inflection"];
        };
        if (std::ranges::none_of(forms, isSame)) forms.push_back(form);
    };
    QStringList originals;
    qsizetype longest = 0;  // すみませんでした isn't a form of 済む, nor いってらっしゃい of 行く
    for (const auto &morphemes : likely) {
        if (morphemes.empty() || isUnknown(morphemes[0].features)) continue;
        const auto &[written, start, features, reading, kana] = morphemes[0];
        if (&morphemes == &likely[0] && features[0] == "感動詞") longest = written.size();
        if (written.size() < longest || !isInflected(morphemes)) continue;
        if (hasNoun && features[0] != "名詞") continue;
        longest = written.size();
        add(features[6], inflectionOf(morphemes), &morphemes == &likely[0]);
        originals += originalVerb(features[6]);
    }
    originals.removeAll({});
    for (const QString &verb : originals) add(verb, "v5", false);
    return forms;
}

}  // namespace dev
