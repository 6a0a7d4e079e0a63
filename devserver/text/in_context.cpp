#include "devserver/text/in_context.h"
#include "app/core/japanese.h"
#include <QRegularExpression>

namespace dev {

/// The features of another verb that is written so, where they have this value: 降り is from 降る
/// if it is read ふり, though more often from 降りる.
static QStringList otherVerb(
    const Morpheme &morpheme, const QString &next, qsizetype feature, const QString &value) {
    static const int likely = 20;
    if (morpheme.features[0] != "動詞") return {};
    for (const auto &others : likelyMorphemesOf((morpheme.written + next).toStdString(), likely))
        for (const auto &[written, start, features, baseReading, kana] : others)
            if (!start && written == morpheme.written && features[0] == "動詞" &&
                features.value(feature) == value)
                return features;
    return {};
}

/// Applies what the sentence tells about a word, for which MeCab doesn't look far enough: the day
/// of the week in 3日(金), people in 日本人の方, つらい in 辛い思い, and 通う in 学校に通った. But
/// 何 is one word, however it sounds.
static void explain(Morpheme &morpheme, const QString &next, const SentenceReading &said) {
    QStringList &features = morpheme.features;
    if (said.reading.isEmpty() || said.text == "何" || isUnknown(features) ||
        !morpheme.written.startsWith(said.text) || !features[6].startsWith(said.text))
        return;
    const QString ending = morpheme.written.sliced(said.text.size());
    if (!isKana(ending)) return;
    const QString reading = hiraToKata(said.reading + ending);
    if (features[7] != reading)
        if (const auto verb = otherVerb(morpheme, next, 7, reading); !verb.isEmpty())
            features = verb;
    QString baseEnding = features[6].sliced(said.text.size());
    if (said.reading == readingOfWeekday(said.text)) {
        features[6] = said.text + "曜日";
        baseEnding = "ようび";
    }
    if (features[1] == "非自立" && features[0] != "動詞") features[1] = "一般";
    features[7] = said.reading + ending;
    if (!features[4].startsWith("カ変"))  // 来い is from くる
        morpheme.baseReading = (said.reading + baseEnding).toStdString();
}

/// Who says あれどうなった points at something, unlike あれ、いない.
static void readPronouns(std::vector<Morpheme> &morphemes) {
    for (size_t i = 0; i + 1 < morphemes.size(); ++i) {
        const auto &[written, start, features, baseReading, kana] = morphemes[i];
        if (written != "あれ" || features[0] != "感動詞" || morphemes[i + 1].features[0] == "記号")
            continue;
        const auto pronoun = morphemesOf(written, {}, {{0, written.size(), "名詞,代名詞,*"}});
        morphemes[i].features = pronoun[0].features;
    }
}

/// People and pets that 入れません can't go in, and put nothing in. Nor does who 会場に入れません,
/// or 遅れたら入れません and 並ばないと入れない. But 誰も入れるな says whom to keep out.
static void readEntering(std::vector<Morpheme> &morphemes) {
    static const QRegularExpression whoever("(?:[者人方車犬員様客]|ペット|以外|誰|子ども|子供)$");
    static const QStringList particles{"は", "も", "が", "でも"}, places{"に", "たら", "と", "て"},
        unable{"ませ", "そう"};
    bool hasObject = false;
    for (size_t i = 1; i < morphemes.size(); ++i) {
        const QString &before = morphemes[i - 1].written;
        if (before == "。") hasObject = false;
        hasObject |= before == "を";
        const QString next = i + 1 < morphemes.size() ? morphemes[i + 1].written : QString();
        const bool isUnable = !hasObject && places.contains(before) &&
            (unable.contains(next) ||
                (next == "ない" && i > 1 && morphemes[i - 2].features[6] == "ない"));
        const bool isWho = before == "以外" ||
            (i > 1 && particles.contains(before) && morphemes[i - 2].written.contains(whoever));
        QStringList &features = morphemes[i].features;
        if (features.value(6) != "入れる" || !(isUnable || isWho) || next == "な") continue;
        features[6] = "入る";
        features[7].replace("イレ", "ハイレ");
        morphemes[i].baseReading = "はいる";
    }
}

/// What somebody has done is no cry such as やった！, unless a sentence begins with it:
/// もうやった？
static void readAsVerbs(std::vector<Morpheme> &morphemes) {
    static const QStringList beforeCry = {"記号", "感動詞"};
    for (size_t i = 1; i < morphemes.size(); ++i) {
        const auto &[written, start, features, baseReading, kana] = morphemes[i];
        if (features[0] != "感動詞" || !written.endsWith("た") ||
            beforeCry.contains(morphemes[i - 1].features[0]))
            continue;
        const auto object = morphemesOf("を" + written);
        if (object.size() == 3)
            morphemes[i] = {object[1].written, start, object[1].features, {}, kana};
    }
}

/// The features of a noun that means something else than its verb does politely: お釣り, お祭り.
/// None if the dictionary has no such noun.
static QStringList politeNoun(const QString &written) {
    const auto noun = morphemesOf(written, {}, {{0, written.size(), "名詞,一般,丁寧,*"}});
    return noun.size() == 1 && !isUnknown(noun[0].features) ? noun[0].features : QStringList();
}

/// お釣りもらった and 今日もお疲れ have nouns, but お使いください, お話しした and 何をお使いですか
/// verbs.
static void readPoliteNouns(std::vector<Morpheme> &morphemes) {
    static const QStringList polite{"する", "できる", "いたす", "致す", "なさる", "くださる",
        "下さる", "いただく", "頂く", "願う", "申し上げる", "の"};
    for (size_t i = 0; i < morphemes.size(); ++i) {
        const QString next = i + 1 < morphemes.size() ? morphemes[i + 1].features[6] : QString();
        if (morphemes[i].features[0] != "動詞" || !morphemes[i].written.startsWith("お") ||
            polite.contains(next) || (i && morphemes[i - 1].written == "を"))
            continue;
        const QStringList noun = politeNoun(morphemes[i].written);
        if (!noun.isEmpty()) morphemes[i].features = noun;
    }
}

/// 古くなる has an adjective, though 古く alone says when.
static void readBecoming(std::vector<Morpheme> &morphemes) {
    for (size_t i = 0; i + 1 < morphemes.size(); ++i) {
        const auto &[written, start, features, baseReading, kana] = morphemes[i];
        if (features[0] == "形容詞" || !written.endsWith("く") || !hasKanji(written) ||
            morphemes[i + 1].features[6] != "なる")
            continue;
        const auto adjective = morphemesOf(written + "ない", {}, {{0, written.size(), "形容詞,*"}});
        if (!isUnknown(adjective[0].features)) morphemes[i].features = adjective[0].features;
    }
}

/// 獲物を追って has a verb, though 追って alone says when.
static void readBehindObjects(std::vector<Morpheme> &morphemes) {
    static const QStringList connecting{"副詞", "接続詞"};
    for (size_t i = 1; i < morphemes.size(); ++i) {
        const auto &[written, start, features, baseReading, kana] = morphemes[i];
        if (!connecting.contains(features[0]) || morphemes[i - 1].written != "を" ||
            !written.endsWith("て"))
            continue;
        const auto verb = morphemesOf(written, {}, {{0, written.size() - 1, "動詞,*"}});
        if (verb.size() == 2 && !isUnknown(verb[0].features))
            morphemes[i] = {verb[0].written, start, verb[0].features, {}, kana};
    }
}

/// お休みになる, お泊まりになる and お届けに来る say what somebody does, and have no holiday, night
/// or report. Nor does anything become of it. But who お祭りに行く deifies nobody.
static void readPoliteVerbs(std::vector<Morpheme> &morphemes) {
    static const QStringList coming{"来る", "行く", "伺う", "参る", "上がる"},
        to{"まで", "に", "へ"};
    for (size_t i = 0; i + 2 < morphemes.size(); ++i) {
        const QString &written = morphemes[i].written, next = morphemes[i + 1].features[6],
                      &after = morphemes[i + 2].features[6],
                      before = i ? morphemes[i - 1].written : QString();
        const bool isPrefixed = before == "お";
        if (!isPrefixed && !written.startsWith("お")) continue;
        // 線の内側までお下がりください hands nothing down
        const bool isMoving = morphemes[i + 1].written == "ください" && to.contains(before);
        const bool isOwnNoun = !politeNoun(isPrefixed ? "お" + written : written).isEmpty(),
                   isBecoming = next == "に" && after == "なる",
                   saysWhat = isPrefixed && next == "に" && coming.contains(after) && !isOwnNoun,
                   isDone = isMoving ||
            (next == "する" && !isOwnNoun) ||  // お呼びします, 何をお使いですか
            (before == "を" && next == "です") ||
            (written == "お使い" && next == "の");  // お使いのパソコン has no errand
        if (morphemes[i].features[0] == "動詞" && (isBecoming || saysWhat))
            morphemes[i + 2].features[1] = "非自立";
        if (morphemes[i].features[0] != "名詞" ||
            !(isBecoming || saysWhat || isDone || (isPrefixed && written == "届け")))
            continue;
        const auto verb = morphemesOf(written.sliced(!isPrefixed) + "ます");
        if (verb[0].features[0] != "動詞") continue;
        morphemes[i].features = verb[0].features;
        if (!isPrefixed) morphemes[i].features[7].prepend("オ");
        if (isBecoming) morphemes[i + 2].features[1] = "非自立";
    }
}

static const QStringList going{"行く", "いく", "来る", "くる", "出る", "出かける", "帰る", "戻る",
    "寄る", "参る", "伺う", "上がる", "向かう"};

/// 髪を切りに行く, 回しっぱなし, 傘差しながら and 電源切り忘れた have verbs, though MeCab prefers
/// the nouns. But who 早めに行く advances nothing.
static void readStems(std::vector<Morpheme> &morphemes) {
    static const QRegularExpression stem("^\\p{sc:Han}[^\\p{sc:Han}め]$");
    static const QStringList behindStems{"っぱなし", "ながら", "忘れる"};
    for (size_t i = 0; i + 1 < morphemes.size(); ++i) {
        auto &[written, start, features, baseReading, kana] = morphemes[i];
        const QString &next = morphemes[i + 1].written;
        const bool isGoing = next == "に" && i + 2 < morphemes.size() &&
            going.contains(morphemes[i + 2].features[6]) &&
            (features[1] == "接尾" || written.contains(stem)),
                   isPolite = i && morphemes[i - 1].written == "お";
        if (features[0] != "名詞" || isPolite ||
            !(isGoing || behindStems.contains(morphemes[i + 1].features[6])))
            continue;
        const auto verb = morphemesOf(written + "ます");
        if (verb[0].features[0] == "動詞") features = verb[0].features;
    }
}

/// 引き出しです, 迎えが来た and 目覚まし鳴らない have nouns, though MeCab prefers the verbs. But
/// お金を引き出しに行く tells what for, お引き出しになる is polite, and ゴミ出し is said of what
/// somebody does.
static void readNouns(std::vector<Morpheme> &morphemes) {
    static const QStringList behindNouns{
        "です", "でし", "でしょ", "だ", "だっ", "の", "を", "が", "は", "も", "に"};
    bool hasObject = false;  // 卵を溶いて回し入れる tells what somebody does with it
    for (size_t i = 0; i + 1 < morphemes.size(); ++i) {
        auto &[written, start, features, baseReading, kana] = morphemes[i];
        hasObject = written == "を" || (hasObject && features[0] != "記号");
        const QString &next = morphemes[i + 1].written,
                      before = i ? morphemes[i - 1].written : QString(),
                      after = i + 2 < morphemes.size() ? morphemes[i + 2].features[6] : QString();
        const bool isStem = features[0] == "動詞" && features[1] == "自立" &&
            features[5] == "連用形" && written.size() > (hasKanji(written) ? 1 : 2);
        const bool isDone = before == "を" || before == "お" || written.startsWith("お") ||
            (i && morphemes[i - 1].features[0] == "名詞") ||
            (next == "に" ? going.contains(after) : after == "する");  // 引き出しはしない
        const QStringList &verb = morphemes[i + 1].features;
        const bool isBesideNoun = verb[0] == "名詞" && (verb[1] == "代名詞" || verb[1] == "一般"),
                   isSubject = isBesideNoun || verb[6] == "できる" ||
            (!hasObject && verb[1] == "自立" && !going.contains(verb[6]));
        if (!isStem || isDone || !(isSubject || behindNouns.contains(next))) continue;
        const auto noun = morphemesOf(written, {}, {{0, written.size(), "名詞,*"}});
        if (noun.size() == 1 && !isUnknown(noun[0].features)) features = noun[0].features;
    }
}

/// Whether something is said to be done with an object, perhaps without を, as in お茶入れよ.
static bool hasObject(const std::vector<Morpheme> &morphemes, size_t verb) {
    const QStringList before = verb ? morphemes[verb - 1].features : QStringList();
    for (size_t i = verb; i-- > 0 && morphemes[i].features[0] != "記号";)
        if (morphemes[i].written == "を") return true;
    return before.value(0) == "名詞" && before[1] != "副詞可能";
}

/// Who asks 立てるか？ puts up nothing, unlike who does so with something: 旗を立てる.
static void readStanding(std::vector<Morpheme> &morphemes) {
    for (size_t i = 0; i < morphemes.size(); ++i) {
        QStringList &features = morphemes[i].features;
        if (features.value(6) != "立てる" || hasObject(morphemes, i)) continue;
        features[6] = "立つ";
        morphemes[i].baseReading = "たつ";
    }
}

/// 刀を抜け！, 門よ、開け！, 落ち着け、 and 中に入れよ are orders, for which 抜ける, 開ける,
/// 落ち着ける and 入れる have other forms. But 任せな is none of 任す. Nor has よせ！ a noun,
/// unlike 構え！, which isn't from 構う. And お待たせ！ is none.
static void readOrders(std::vector<Morpheme> &morphemes) {
    static const QStringList insisting{"よ", "ったら", "ってば"}, beforeOrder{"記号", "感動詞"},
        others{"構え", "おれ", "かれ"};
    for (size_t i = 0; i + 1 < morphemes.size(); ++i) {
        const auto &[written, start, features, baseReading, kana] = morphemes[i];
        const QString &next = morphemes[i + 1].written;
        const bool isAlone = !i || beforeOrder.contains(morphemes[i - 1].features[0]),
                   isInsisting = insisting.contains(next),
                   isCalled = next == "！" || next == "。" || (next == "、" && isAlone);
        if (features[5] == "命令ｅ" && next == "な")
            if (const auto verb = otherVerb(morphemes[i], next, 5, "連用形"); !verb.isEmpty())
                morphemes[i].features = verb;
        if (next == "ね" && features[5] == "命令ｅ")  // 片付けね isn't from 片付く
            if (const auto verb = otherVerb(morphemes[i], "て", 5, "連用形"); !verb.isEmpty())
                morphemes[i].features = verb;
        if ((!isInsisting && !isCalled) || (i && morphemes[i - 1].written == "お")) continue;
        if (features[4] == "一段" && features[5] == "連用形" &&
            (isCalled || !hasObject(morphemes, i))) {
            const auto verb = otherVerb(morphemes[i], next, 5, "命令ｅ");
            if (!verb.isEmpty()) morphemes[i].features = verb;
        }
        // これ、 is no form of 凝る
        if (features[0] != "名詞" || features[1] == "代名詞" || others.contains(written) ||
            !isAlone || kana != written)
            continue;
        const auto verb = morphemesOf(written + "。", {}, {{0, written.size(), "動詞,*"}});
        if (verb.size() == 2 && verb[0].features.value(5) == "命令ｅ")
            morphemes[i].features = verb[0].features;
    }
}

/// そんなわけない and あるわけないだろ have a noun, since no verb follows these words: nothing is
/// divided.
static void readFormalNouns(std::vector<Morpheme> &morphemes) {
    for (size_t i = 1; i < morphemes.size(); ++i) {
        const auto &[written, start, features, baseReading, kana] = morphemes[i];
        const QStringList &before = morphemes[i - 1].features;
        const bool isDescribed = before[0] == "連体詞" || before.value(5) == "基本形";
        if (!isDescribed || features[0] != "動詞" || !isKana(written)) continue;
        const auto noun = morphemesOf(written, {}, {{0, written.size(), "名詞,非自立,*"}});
        if (noun.size() == 1 && !isUnknown(noun[0].features))
            morphemes[i].features = noun[0].features;
    }
}

/// する気にならない tells whether somebody feels like it, unlike 気にならない, which bothers
/// nobody.
static void readFeelings(std::vector<Morpheme> &morphemes) {
    for (size_t i = 1; i < morphemes.size(); ++i)
        if (morphemes[i].features[6].startsWith("気にな") &&
            morphemes[i - 1].features.value(5) == "基本形") {
            morphemes[i].features = {"名詞", "一般", "*", "*", "*", "*", "気", "キ"};
            morphemes[i].baseReading.clear();
        }
}

/// 向いてる is from 向く, of which it has the form, not 向う, though MeCab lets てる follow either.
static void readBeforeTeru(std::vector<Morpheme> &morphemes) {
    for (size_t i = 0; i + 1 < morphemes.size(); ++i) {
        const QStringList &features = morphemes[i].features, &next = morphemes[i + 1].features;
        if (next.value(6) != "てる" || features[5] != "連用形" || !features[4].startsWith("五段") ||
            features[4].contains("サ行"))
            continue;
        const auto verb = otherVerb(morphemes[i], "てる", 5, "連用タ接続");
        if (!verb.isEmpty()) morphemes[i].features = verb;
    }
}

/// Takes the reading from the original if that has kana. 家 is no suffix if it is read いえ.
static void readAsOriginal(Morpheme &morpheme, const QString &next) {
    QStringList &features = morpheme.features;
    const QString heard = hiraToKata(morpheme.kana);
    if (morpheme.kana == morpheme.written || hasKanji(morpheme.kana) || isUnknown(features) ||
        heard.contains(features[7]) ||
        (features[0] == "名詞" && heard.size() > 1 &&
            heard.sliced(1) == features[7].sliced(1)))  // 本 in さんぼん
        return;
    if (const QStringList verb = otherVerb(morpheme, next, 7, heard); !verb.isEmpty())
        features = verb;
    features[7] = heard;
    morpheme.baseReading.clear();
    if (features[1] == "接尾") features[1] = features[2] = "一般";
}

/// 38度, 36.5度 and 三十五度 are degrees, unlike 3度, "three times".
static void readDegrees(std::vector<Morpheme> &morphemes) {
    const auto isDigit = [&](size_t i) { return morphemes[i].features[1] == "数"; };
    for (size_t i = 2; i < morphemes.size(); ++i)
        if (morphemes[i].written == "度" && isDigit(i - 1) &&
            (isDigit(i - 2) || morphemes[i - 2].written == "．"))
            morphemes[i].features[2] = "一般";
}

/// A worksheet leaves out the verb that しまう, おく or くれる helps: 忘れて（　　）しまった. But
/// うち（　）います only lacks a particle.
static void readBehindBlanks(std::vector<Morpheme> &morphemes) {
    static const QRegularExpression blank("^(（　*）|［　*］|＿+)$");
    QString marks;
    size_t first = 0;
    for (size_t i = 0; i < morphemes.size(); ++i) {
        const auto &[written, start, features, baseReading, kana] = morphemes[i];
        if (features[0] == "記号") {
            if (marks.isEmpty()) first = i;
            marks += written;
            continue;
        }
        const bool isBlank = std::exchange(marks, {}).contains(blank);
        if (!isBlank || (first && morphemes[first - 1].features[0] == "名詞")) continue;
        const auto helping = morphemesOf("見て" + written + "た");
        if (helping.size() > 2 && helping[2].features[0] == "動詞" &&
            helping[2].features[1] == "非自立")
            morphemes[i].features = helping[2].features;
    }
}

/// くれるといいけど hopes for something good, and says nothing.
static void readHopes(std::vector<Morpheme> &morphemes) {
    static const QStringList behindStems{"ながら", "つつ", "に", "は", "も"};
    for (size_t i = 0; i + 1 < morphemes.size(); ++i) {
        const Morpheme &next = morphemes[i + 1];
        if (morphemes[i].written == "いい" && morphemes[i].features[0] == "動詞" &&
            next.features[0] == "助詞" && !behindStems.contains(next.written))
            morphemes[i].features = morphemesOf("いい")[0].features;
    }
}

/// さっきはごめん apologizes, but もうごめんだ has had enough.
static void readApologies(std::vector<Morpheme> &morphemes) {
    for (size_t i = 0; i < morphemes.size(); ++i) {
        QStringList &features = morphemes[i].features;
        const bool isSpokenOf = i + 1 < morphemes.size() &&
            QStringList{"だ", "です", "を"}.contains(morphemes[i + 1].written);
        if (features.value(6) == "ごめん" && !isSpokenOf) features[0] = "感動詞";
    }
}

/// Nobody gives or gets anything in ご返信ください, ご利用いただき and 見ていただけますか, unlike
/// りんごください, which says "please".
static void readPoliteEndings(std::vector<Morpheme> &morphemes) {
    static const QStringList polite{"くださる", "いただく", "いただき", "いただける"},
        actions{"サ変接続", "接続助詞"};
    for (size_t i = 1; i < morphemes.size(); ++i) {
        const Morpheme &before = morphemes[i - 1];
        const bool isDone = before.written == "ご覧" || actions.contains(before.features[1]) ||
            (i > 1 && morphemes[i - 2].kana == "ご");
        QStringList &features = morphemes[i].features;
        if (!polite.contains(features[6])) continue;
        if (isDone) features[1] = "非自立";
        else if (features[1] == "自立" && morphemes[i].kana == "ください")
            features = {"感動詞", "*", "*", "*", "*", "*", "ください", "クダサイ"};
    }
}

/// The features of a noun as those of a subject: 橋 is はし, not きょう as behind names.
static void readAsWord(Morpheme &noun) {
    const auto subject = morphemesOf(noun.written + "は");
    if (subject.size() == 2) noun.features = subject[0].features;
}

/// Only nouns have suffixes: できる方 is somebody, unlike 作り方, and 老朽化した橋 a はし. Nor has
/// 私車だから one.
static void readBehindOthers(std::vector<Morpheme> &morphemes) {
    static const QStringList others{"助詞", "助動詞", "連体詞", "副詞"}, marks{"読点", "句点"};
    for (size_t i = 1; i < morphemes.size(); ++i) {
        Morpheme &word = morphemes[i];
        const auto &[written, start, before, baseReading, kana] = morphemes[i - 1];
        if (word.features[0] != "名詞" || word.features[1] != "接尾") continue;
        if (!hasKanji(word.written)) continue;  // ほしいそうです
        if (before.value(5) == "基本形") word.features[1] = word.features[2] = "一般";
        else if (others.contains(before[0]) || marks.contains(before[1]) || written == "した" ||
            (before[1] == "代名詞" && word.written == "車"))
            readAsWord(word);
    }
}

/// 学生ではありません and 売り物ではない say what something isn't, and have no ある, nor has
/// 飛んでない ない. But お金はない has ない.
static void readNegations(std::vector<Morpheme> &morphemes) {
    static const QStringList negated{"ある", "ない"};
    for (size_t i = 2; i < morphemes.size(); ++i)
        if (morphemes[i].features[6] == "ない" && morphemes[i - 1].features[1] == "接続助詞") {
            morphemes[i].features[1] = "非自立";
        } else if (negated.contains(morphemes[i].features[6]) && morphemes[i - 1].written == "は") {
            const bool isEnding =
                morphemes[i - 2].features[0] == "助動詞" || morphemes[i - 2].written == "で";
            morphemes[i].features[1] = isEnding ? "非自立" : "自立";
            if (morphemes[i].features[0] == "助動詞") morphemes[i].features[0] = "形容詞";
        }
}

/// Reads kanji that stand alone, as in a list, as a word rather than a suffix or a name: した in
/// 上 ↔ 下, and でぐち in 出口：출구.
static void readAlone(std::vector<Morpheme> &morphemes) {
    const auto isBreak = [&](size_t i) {
        return i >= morphemes.size() || !morphemes[i].written.front().isLetterOrNumber();
    };
    for (size_t i = 0; i < morphemes.size(); ++i) {
        Morpheme &kanji = morphemes[i];
        const bool isUnclear = kanji.written.size() == 1 || kanji.features.value(2) == "人名";
        if (kanji.features[0] != "名詞" || !isUnclear || !hasKanji(kanji.written) ||
            kanji.kana != kanji.written || !isBreak(i - 1) || !isBreak(i + 1))
            continue;
        readAsWord(kanji);
    }
}

void readInContext(std::vector<Morpheme> &morphemes, const QMap<qsizetype, SentenceReading> &said) {
    readAsVerbs(morphemes);
    readBehindObjects(morphemes);
    readBecoming(morphemes);
    readPronouns(morphemes);
    readPoliteNouns(morphemes);
    readPoliteVerbs(morphemes);
    readStems(morphemes);
    readNouns(morphemes);
    readOrders(morphemes);
    readStanding(morphemes);
    readFormalNouns(morphemes);
    readFeelings(morphemes);
    readBeforeTeru(morphemes);
    readNegations(morphemes);
    readHopes(morphemes);
    readApologies(morphemes);
    readDegrees(morphemes);
    readEntering(morphemes);
    readPoliteEndings(morphemes);
    readBehindOthers(morphemes);
    readBehindBlanks(morphemes);
    readAlone(morphemes);
    for (size_t i = 0; i < morphemes.size(); ++i) {
        const QString next = i + 1 < morphemes.size() ? morphemes[i + 1].written : QString();
        explain(morphemes[i], next, said.value(morphemes[i].start));
        readAsOriginal(morphemes[i], next);
    }
}

}  // namespace dev
