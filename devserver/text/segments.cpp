#include "devserver/text/segments.h"
#include "app/core/japanese.h"
#include "app/core/sentence_readings.h"
#include "devserver/text/certainty.h"
#include "devserver/text/in_context.h"
#include "devserver/text/in_kanji.h"
#include "devserver/text/names.h"
#include "devserver/text/phrases.h"
#include "devserver/text/shouts.h"
#include "devserver/text/spoken_forms.h"
#include <QRegularExpression>
#include <numeric>

namespace dev {

static std::string readingOf(const QString &text) {
    QString reading;
    for (const Morpheme &morpheme : morphemesOf(text)) reading += morpheme.features.value(7);
    return hiragana(reading);
}

/// The reading of the base form, from that of the inflected form: 過ぎた is from すぎる, not
/// よぎる.
static std::string baseReadingOf(const Morpheme &morpheme) {
    const auto &[written, start, features, known, kana] = morpheme;
    if (!known.empty()) return known;
    const QString &base = isUnknown(features) ? written : features[6], &heard = features.value(7);
    const auto same = std::ranges::mismatch(written, base).in1 - written.begin();
    const QString ending = written.sliced(same), baseEnding = base.sliced(same);
    const bool isPhrase = ending.size() >= heard.size();  // 気にならない has the reading of 気
    if (!same || isPhrase || !isKana(ending + baseEnding) || features.value(4).startsWith("カ変"))
        return readingOf(base);
    return hiragana(heard.chopped(ending.size()) + baseEnding);
}

/// Whether what follows shows the name of a person: 山本さん isn't the foot of a mountain. Single
/// characters are often nouns, such as 森 in 森の中, and so are words before a bracket or a colon,
/// unless somebody speaks behind that.
static bool isName(const std::vector<Morpheme> &morphemes, size_t index) {
    const auto &[written, start, features, baseReading, kana] = morphemes[index];
    const QStringList next =
        index + 1 < morphemes.size() ? morphemes[index + 1].features : QStringList();
    const bool speaks = !index && morphemes.size() > 1 &&
        QStringView(u"：「").contains(morphemes[1].written) &&
        (morphemes.size() == 2 ||
            (isJapanese(morphemes[2].written[0]) && morphemes.back().features[0] == "記号"));
    const bool goesOn =
        !next.isEmpty() && (next[0] != "記号" || next[1] == "読点" || next[1] == "句点");
    if (next.value(1) == "接尾" && isNameInKana(kana + morphemes[index + 1].kana)) return true;
    return features.value(2) == "人名" &&
        (next.value(0) == "名詞" || speaks || isNameInKana(kana) ||
            (features[3] == "姓" && written.size() > 1 && goesOn));
}

/// Whether 通り says how, as in 下記の通り, 言った通りの結果, いつも通り and 予定の通りに, and is
/// no street, as in 通りに面した店 and 表の通りに車が止まる. Nor is the name of a street a word.
static bool saysHow(const std::vector<Morpheme> &morphemes, size_t index) {
    static const QStringList adjacent{"副詞", "名詞"},
        onStreets{
            "面する", "出る", "ある", "いる", "入る", "立つ", "建つ", "並ぶ", "止まる", "集まる"};
    if (!index) return false;
    const QStringList &before = morphemes[index - 1].features;
    const auto after = morphemes | std::views::drop(index + 1) | std::views::take(4);
    const bool isOf = before[0] == "連体詞" || before.value(6) == "の",
               isPlanned = index > 1 && morphemes[index - 2].features[1] == "サ変接続";
    const bool isPlace = !after.empty() && after[0].features[0] == "助詞" &&
        (after[0].written != "に" || std::ranges::any_of(after, [](const Morpheme &word) {
            return word.features[1] == "自立" && onStreets.contains(word.features[6]);
        }));
    return adjacent.contains(before[0]) || before[1] == "副助詞" ||
        (isOf && (!isPlace || isPlanned)) || (before[5] == "基本形" && before[0] != "形容詞");
}

/// Whether a noun in kanji is grammar here: 混雑時 has no o'clock, ご記入の上、 nothing above, and
/// お急ぎのところ no place. Nor does そこで待つ say "therefore", or ついでに "next".
static bool isGrammar(const std::vector<Morpheme> &morphemes, size_t index) {
    const auto featuresAt = [&](size_t i) {
        return i < morphemes.size() ? morphemes[i].features : QStringList();
    };
    const auto &[written, start, features, baseReading, kana] = morphemes[index];
    const QStringList before = featuresAt(index - 1), next = featuresAt(index + 1);
    if (written == "なんだ") return index && before[0] != "記号";  // 雨なんだ has no なんだ！
    if (written == "みな") return before.value(1) == "接続助詞";   // 引いてみな
    if (written == "そこで") return next.value(0) != "記号";
    if (written == "ついで") return next.value(6) == "に";
    if (written == "通り") return saysHow(morphemes, index);
    if (written == "方") {
        // 食べた方がいい advises, unlike 小さい方がいい, and 朝は強い方だ compares
        const bool isAdvised = next.value(6) == "が" &&
            QStringList{"いい", "よい", "良い"}.contains(featuresAt(index + 2).value(6));
        if (before.value(0) == "形容詞" && features[7] == "ほう") return next.value(6) != "が";
        return isAdvised && QStringList{"助動詞", "記号"}.contains(before.value(0));
    }
    if (written == "度") return before.value(0) == "連体詞";  // この度は
    if (written == "天")                                      // いか天, of 天ぷら
        return !before.isEmpty() &&
            !QStringList{"記号", "助詞", "助動詞", "連体詞", "形容詞"}.contains(before[0]);
    if (written == "様") return index;  // 山本 様, その様な
    if (written == "時") return features[1] == "接尾" && features[2] == "副詞可能";
    const bool isOf = before.value(6) == "の" || before.value(0) == "連体詞";
    if (written == "上")
        return isOf && next.value(1) == "読点" && featuresAt(index - 2).value(1) == "サ変接続";
    const QStringList whose = featuresAt(index - 2);
    const bool isPolite = whose.value(2) == "丁寧" ||
        (whose.value(0) == "名詞" && index > 2 && morphemes[index - 3].written == "お");
    return features.value(7) == "トコロ" && isOf && isPolite;  // お客様のところ is one
}

/// Excludes particles, endings, punctuation and numbers. Dependent words only count if they are
/// written in kanji, such as 中 and 円. A single kana is a segmentation error or the stem of a
/// verb, as in みた, and たれ without an ending isn't 垂れる. And 二十分 doesn't contain 十分, nor
/// 40分の a fraction.
static bool isWord(const Morpheme &morpheme, const QStringList &before, const QStringList &next) {
    static const QStringList parts = {"名詞", "動詞", "形容詞", "副詞", "連体詞", "接続詞",
                                 "感動詞"},
                             notAlone = {"非自立", "接尾", "特殊", "動詞非自立的"};
    const auto &[written, start, features, baseReading, kana] = morpheme;
    // headings of grammar: 〜うちに has no house
    static const QStringList grammar{
        "うち", "ため", "ところ", "わけ", "はず", "とおり", "まま", "もの", "こと", "つもり"};
    if (QStringList{"〜", "～"}.contains(before.value(6)) && grammar.contains(kana)) return false;
    // in 混み合う and 歩き出す, nothing fits or is taken out
    static const QStringList changed{
        "合う", "出す", "込む", "過ぎる", "切る", "切れる", "上げる", "付ける", "抜く", "尽くす"};
    if (features[1] == "非自立" && before.value(5) == "連用形" &&
        changed.contains(features.value(6)))
        return false;
    // nor does anything hang in ボタン取れかけてる, or get hurt in 食べ損ねた
    static const QStringList helping{"かける", "損ねる", "損なう"};
    if (before.value(0) == "動詞" && before.value(5) == "連用形" && helping.contains(features[6]))
        return false;
    if (!parts.contains(features[0]) || features[1] == "数" || features[4] == "サ変・スル" ||
        written == "して")  // 高い高いして has no 仕手
        return false;
    if (isUnknown(features))
        return std::ranges::all_of(written,
            [](QChar letter) { return letter.unicode() >= 0x4e00 && letter.unicode() <= 0x9fff; });
    const bool isConverted = kana != written;
    const auto isBreak = [](const QStringList &beside) {
        return beside.isEmpty() || beside[0] == "記号";
    };
    // さけ、うめ has no stem of 埋める
    const bool isStem = features[5] == "連用形" && kana.size() < 3;
    if (isConverted && isBreak(before) && isBreak(next) && isStem) return false;
    if (isConverted && notAlone.contains(features[1]) && features[2] != "副詞可能") return false;
    if (features[2] == "助数詞" && isKana(written.right(1)))
        return written == hiraToKata(written);  // メートル, but not つ
    // a stem without an ending is no word, such as 暗 from a misread sign
    if (features[4] != "*" && written.size() == 1 && features[6].size() > 1 && !isKana(written) &&
        !isEnding(next) && next.value(0) != "助詞")
        return false;
    if (!isKana(written))
        return !QString("一二三四五六七八九十").contains(written[0]) || before.value(1) != "数";
    const bool hasEnding = features[0] == "動詞" && isEnding(next);
    const auto shortest = features[5] == "連用形" ? 3 : 2;
    return !notAlone.contains(features[1]) && (written.size() >= shortest || hasEnding);
}

/// The more specific part of speech where it distinguishes words. ただいま is no greeting in
/// ただいま参ります.
static QString partOfSpeech(const QStringList &features, const QStringList &next) {
    static const QStringList independent = {"名詞", "動詞", "形容詞", "接頭詞"};
    const bool isCall = features.value(7).size() < 3;  // おい新入り
    const bool goesOn = features[0] == "感動詞" && !isCall &&
        (independent.contains(next.value(0)) || next.value(1) == "連体化");
    if (features[1] == "副詞可能" || goesOn) return "副詞";
    if (features[1] == "接尾") return features[2] == "助数詞" ? features[2] : features[1];
    if (features[1] == "代名詞") return features[1];
    return features[0];
}

/// ただいま、電車が遅れています greets nobody, unlike ただいま、お母さん.
static bool isAnnouncing(const std::vector<Morpheme> &morphemes, size_t index) {
    static const QStringList polite{"です", "ます"};
    const auto after = morphemes | std::views::drop(index + 1);
    return morphemes[index].features.value(6) == "ただいま" && !after.empty() &&
        after.front().written == "、" && std::ranges::any_of(after, [](const Morpheme &word) {
            return polite.contains(word.features.value(6));
        });
}

QString inFullWidth(QString text) {
    for (auto &letter : text) {
        if (letter == ' ') letter = u'　';
        else if (letter > ' ' && letter <= '~') letter = QChar(letter.unicode() + 0xfee0);
    }
    return text;
}

/// Whether MeCab has torn a loanword that it doesn't know: ポカリ has no カリ.
static bool isTorn(const std::vector<Morpheme> &morphemes, size_t index) {
    const auto isKatakana = [](const QString &text) {
        return isKana(text) && hiraToKata(text) == text;
    };
    const auto isLetter = [&](size_t i, qsizetype start) {
        return i < morphemes.size() && morphemes[i].start == start &&
            morphemes[i].written.size() == 1 && morphemes[i].features[0] != "記号" &&
            isKatakana(morphemes[i].written);
    };
    const auto &[written, start, features, baseReading, kana] = morphemes[index];
    return isKatakana(written) &&
        (isLetter(index - 1, start - 1) || isLetter(index + 1, start + written.size()));
}

/// Whether somebody stammers the beginning of the next word: こ、これは isn't 個.
static bool isStammered(const std::vector<Morpheme> &morphemes, size_t index) {
    static const QStringList endings = {"空白", "句点"};
    const QString &kana = morphemes[index].kana;
    return kana.size() == 1 && index + 2 < morphemes.size() &&
        morphemes[index + 1].features[0] == "記号" &&
        !endings.contains(morphemes[index + 1].features[1]) &&
        kataToHira(morphemes[index + 2].features.value(7, morphemes[index + 2].kana))
            .startsWith(kataToHira(kana));
}

/// Whether a word in kana only belongs to another, such as おく in 買っておく and ところ in
/// 忙しいところ. Nor is いい a form of 言う in 体にいい食べ物.
static bool isAdding(const Morpheme &morpheme, const QString &before) {
    const auto &[written, start, features, baseReading, kana] = morpheme;
    const bool isPart = features[1] == "非自立" && (before != "の" || written == "こと"),
               isGrammar =
                   features[0] == "助動詞" || (features[0] == "助詞" && features[1] != "副助詞"),
               isGood = written == "いい" && features[0] == "形容詞",
               isOrder = written == "しろ" && features[0] == "動詞";
    return isKana(written) && (isPart || isGrammar || isGood || isOrder || features[1] == "接尾");
}

/// わらわは has no 笑う, そういうこと no 言う, but あたらしいくつ no いくつ.
static bool isPointing(const Morpheme &morpheme, const Morpheme *before) {
    static const QStringList pointing{"連体詞", "接続詞", "感動詞"}, opening{"記号", "助詞"};
    const QStringList &features = morpheme.features;
    return (features[1] == "代名詞" || pointing.contains(features[0])) &&
        (!before || opening.contains(before->features[0]));
}

/// Whether a word in kana is hardly several, such as もったいない and において. Of a text in kana,
/// only the longest are known for sure: かしこまる has no 困る.
static bool isWholeInKana(const Morpheme &morpheme, const Morpheme *before, bool isTextInKana) {
    static const QRegularExpression phrase("[がのを]|する$");  // こんきょのない
    static const QStringList whole{"形容詞", "副詞", "接続詞", "助詞", "名詞"},
        inKana{"動詞", "形容詞"};
    const auto &[written, start, features, baseReading, kana] = morpheme;
    const qsizetype size = features[6].size();
    if (isTextInKana && features[6].contains(phrase)) return false;
    if (written == written.first(written.size() / 2).repeated(2)) return true;  // ぺこぺこ
    if (isPointing(morpheme, before)) return true;
    if (!isTextInKana && written == "てか") return true;  // in てかさ, no 手 and 傘
    const bool isTitle = features[0] == "名詞" && written.endsWith("さん");  // おまわりさん
    const bool isLongVerb = features[0] == "動詞" &&
        (size >= 5 || (size == 4 && (features[6].endsWith("つく") || features[4] == "一段")));
    if (!isTextInKana && size == 3 && features[1] == "一般" && !written.startsWith("ご"))
        return true;  // おせち has no 押せ, but ごさい is 五歳
    if (!isTextInKana && size == 3 && features[0] == "形容詞") return true;  // nor 水着きつい 着
    return size >= (isTextInKana ? 5 : 4) &&
        ((isTextInKana ? inKana : whole).contains(features[0]) || isTitle || isLongVerb);
}

/// Whether a word in kanji and kana has no other: 大きめ no 木の芽, 生きろ no kilogram, 抱きしめる
/// no 閉める, and かき混ぜる no 書く.
static bool isWholeWithKanji(const Morpheme &morpheme) {
    const auto &[written, start, features, baseReading, kana] = morpheme;
    const bool endsInKana = isKana(written.sliced(1));
    if (features[0] == "名詞" && (written.startsWith("ひと") || written.startsWith("さいの")))
        return true;  // ひと口 has no people, and さいの目 no age
    if (features[0] == "名詞") return isKana(written.right(1)) && written.size() > 2;
    return features[0] == "動詞" && (hasKanji(written.first(1)) || features[6].size() >= 4) &&
        (endsInKana || isKana(written.first(1)));
}

/// Whether nobody writes a form of する, いる or ある with kanji here, behind this word: つまみ食い
/// しないの has no 市内, and びっくりさせんな no 左遷.
static bool isSaidOf(const Morpheme &before, const Morpheme &verb, QStringView rest) {
    static const QStringList object{"が", "を"}, apart{"記号", "助詞"};
    const QString &base = verb.features[6];
    if (verb.features[4] == "サ変・スル")
        return object.contains(before.written) ||  // たびがしたい has no corpse
            (before.features[0] == "名詞" &&
                (hasKanji(before.written) || before.features[1] == "サ変接続" ||
                    rest.startsWith(u"した")));  // いのちびろいした
    if (base == "いる" && isKana(verb.written) && verb.written.startsWith("いた"))
        return true;  // ここにいたい has no pain
    return base == "いる" && rest.startsWith(u"いない") && apart.contains(before.features[0]);
}

/// Whether somebody asks or calls: そこ、座って has no 底, どう、元気？ no 銅, and おれ、行く no
/// 折れ.
static bool isCalling(const Morpheme &word, const Morpheme *before, QStringView rest) {
    static const QStringList asking{"ここ", "そこ", "どう"};
    const qsizetype size = word.written.size();
    const bool isFirst =
        !before || (before->features[0] == "記号" && before->features[1] != "空白");
    const bool isCalled = word.features[1] == "代名詞" && size < rest.size() &&
        QStringView(u"、！…").contains(rest[size]);
    return isFirst && (isCalled || asking.contains(word.written));
}

/// Whether a word in kana isn't the beginning of one in kanji.
static bool staysInKana(
    const Morpheme &word, const Morpheme *before, QStringView rest, bool isInKana) {
    const auto &[written, start, features, baseReading, kana] = word;
    if (before && isSaidOf(*before, word, rest)) return true;
    if (isCalling(word, before, rest)) return true;
    if (features[6] == "とく" && features[1] == "非自立") return true;  // やめとけ solves nothing
    static const QStringList opening{"記号", "副詞", "感動詞"};
    if (features[4] == "サ変・スル" &&
        (!before || (opening.contains(before->features[0]) && before->features[1] != "空白")))
        return true;  // しなきゃ has no 市, and したほうがいい no 下
    const bool isCried =
        rest.startsWith(u"きた") && rest.size() > 2 && QStringView(u"！？。").contains(rest[2]);
    if (isCried && before && before->features[0] == "名詞") return true;  // バスきた！ has no north
    if (written == "なんか" && features[0] == "助詞") return true;  // お化けなんか has no 何回
    if (written == "くらい" && before && before->features[5] == "基本形")
        return true;  // 溢れるくらい has no 位
    if (before && before->written == "が" && rest.startsWith(u"きたから"))
        return true;  // 店長がきたから has no north
    if (isInKana) return false;
    // ご一緒に has no 五, and お持ちします no 尾
    const bool isPolite = written.startsWith("お") && hasKanji(written.mid(1, 1));
    return isPolite || (isKana(written) && features[0] == "接頭詞") ||
        isAdding(word, before ? before->written : QString()) ||
        features[6] == "ある" ||                           // 電話あって and 38度あった meet nobody
        (features[5] == "未然ウ接続" && isKana(written));  // ペースでいこう has no 以降
}

/// What grammar tells about the words in kana of a text with kanji.
static Grammar grammarOf(
    const QString &text, const QList<qsizetype> &breaks, const QList<WholeWord> &cries) {
    const bool isInKana = !hasKanji(text);
    Grammar grammar{costOf};
    const Morpheme *before = nullptr;
    const auto morphemes = morphemesOf(text, breaks, cries);
    for (const Morpheme &morpheme : morphemes) {
        const auto &[written, start, features, baseReading, kana] = morpheme;
        if (staysInKana(morpheme, before, QStringView(text).sliced(start), isInKana))
            grammar.endings += start;
        if (!isInKana && !baseReading.empty() && before > morphemes.data() &&
            !before[-1].baseReading.empty()) {
            const Morpheme &noun = before[-1];
            if (isKana(noun.written)) grammar.words[noun.start] = noun.start + noun.written.size();
            for (const Morpheme &word : {noun, morpheme})
                if (isKana(word.written)) grammar.meant[word.start] = word.features[6];
        }
        if (features[0] == "動詞" && features[1] == "非自立" && isKana(written) && !isInKana)
            grammar.words[start] = start + written.size();
        // 誰かいたんだ has no 痛む
        if (written == "たん" && features[0] == "助動詞" && before && before->written == "い")
            grammar.endings += before->start;
        // 急ごう has no 号
        if (features[5] == "未然ウ接続" && !isKana(written))
            grammar.endings += start + written.size() - 1;
        // すこしやすもう has no 相撲
        if (features[5] == "未然ウ接続" && features[1] == "自立" && isKana(written) &&
            written.size() > 2)
            grammar.words[start] = start + features[6].size() - 1;
        // 皮むけた has 剥ける of 皮が剥ける, not 向ける, and アイロンかけた no 書ける
        const bool isBesideNoun = !isInKana || (before && isKatakana(before->written[0]));
        if (isBesideNoun && isKana(written) && !baseReading.empty()) {
            if (hasKanji(features[6])) grammar.endings += start;
            else grammar.words[start] = start + features[6].size() - 1;  // 駄々こねて has no 寝て
        }
        const bool isInflected = features[0] == "形容詞" || features[0] == "動詞";
        if (isKana(written) ? isWholeInKana(morpheme, before, isInKana)
                            : isWholeWithKanji(morpheme))
            grammar.words[start] =
                start + (isKana(written) ? features[6].size() - isInflected : written.size());
        // 電車がくるまで has no 車, nor 後でかける 出かける, nor 遅刻しちまった 待つ, nor ですわ
        // 吸う
        static const QStringList whole{
            "まで", "後で", "たまえ", "ちまっ", "ちまう", "です", "ます", "んさい"};
        if (!isInKana && whole.contains(written)) grammar.words[start] = start + written.size();
        before = &morpheme;
    }
    for (const WholeWord &cry : cries) {
        grammar.endings += cry.start;
        grammar.words[cry.start] = cry.end;
    }
    return grammar;
}

/// Which of these places are within a verb or noun in kana.
static QList<qsizetype> startsWithin(
    const std::vector<Morpheme> &morphemes, const QList<qsizetype> &places) {
    static const QStringList independent = {"動詞", "名詞", "形容詞"};
    QList<qsizetype> within;
    for (const Morpheme &word : morphemes)
        if (isKana(word.written) && independent.contains(word.features[0]) &&
            !(word.features[0] == "動詞" && word.features[1] == "非自立"))  // 寝とこう
            std::ranges::copy_if(places, std::back_inserter(within), [&](qsizetype place) {
                return place > word.start && place < word.start + word.written.size();
            });
    return within;
}

/// Words whose last kanji MeCab has taken for that of a phrase, as in 実家に帰る.
static QList<WholeWord> tornByPhrases(const std::vector<Morpheme> &morphemes) {
    QList<WholeWord> torn;
    for (size_t i = 1; i < morphemes.size(); ++i) {
        const Morpheme &first = morphemes[i - 1], &last = morphemes[i];
        if (last.baseReading.empty() || last.features[0] != "名詞" || !isKanji(last.written[0]) ||
            first.written.size() != 1 || !isKanji(first.written[0]))
            continue;
        const auto whole = morphemesOf(first.written + last.written);
        if (whole.size() == 1 && whole[0].features[0] == "名詞" && !isUnknown(whole[0].features))
            torn += {first.start, last.start + last.written.size(), "名詞,*"};
    }
    return torn;
}

/// Whether a noun is one such as 手洗, which others write 手洗い, with this verb. 質問って何 has no
/// 問う.
static bool isWithoutKana(const Morpheme &noun, const Morpheme &verb) {
    const QString whole = noun.features.value(7), end = verb.features.value(7);
    return !whole.isEmpty() && !end.isEmpty() && whole.chopped(1).endsWith(end.chopped(1));
}

/// Whether a noun stands there itself, since it doesn't sound like a verb: 便利そう has no 利す,
/// and 意見ない no 見る. But 家出ない has 出る.
static bool isNounItself(const Morpheme &noun, const Morpheme &next, const Morpheme &verb) {
    static const QStringList behindNouns{"ない", "そう"};
    return behindNouns.contains(next.features.value(6)) && hasKanji(noun.written.right(1)) &&
        !noun.features.value(7).endsWith(verb.features.value(7));
}

/// Where nouns end in a verb or adjective whose particle is left out: 歯磨いて has 歯, 車止めて 車,
/// 坂上がって 坂, and 頭痛い 頭.
static QList<qsizetype> verbsInNouns(const std::vector<Morpheme> &morphemes) {
    static const QRegularExpression kanji("\\p{sc:Han}");
    static const QStringList behindStems{"て", "た", "てる", "ない", "たい", "そう"},
        behindParts{"って", "い"};
    QList<qsizetype> places;
    for (size_t i = 0; i + 1 < morphemes.size(); ++i) {
        const QString &noun = morphemes[i].written, &next = morphemes[i + 1].written;
        const qsizetype last = noun.lastIndexOf(kanji);
        const QString base = morphemes[i + 1].features.value(6);
        const bool isStem = behindStems.contains(base);
        if (morphemes[i].features[0] != "名詞" || last < 1 ||
            !(isStem || base == "がる" || behindParts.contains(next)))
            continue;
        for (const Morpheme &word : morphemesOf(noun + next + "て", {last}))
            if (word.start == last && (next != "って" || isWithoutKana(morphemes[i], word)) &&
                !isNounItself(morphemes[i], morphemes[i + 1], word) &&
                (word.features[0] == "動詞" || word.features[0] == "形容詞") &&
                word.start + word.written.size() >= noun.size() + !isStem)
                places += morphemes[i].start + last;
    }
    return places;
}

/// Where words end that the sentence tells, though MeCab has another with their last letters:
/// 三十分水につける has no 分水, and この間貸した no 間貸.
static QList<qsizetype> endsWithin(const std::vector<Morpheme> &morphemes, const QString &text) {
    QList<qsizetype> ends;
    for (const auto &[start, said] : sentenceReadings(text).asKeyValueRange()) {
        const qsizetype end = start + said.text.size();
        for (const Morpheme &word : morphemes)
            if (word.start > start && word.start < end && word.start + word.written.size() > end &&
                isKanji(text[end]) && text[end] != u'間')  // 十分間
                ends += end;
    }
    return ends;
}

/// What the sentence tells about its words in kanji, as they are usually written or in the
/// original: ご来館の方. Days of the week have others beside them that are written so: ひ（火）
/// isn't 日（火）.
static QMap<qsizetype, SentenceReading> readingsIn(const UsualText &usual, const QString &text) {
    auto readings = sentenceReadings(usual.text);
    const auto written = sentenceReadings(text);
    readings.removeIf([&](QMap<qsizetype, SentenceReading>::iterator found) {
        return found->reading == readingOfWeekday(found->text) &&
            !written.contains(usual.begins[found.key()]);
    });
    for (const auto &[place, said] : written.asKeyValueRange()) {
        const qsizetype start = usual.begins.indexOf(place);
        if (start >= 0 && !readings.contains(start) &&
            usual.text.sliced(start).startsWith(said.text))
            readings[start] = said;
    }
    return readings;
}

namespace {
/// A row of text, prepared for its analysis.
struct Row {
    QString text;
    QList<qsizetype> places;  // of its letters in the line
    QList<qsizetype> breaks;  // where words certainly begin
    QList<WholeWord> cries;
};
}  // namespace

/// The row that begins at this position of a line. Blanks separate its words, but not those after
/// the particles of a sentence, as in がっこうへ いきます.
static Row prepared(const QString &written, qsizetype begin) {
    static const QRegularExpression withinSentence(
        "(?<=[ぁ-ヺー一-鿿々][はがをにへでともてば]|[0-9０-９].に)　(?=[ぁ-ヺ一-鿿])");
    Row row{.text = inFullWidth(written)};
    auto &[text, places, breaks, cries] = row;
    places.resize(text.size());
    std::iota(places.begin(), places.end(), begin);
    if (hasKanji(text) && isHiragana(text.back())) {  // しっかりしろ ends a sentence
        text += u'。';
        places += places.back();
    }
    removeShouts(text, places);
    writeOut(text, places);
    for (const auto &blank : withinSentence.globalMatch(text)) {
        places.removeAt(blank.capturedStart() - breaks.size());
        breaks += blank.capturedStart() - breaks.size();
    }
    text.remove(withinSentence);
    static const QString number = "[一二三四五六七八九十]";
    static const QRegularExpression border(QStringList{
        "(?<!^)(?=ください)",     // りんごください has no 隣国
        "(?<=[てで]た)(?=だろ)",  // nor 見てただろ a ただ
        // nor 三分の一食べた three minutes and a meal
        "(?<=" + number + ")(?=分の" + number + ")", "(?<=分の" + number + ")",
        // once upon a time is no 一時に, 一時半 or 一時から
        "(?<!" + number + "一)(?<=一)(?=時(?:[に半]|から|まで|ごろ|頃|過ぎ|すぎ|ちょうど))",
        // what may be a name, a weighing or a division of sumo, but hardly is
        "(?<=\\p{sc:Han})(?<![目世身])(?=の[上下中前外](?!\\p{sc:Han}))", "(?<=目)(?=の子)",
        "(?<=" + number + "段)(?=目)", "(?<=" + number + "時)(?=の間)",
        "(?<=^そう|[、。！？…「]そう)(?=さ(?:[ねなあ、。！…]|$))",  // no 操作
        "(?<=孫)(?=の手を)",                                        // no backscratcher
        // 娘はやらん has no 流行る
        "(?<=\\p{sc:Han}は)(?=や[らりるれっ])",
        // 発表会見に来て has no 会見, 本来たって no 本来, and 前後ろ逆 no 前後
        "(?<=会)(?=見に[行来いき])", "(?<=本)(?=来[たて])", "(?<=前)(?=後ろ)",
        // できるかわからない has no river, なんかあったら no alas, and いらないならもらう no 盛る
        "(?<=か)(?=わか[らりるっん])", "(?<=あっ)(?=たら)", "(?<=なら)(?=もら[うえっいわ])"}
            .join('|'));
    for (const auto &found : border.globalMatch(text))
        if (!breaks.contains(found.capturedStart())) breaks += found.capturedStart();
    std::ranges::sort(breaks);
    cries = criesIn(text);
    return row;
}

/// The morphemes of a row in its usual spelling.
static std::vector<Morpheme> morphemesOf(const Row &row, const UsualText &usual) {
    QList<qsizetype> breaks = row.breaks;
    for (qsizetype &place : breaks) place = usual.begins.indexOf(place);
    QList<WholeWord> cries = row.cries;
    for (WholeWord &cry : cries) {
        const qsizetype size = cry.end - cry.start;
        cry.start = usual.begins.indexOf(cry.start);
        cry.end = cry.start + size;
    }
    auto morphemes = morphemesOf(usual.text, breaks, cries);
    const auto starts = startsWithin(morphemes, usual.starts) + verbsInNouns(morphemes) +
        endsWithin(morphemes, usual.text);
    const auto torn = tornByPhrases(morphemes);
    if (!starts.isEmpty() || !torn.isEmpty())
        morphemes = morphemesOf(usual.text, breaks + starts, cries + torn);
    for (Morpheme &morpheme : morphemes)
        morpheme.kana = usual.original(row.text, morpheme.start, morpheme.written.size());
    joinPhrases(morphemes, breaks);
    return morphemes;
}

/// The reading of a word, without the kana behind it that some spellings leave out: in
/// 組み立てます, that of 組み立 is くみた.
static QString readingBefore(const QString &next, const Morpheme &morpheme) {
    const QString &written = morpheme.written, &heard = morpheme.features.value(7);
    const bool isRepeated = heard.size() > 1 && hiraToKata(next) == heard.right(1) &&
        readingOf(written + next) == hiragana(heard);
    return heard.chopped(isRepeated);
}

static std::vector<Json> wordsOfRow(const QString &written, size_t line, qsizetype begin) {
    const Row row = prepared(written, begin);
    const UsualText usual =
        inKanji(row.text, row.breaks, grammarOf(row.text, row.breaks, row.cries));
    const Certainty certainty(row.text, usual, row.breaks);
    auto morphemes = morphemesOf(row, usual);
    readInContext(morphemes, readingsIn(usual, row.text));
    const auto featuresAt = [&](size_t index) {
        return index < morphemes.size() ? morphemes[index].features : QStringList();
    };
    std::vector<Json> words;
    for (size_t i = 0; i < morphemes.size(); ++i) {
        const auto &[spelling, start, features, baseReading, kana] = morphemes[i];
        if (!isWord(morphemes[i], featuresAt(i - 1), featuresAt(i + 1)) ||
            isStammered(morphemes, i) || isTorn(morphemes, i))
            continue;
        const auto base = isUnknown(features) ? spelling : features[6];
        const bool isSure = certainty.isSure(morphemes[i], i ? &morphemes[i - 1] : nullptr);
        const qsizetype from = row.places[usual.begins[start]],
                        to = row.places[usual.ends[start + spelling.size() - 1] - 1] + 1;
        const bool isSaidTwice = written.sliced(from - begin, to - from) == spelling.repeated(2);
        const QString next = usual.text.mid(start + spelling.size(), 1),
                      heard = readingBefore(next, morphemes[i]).repeated(1 + isSaidTwice);
        words.push_back({{"base", base.toStdString()},
            {"pos",
                partOfSpeech(features, featuresAt(i + 1 + isAnnouncing(morphemes, i)))
                    .toStdString()},
            {"line", line}, {"start", from}, {"end", to},
            {"covered", isSure ? hiragana(heard) : ""}, {"reading", baseReadingOf(morphemes[i])},
            {"isTerm",
                !usual.names.contains(start) && !isName(morphemes, i) &&
                    !isGrammar(morphemes, i)}});
    }
    return words;
}

Json amountIn(const QString &text) {
    // read as in the dictionary, whatever their number makes of them: 三本 has ほん
    static const QHash<QString, const char *> counters{{"名", "めい"}, {"人", "にん"},
        {"円", "えん"}, {"枚", "まい"}, {"本", "ほん"}, {"個", "こ"}, {"杯", "はい"},
        {"匹", "ひき"}, {"冊", "さつ"}, {"台", "だい"}, {"回", "かい"}, {"階", "かい"},
        {"歳", "さい"}, {"才", "さい"}, {"分", "ふん"}, {"秒", "びょう"}, {"時", "じ"},
        {"時間", "じかん"}, {"日", "にち"}, {"週間", "しゅうかん"}, {"月", "がつ"},
        {"か月", "かげつ"}, {"年", "ねん"}, {"度", "ど"}, {"番", "ばん"}, {"着", "ちゃく"},
        {"足", "そく"}, {"羽", "わ"}, {"頭", "とう"}, {"軒", "けん"}, {"泊", "はく"},
        {"件", "けん"}, {"段", "だん"}, {"行", "ぎょう"}};
    static const QRegularExpression amount("^([一二三四五六七八九十百千万何０-９]+)(時間|" +
        counters.keys().join('|') +
        "|字)([半目間前後])?(です.*|だ.?|[はのにでも]|から|まで|ください|[くぐ]らい)?$");
    const QString written = inFullWidth(text);
    const auto found = amount.match(inKanji(written, {}, grammarOf(written, {}, {})).text);
    if (!found.hasMatch()) return {};
    const QString counter = found.captured(2) == "字" ? "時" : found.captured(2);  // rather よじ
    return {{"base", counter.toStdString()}, {"reading", counters[counter]},
        {"number", found.captured(1).toStdString()}};
}

/// A line may have several rows, such as a list of words.
std::vector<Json> wordsIn(const std::vector<std::string> &lines) {
    std::vector<Json> words;
    QStringList text;
    for (const std::string &line : lines) text += QString::fromStdString(line);
    const QSet<QString> names = namesIn(text.join('\n'));
    for (size_t line = 0; line < lines.size(); ++line) {
        qsizetype begin = 0;
        for (const QString &row : QString::fromStdString(lines[line]).split('\n')) {
            // what somebody says begins like any other sentence
            const qsizetype quoted = row.startsWith(u'「') || row.startsWith(u'『'),
                            closed = quoted && (row.endsWith(u'」') || row.endsWith(u'』'));
            const QString said = row.sliced(quoted).chopped(closed);
            for (auto &word : wordsOfRow(said, line, begin + quoted)) {
                if (isInName(names, row, word["start"].get<qsizetype>() - begin,
                        word["end"].get<qsizetype>() - begin))
                    word["isTerm"] = false;
                words.push_back(std::move(word));
            }
            begin += row.size() + 1;
        }
    }
    return words;
}

}  // namespace dev
