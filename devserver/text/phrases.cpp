/*
 * Analyses nouns, particles and verbs or adjectives again as if they stood side by side, where
 * blanks, adverbs or another word order kept them apart. joinPhrases looks for verbs that have no
 * baseReading yet and picks the noun and particle for each. joinPhrase then tries the noun as
 * written and in kana, and copies what morphemesOf tells to the verb and sometimes the noun.
 * joinWord instead merges all three into the noun and leaves empty morphemes, which are removed at
 * the end.
 */
#include "devserver/text/phrases.h"

namespace dev {

/// Applies what a phrase of these words tells, if there is one with the noun written so.
static bool joinPhraseWith(const QString &written, Morpheme &noun, const QString &particle,
    Morpheme &verb, const QString &ending) {
    const QString object = written + particle;
    const bool isConverted = verb.kana != verb.written;
    // The flag serves as the size of the list: one entry if the verb's kana differ from how it is
    // written, otherwise none.
    const QList<WholeWord> whole(isConverted, {0, object.size() + verb.kana.size()});
    const auto words = morphemesOf(object + verb.kana + ending, {}, whole);
    // The verb must begin right behind the particle and have kept its letters. Otherwise the
    // phrase was split in another way, and nothing is changed.
    const auto said = std::ranges::find_if(words, [&](const Morpheme &word) {
        return word.start == object.size() && word.written == verb.kana &&
            !word.baseReading.empty();
    });
    if (said == words.end()) return false;
    verb.features = said->features;
    verb.baseReading = said->baseReading;
    const bool isSuffix = noun.features[1] == "接尾";  // 手 in 3個手に入れた
    // A noun in kanji keeps its own features, unless it was taken for a suffix.
    if ((isKana(written) || isSuffix) && words[0].written == written) {
        noun.features = words[0].features;
        noun.baseReading = words[0].baseReading;
    }
    return true;
}

/// Makes one word of 気を つけて, which has no spirit.
static bool joinWord(Morpheme &noun, Morpheme &particle, Morpheme &verb, const QString &ending) {
    const auto isWhole = [&](const QString &written) {
        const QString phrase = written + particle.written + verb.written;
        const auto words = morphemesOf(phrase + ending);
        if (words[0].written != phrase) return false;
        noun.features = words[0].features;
        noun.baseReading = words[0].baseReading;
        return true;
    };
    if (!isWhole(noun.written) && !isWhole(noun.kana)) return false;
    for (Morpheme *part : {&particle, &verb}) {
        noun.written += part->written;
        noun.kana += part->kana;
        // An empty text marks a part for removal. Erasing it here would make the pointers that
        // joinPhrases holds invalid.
        part->written.clear();
    }
    return true;
}

static bool joinPhrase(
    Morpheme &noun, const QString &particle, Morpheme &verb, const QString &ending) {
    return joinPhraseWith(noun.written, noun, particle, verb, ending) ||
        (noun.kana != noun.written && joinPhraseWith(noun.kana, noun, particle, verb, ending));
}

void joinPhrases(std::vector<Morpheme> &morphemes, const QList<qsizetype> &breaks) {
    static const QStringList inflecting = {"動詞", "形容詞"}, between = {"副詞", "名詞"};
    std::vector<Morpheme *> words;
    for (Morpheme &morpheme : morphemes)
        if (morpheme.features[1] != "空白") words.push_back(&morpheme);
    for (size_t i = 0; i < words.size(); ++i) {
        Morpheme &verb = *words[i], *next = i + 1 < words.size() ? words[i + 1] : nullptr;
        if (!inflecting.contains(verb.features[0]) || !verb.baseReading.empty()) continue;
        // A base form of one or two kana fits too many nouns to be looked for with a が that isn't
        // in the text.
        const bool isInKana = isKana(verb.kana) &&
            (verb.features[6].size() > 2 || !isKana(verb.features[6]));  // not いる
        if (isInKana && verb.features[5] == "基本形" && next && next->features[0] == "名詞" &&
            joinPhrase(*next, "が", verb, ""))
            continue;
        const QString ending = next ? next->written : QString();
        // An adverb or noun may stand between particle and verb: in 汗をいっぱいかく, かく is word 3, so the
        // noun is word 0 and the particle word 1.
        const size_t apart = i && between.contains(words[i - 1]->features[0]) ? 3 : 2;
        if (i < apart) continue;
        Morpheme &noun = *words[i - apart];
        Morpheme &particle = *words[i - apart + 1];
        if (particle.features[1] == "係助詞" && isInKana) joinPhrase(noun, "が", verb, ending);
        // Words that already stood together were analysed together, so trying them again is only
        // of use if the noun became a suffix.
        const bool isJoined = verb.start == particle.start + particle.written.size() &&
            !breaks.contains(verb.start) && verb.kana == verb.written;
        if (breaks.contains(verb.start) && apart == 2 && joinWord(noun, particle, verb, ending))
            continue;
        if (particle.features[1] == "格助詞" && (!isJoined || noun.features[1] == "接尾"))
            joinPhrase(noun, particle.written, verb, ending);
    }
    std::erase_if(morphemes, [](const Morpheme &word) { return word.written.isEmpty(); });
}

}  // namespace dev
