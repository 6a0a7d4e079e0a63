#include "devserver/text/sentence_morphemes.h"
#include "app/core/japanese.h"
#include "devserver/text/lexicon.h"
#include <QRegularExpression>

namespace dev {

/// The word with which a text begins, in place of another one.
static Morpheme inPlaceOf(const Morpheme &word, const QString &text) {
    Morpheme other = readAs(morphemesOf(text)[0], word.reading);  // そば is no 側 [がわ]
    other.start = word.start;
    other.written = word.written;
    other.reading = word.reading;
    return other;
}

Morpheme asVerb(const Morpheme &stem) {
    if (stem.part == "動詞" || hasKanji(stem.written.right(1))) return stem;
    Morpheme verb = morphemesOf(stem.written + "ます")[0];
    verb.start = stem.start;
    return verb.part == "動詞" && verb.written == stem.written ? verb : stem;
}

/// Whether a noun can't stand here, since what follows only follows verbs: 水入れ in 水入れたら.
static bool isNoNoun(const Morpheme &word, const Morpheme &next) {
    static const QStringList behindVerbs{"て", "た", "たら", "ば", "ながら", "てる", "とく",
        "ちゃう", "ます", "為さる", "せる", "れる"},
        behindAdjectives{"ない", "たい", "過ぎる", "そう"};
    if (word.kind != "普通名詞" || word.written.size() < 2 || !hasKanji(word.written)) return false;
    const bool isCut = word.lemma.size() > word.written.size() &&  // 歯磨, 手洗
        word.lemma.startsWith(word.written);
    return behindVerbs.contains(next.lemma) ||
        (next.part.startsWith("助") && (next.written == "た" || next.written == "て")) ||
        (next.part == "形容詞" && next.written == "よう") ||
        (!word.detail.contains("形状詞") && behindAdjectives.contains(next.lemma)) ||
        (isCut && isKana(next.written));
}

/// Whether a particle can't stand here, since it has no verb behind it: か in 汗かいた.
static bool isNoParticle(const Morpheme &word, const Morpheme &next, const Morpheme *before) {
    if (before && before->part != "名詞") return false;  // 誰かいる
    static const QStringList particles{"か", "ほど"}, behindVerbs{"居る", "れる"};
    return particles.contains(word.written) && behindVerbs.contains(next.lemma) &&
        isKana(next.written);
}

/// Whether a counter is mistaken for the beginning of a noun: 分水 in 三十分水につける, 日本 in
/// 毎日本を読む.
static bool isCounted(const Morpheme &word) {
    static const QStringView counters = u"分時本人日枚年月";
    return word.part == "名詞" && word.detail != "助数詞可能" && word.written.size() == 2 &&
        counters.contains(word.written[0]);
}

/// 抜く for 抜ける. Empty if there is no such verb.
static QString plainVerb(const Morpheme &verb) {
    static const QStringView stems = u"えけげせてねべめれ", ends = u"うくぐすつぬぶむる";
    const QString stem = verb.base.chopped(1);
    const auto row = stem.size() > 1 ? stems.indexOf(stem.back()) : -1;
    if (row < 0 || !verb.inflection.startsWith("下一段")) return {};
    const QString plain = stem.chopped(1) + ends[row];
    const auto found = morphemesOf(plain);
    return found.size() == 1 && found[0].part == "動詞" ? plain : QString();
}

/// 弾ける in ピアノが弾ける is from 弾く [ひく], though it is also read はじける.
static void findWhoIsAble(std::vector<Morpheme> &morphemes) {
    static const QStringList behindThings{"が", "は", "も"};
    for (size_t i = 2; i < morphemes.size(); ++i) {
        Morpheme &word = morphemes[i];
        if (!hasKanji(word.written) || !behindThings.contains(morphemes[i - 1].written)) continue;
        const QString plain = plainVerb(word);
        if (plain.isEmpty()) continue;
        const QString reading = morphemesOf(plain)[0].baseReading;
        const bool isOther = !word.baseReading.startsWith(reading.chopped(1));
        if (isOther && saidOf(morphemes[i - 2].base, reading).term == plain)
            word = inPlaceOf(word, plain);
    }
}

/// 抜け in 刀を抜け！ is from 抜く, not from 抜ける, and 引け in 弓を引け！ is no noun.
static void findOrders(std::vector<Morpheme> &morphemes) {
    for (size_t i = 0; i < morphemes.size(); ++i) {
        Morpheme &word = morphemes[i];
        const bool isLast = i + 1 == morphemes.size() || morphemes[i + 1].kind == "句点";
        Morpheme verb = word;
        if (word.part == "名詞" && i && morphemes[i - 1].written == "を") {
            verb.base += u'る';
            verb.inflection = "下一段";
        }
        if (!isLast || word.form == "命令形" || word.written != verb.base.chopped(1)) continue;
        if (const QString plain = plainVerb(verb); !plain.isEmpty()) word = inPlaceOf(word, plain);
    }
}

/// What looks like a noun or a particle is a verb or an adjective before すぎる and な: 煮すぎ,
/// 仲よすぎ, 寝なよ.
static void findStems(std::vector<Morpheme> &morphemes) {
    static const QStringList others{"名詞", "接尾辞", "助詞", "動詞"};
    for (size_t i = 0; i + 1 < morphemes.size(); ++i) {
        Morpheme &word = morphemes[i];
        Morpheme &next = morphemes[i + 1];
        const bool isLast = i + 2 == morphemes.size() || morphemes[i + 2].part == "補助記号" ||
            morphemes[i + 2].written == "よ";
        const bool isAdvice = next.written == "な" && next.lemma == "だ" && isLast;
        if (!others.contains(word.part) || (!isAdvice && !next.lemma.startsWith("過ぎ"))) continue;
        const QString adjective = word.written + "い", polite = word.written + "ます";
        const Morpheme verb = morphemesOf(polite)[0];
        if (isAdjective(adjective) && (word.part != "動詞" || hasKanji(word.written)))
            word = inPlaceOf(word, adjective);
        else if (verb.part == "動詞" && verb.written == word.written &&
            verb.form == "連用形-一般") {
            word = inPlaceOf(word, polite);
            if (isAdvice) next = inPlaceOf(next, "なさい");
        }
    }
}

/// Tells what describes a thing from what one says while one thinks: あの店, but あの、すみません.
static void findDescribing(std::vector<Morpheme> &morphemes) {
    static const QStringList things{"名詞", "形容詞", "形状詞", "接頭辞", "連体詞"};
    for (size_t i = 0; i + 1 < morphemes.size(); ++i) {
        const size_t next = i + 1 + (morphemes[i + 1].part == "空白");
        if (morphemes[i].written == "あの" && next < morphemes.size() &&
            things.contains(morphemes[next].part))
            morphemes[i] = inPlaceOf(morphemes[i], "あの日");
    }
}

/// What MeCab takes for something else: どこ in サポーターどこ置いた is no particle.
static void findMistaken(std::vector<Morpheme> &morphemes) {
    static const QString end = "。";
    for (size_t i = 0; i < morphemes.size(); ++i) {
        Morpheme &word = morphemes[i];
        const QString meant = meantBetween(i ? morphemes[i - 1].written : end, word,
            i + 1 < morphemes.size() ? morphemes[i + 1].written : end);
        if (!meant.isEmpty()) word = inPlaceOf(word, meant);
        const bool isPast = i && morphemes[i - 1].form == "連用形-一般" &&
            i + 1 < morphemes.size() && morphemes[i + 1].part == "名詞";
        if (word.written == "し" && isPast) word.part = "助動詞";  // 剣を抜きし者
        if (word.base == "つう" && i && saidOf(morphemes[i - 1].base, "つる").size)
            word = inPlaceOf(word, "つる");  // 足つった
        if (word.written == "い" && i > 1 && saidOf(morphemes[i - 2].base, "いたむ").size)
            word = inPlaceOf(word, "痛む");  // 足がいたんで
    }
}

/// かい before ます and たい is from 買う. Of 書く, MeCab has the form that only stands before た.
static void findBeforeMasu(std::vector<Morpheme> &morphemes) {
    static const int count = 10;
    static const QStringList endings{"ます", "たい", "ながら", "為さる", "過ぎる", "そう", "易い"};
    for (size_t i = 0; i + 1 < morphemes.size(); ++i) {
        Morpheme &word = morphemes[i];
        if (!endings.contains(morphemes[i + 1].lemma) || !word.form.endsWith("音便")) continue;
        for (auto &likely : likelyMorphemesOf(word.written + "ます", count))
            if (likely[0].written == word.written && likely[0].form == "連用形-一般") {
                likely[0].start = word.start;
                word = likely[0];
                break;
            }
    }
}

/// 行った is read いった, unless it tells what is done: 会議を行った.
static void tellGoingFromDoing(std::vector<Morpheme> &morphemes) {
    static const size_t farthest = 5;
    for (size_t i = 0; i < morphemes.size(); ++i) {
        Morpheme &word = morphemes[i];
        if (word.written != "行っ") continue;
        static const QRegularExpression way("[道路前先中上]$");
        bool isDone =
            i > 1 && morphemes[i - 1].written == "を" && !morphemes[i - 2].written.contains(way);
        for (size_t j = i - std::min(i, farthest); j + 1 < i; ++j)
            isDone = isDone ||
                (morphemes[j].detail.startsWith("サ変") &&
                    QStringList{"を", "は", "も"}.contains(morphemes[j + 1].written));
        const QString base = isDone ? "行う" : "行く", reading = isDone ? "おこなう" : "いく";
        word.base = word.lemma = base;
        word.baseReading = word.lemmaReading = reading;
        word.reading = isDone ? "おこなっ" : "いっ";
    }
}

/// MeCab reads 開いた always ひらいた, but what opens by itself is said to あく.
static void findWhatOpens(std::vector<Morpheme> &morphemes) {
    bool hasObject = false;
    for (size_t i = 0; i < morphemes.size(); ++i) {
        Morpheme &word = morphemes[i];
        if (word.part == "補助記号") hasObject = false;
        if (word.written == "を") hasObject = true;
        const bool isDone = i + 1 < morphemes.size() && morphemes[i + 1].lemma == "れる";
        if (word.base != "開く" || hasObject || isDone) continue;
        word.baseReading = word.lemmaReading = "あく";
        word.reading.replace("ひら", "あ");
    }
}

/// 入れない is read はいれない, unless it tells what is put in: 砂糖は入れない.
static void findWhoEnters(std::vector<Morpheme> &morphemes) {
    static const QStringList denying{"ない", "ず"};
    bool hasThing = false;
    for (size_t i = 0; i + 1 < morphemes.size(); ++i) {
        Morpheme &word = morphemes[i];
        if (word.part == "補助記号") hasThing = false;
        if (word.written == "を" || saidOf(word.base, "いれる").size) hasThing = true;
        const size_t end = i + 1 + (morphemes[i + 1].lemma == "ます");
        const bool isDenied = end < morphemes.size() && denying.contains(morphemes[end].lemma);
        if (word.written != "入れ" || hasThing || !isDenied) continue;
        word.lemma = "入る";
        word.lemmaReading = "はいる";
        word.baseReading = "はいれる";
        word.reading = "はいれ";
    }
}

/// 探し in 探しに行く and 書類を取りに来た.
static void findPurposes(std::vector<Morpheme> &morphemes) {
    static const QStringList moving{"行く", "来る", "戻る", "帰る", "出る"};
    for (size_t i = 1; i + 2 < morphemes.size(); ++i) {
        const Morpheme &before = morphemes[i - 1];
        const bool isSaidOfThing = before.written == "を" || before.part == "名詞";
        if (isSaidOfThing && morphemes[i].part == "名詞" && morphemes[i + 1].written == "に" &&
            moving.contains(morphemes[i + 2].lemma))
            morphemes[i] = asVerb(morphemes[i]);
    }
}

/// The お of おくれています, which isn't お and くれる.
static bool isNoPrefix(const Morpheme &word, const Morpheme &next, const Morpheme *behind) {
    static const QStringList endings{"て", "た", "ます"};
    return word.written == "お" && word.part == "接頭辞" && next.part == "動詞" &&
        isKana(next.written) && behind && endings.contains(behind->lemma);
}

namespace {
/// Places in a sentence where MeCab must begin a new word, and others where it must not.
struct Corrections {
    QList<qsizetype> breaks = {}, joins = {};
};
}  // namespace

static Corrections correctionsOf(const std::vector<Morpheme> &morphemes) {
    static const QRegularExpression verb("\\p{sc:Han}[^\\p{sc:Han}]*$");
    Corrections corrections;
    auto &[breaks, joins] = corrections;
    for (size_t i = 0; i + 1 < morphemes.size(); ++i) {
        const Morpheme &word = morphemes[i], &next = morphemes[i + 1];
        if (isNoNoun(word, next))
            breaks += word.start + std::max<qsizetype>(word.written.lastIndexOf(verb), 1);
        const bool isPhrase = word.detail == "地名" || next.written == "様";  // 鹿の角, 山の神様
        const qsizetype joint = isPhrase ? word.written.indexOf(u'の') : -1;
        if (joint > 0) breaks += {word.start + joint, word.start + joint + 1};
        if (isNoParticle(word, next, i ? &morphemes[i - 1] : nullptr) ||
            (word.written == "や" && next.written == "ばい") ||
            (i && word.written == "は" && morphemes[i - 1].written == "を") ||  // 首をはねよ
            (word.written == "なく" && next.lemma == "為る") ||                 // 財布なくした
            isNoPrefix(word, next, i + 2 < morphemes.size() ? &morphemes[i + 2] : nullptr))
            joins += next.start;
        if (word.written == "主に" && i &&
            (morphemes[i - 1].written == "の" || morphemes[i - 1].part == "連体詞"))
            breaks += word.start + 1;                                      // 館の主に会う
        const bool isDay = word.part == "接頭辞" || word.written == "今",  // 昨日本を読んだ
            isThing = i + 2 < morphemes.size() && morphemes[i + 2].written == "を";
        if ((word.kind == "数詞" || word.written == "毎" || (isDay && isThing)) && isCounted(next))
            breaks += next.start + 1;
        if (word.written == "お" && QStringList{"いでよ", "出でよ"}.contains(next.written))
            breaks += next.start + 2;  // おいで よ
        if (word.written == "お" && next.lemma == "供する")
            breaks += next.start + 1;  // お供 します
        if (word.part != "助詞" && QStringList{"はいる", "はやめる"}.contains(next.base))
            breaks += next.start + 1;  // は いりません
    }
    return corrections;
}

std::vector<Morpheme> morphemesOfSentence(const QString &written, bool isInKana) {
    // MeCab reads on behind plain blanks: 早く　ねた　ほうが
    static const QRegularExpression blank("(?<=[ぁ-ゖ])　");
    const QString text = QString(written).replace(blank, " ");
    std::vector<Morpheme> morphemes = morphemesOf(text);
    const auto [breaks, joins] = correctionsOf(morphemes);
    if (!breaks.isEmpty() || !joins.isEmpty()) morphemes = morphemesOf(text, breaks, joins);
    findDescribing(morphemes);
    findMistaken(morphemes);
    findBeforeMasu(morphemes);
    findStems(morphemes);
    tellGoingFromDoing(morphemes);
    if (!isInKana) findWhatOpens(morphemes);
    findWhoEnters(morphemes);
    findWhoIsAble(morphemes);
    findPurposes(morphemes);
    findOrders(morphemes);
    return morphemes;
}

}  // namespace dev
