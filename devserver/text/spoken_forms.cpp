/*
 * Rewrites spoken Japanese in place as the words of a plain sentence. writeOut mends two
 * spellings, then passes the same text and places through seven steps in a fixed order, so that
 * later ones see what earlier ones wrote. On entry, places needs an entry for each letter. A step
 * that cuts a letter cuts its entry, one that adds a letter repeats that of a neighbour, and a
 * swap of equal length leaves the list alone. Patterns propose the changes, and where they aren't
 * enough, the morphemes or the costs decide.
 */
#include "devserver/text/spoken_forms.h"
#include "devserver/text/morphemes.h"
#include <QRegularExpression>

namespace dev {

// One kana, ー or kanji. The patterns below forbid it before or behind a word that has to stand
// alone.
static const QString letter = "[ぁ-ヺー一-鿿]";

/// Leaves out what somebody says twice, as in 行く行く！, はいはい and うそうそ. But わくわく is
/// one word.
static void removeRepeated(QString &text, QList<qsizetype> &places) {
    // The pair must stand alone, though one that begins with a kanji may follow other letters.
    static const QRegularExpression twice(
        "(?:(?<!" + letter + ")|(?=[一-鿿]))([ぁ-ん一-鿿]{2,})\\1(?!" + letter + ")");
    static const QStringList repeated{"動詞", "感動詞"};
    // The search goes on behind the first of the two, which is also the end of the word once the
    // other is cut.
    for (auto match = twice.match(text); match.hasMatch();
        match = twice.match(text, match.capturedEnd(1))) {
        const auto once = morphemesOf(match.captured(1)), all = morphemesOf(match.captured());
        const bool isMimetic = all[0].features[0] == "副詞" && isKana(match.captured());
        // Apart from うそ, the half must be a single verb or interjection, and the whole no adverb
        // in kana.
        const bool isSaidTwice = match.captured(1) == "うそ" ||
            (once.size() == 1 && !isMimetic && repeated.contains(once[0].features[0]));
        if (!isSaidTwice) continue;
        // the place of the word is that of both
        text.remove(match.capturedStart() + 1, match.capturedLength(1));
        // 行く行く loses letters 1 and 2, く行, and not 2 and 3: what is left reads the same, but has
        // the places 0 and 3.
        places.remove(match.capturedStart() + 1, match.capturedLength(1));
    }
}

/// ほんとに is 本当に, but ほんとざっし and ほんと　ざっし a book and a magazine.
static void spellOutReally(QString &text, QList<qsizetype> &places) {
    static const QRegularExpression really(
        "(?<!" + letter + ")ほんと(?=に|の|だ|です|か|ほんと|(?!　?" + letter + "))");
    // This ends although it searches from the start again, since ほんとう no longer matches.
    for (auto match = really.match(text); match.hasMatch(); match = really.match(text)) {
        const qsizetype end = match.capturedEnd();
        text.insert(end, u'う');
        // The new う shares the place of と.
        places.insert(end, places[end - 1]);
    }
}

/// 開けといて is 開けておいて, and おろしといて おろしておいて, but 君といて and わたしといて have
/// と.
static void spellOutOku(QString &text, QList<qsizetype> &places) {
    // Both spellings have three letters, so the places stay as they are.
    static const QRegularExpression advice("ときな(?=よ?(?:って)?(?!" + letter + "))");
    text.replace(advice, "といて");  // やめときな
    for (qsizetype at = -1; (at = text.indexOf("といて", at + 1)) >= 0;) {
        const QString full = QString(text).replace(at, 1, "てお"), before = text.first(at);
        // Behind し, as in おろしといて, the full form is taken without comparing costs, unless the word
        // is わたし.
        const bool isDone = before.endsWith("し") && !before.endsWith("わたし");
        // Elsewhere the text with ておいて must cost at least moreUsual less than the one with といて.
        if (!isDone && costOf(text) - costOf(full) < moreUsual) continue;
        text = full;
        // One letter became two, so て and お both get the place of と.
        places.insert(at, places[at]);
    }
}

/// おすわりください, おもちしましょう and おかけして have the verbs of すわります, もちましょう and
/// かけて. But there is no まちて in おまちして.
static void removePoliteness(QString &text, QList<qsizetype> &places) {
    // し counts before ます, ました and ましょ, or before て and た if the letter in front of it isn't ま,
    // which leaves out まして and ました.
    static const QRegularExpression polite("(?:^|(?<=[はがをにも])|(?<!" + letter +
        "))お([ぁ-ん]{1,5}?)(?:(ください)|し(?=ます|ました|ましょ|(?<=[ぁ-ん]{2}[^ま]し)[てた]))");
    static const QStringList nouns{"かし", "かね", "さけ", "ねがい"};  // おかねください
    for (auto match = polite.match(text); match.hasMatch();) {
        const QString stem = match.captured(1);
        const auto verb = morphemesOf(stem + "ます");
        const qsizetype start = match.capturedStart(), end = match.capturedEnd(1);
        // A request may end the text, and the remainder keeps the index within it.
        const bool isBeforeTe =
            QStringView(u"てた").contains(text[match.capturedEnd() % text.size()]);
        // Only 一段 verbs have the same stem before ます and て: かけます and かけて, but もちます and もって.
        const bool isVerb = verb[0].written == stem && verb[0].features[0] == "動詞" &&
            !nouns.contains(stem) && (!isBeforeTe || verb[0].features[4] == "一段");
        if (isVerb) {
            const bool isRequest = match.capturedLength(2) > 0;
            // おすわりください loses くだ, has さい overwritten with ます, and then loses お. すわります thus has the
            // places 1, 2, 3, 6 and 7. Before ます or て, only し and お go.
            const qsizetype removed = isRequest ? 2 : 1;
            text.remove(end, removed);
            // The tail is cut before お, since cutting お first would shift the index of the tail.
            places.remove(end, removed);
            if (isRequest) text.replace(end, 2, "ます");
            text.remove(start, 1);
            places.remove(start, 1);
        }
        match = polite.match(text, end);
    }
}

/// 来るか　どうか has no どうか that asks a favour.
static void joinWhether(QString &text, QList<qsizetype> &places) {
    for (qsizetype at = 0; (at = text.indexOf("か　どうか", at)) >= 0;) {
        // か stays, and only the blank behind it goes, together with its place.
        text.remove(++at, 1);
        places.removeAt(at);
    }
}

/// 雨降りそう has the verb of 雨が降る, not 降りる, and 財布なくした that of 財布をなくす, not
/// ない.
static void addParticle(QString &text, QList<qsizetype> &places) {
    // These patterns match no letters, only the gap where the particle belongs. Each needs a
    // letter before the gap, so there is a place to repeat.
    static const std::pair<QRegularExpression, QChar> particles[] = {
        {QRegularExpression(
             "(?<=雨|あめ|雪|ゆき|[雨雪]、)(?=[降ふ]り(?:そう|だし|出し|はじめ|始め))"),
            u'が'},
        {QRegularExpression("(?<=[一-鿿ァ-ヺー])(?<!問題|関係)(?=なくし(?:ちゃ|ちま|て|た))"),
            u'を'}};
    // Once が or を fills the gap, the pattern no longer matches there, which ends the search.
    for (const auto &[missing, particle] : particles)
        for (auto match = missing.match(text); match.hasMatch(); match = missing.match(text)) {
            const qsizetype place = match.capturedStart();
            text.insert(place, particle);
            places.insert(place, places[place - 1]);
        }
}

/// どんだけ says どれだけ, あっぶねー 危ない, こりゃ これは, and 20才 is often written for 20歳. In
/// kana, 会えて and 帰って look like adverbs, かわいすぎる like 乾く, いってきた like 言う,
/// なくなよ and なくしちゃった like ない, おまちです like 町, and 最近はまってる曲 and
/// 今はやってる曲 as if they had a particle.
static void spellInKanji(QString &text, QList<qsizetype> &places) {
    static const QString alone = "(?<!" + letter + ")";
    // The pairs are applied from top to bottom, each to the whole text before the next. No
    // spelling may match its own pattern again where it is put in, or the loop below would never
    // end.
    static const std::pair<QRegularExpression, QString> spellings[] = {
        {QRegularExpression("あえ(?=て(?:うれし|嬉し|よか|良か|幸せ|しあわせ|楽し|たのし))"),
            "会え"},
        {QRegularExpression("(?<=[てでへにも]|から|" + alone +
             ")かえ(?=って(?:き[たてま]|く[るだれ]|い[いくっる]|ね|も|しま|$|[。！？!?]))"),
            "帰"},
        {QRegularExpression("(?<![ぁ-ゖ])いっ(?=て(?:くる|き[たてま]))"), "行っ"},
        {QRegularExpression("(?<=[0-9０-９一二三四五六七八九十])才"), "歳"},
        {QRegularExpression(alone + "なく(?=な(?:よ|(?!" + letter + ")))"), "泣く"},
        {QRegularExpression("(?<=お)まち(?=です|の(?:かた|方|お?きゃく|お?客))"), "待ち"},
        {QRegularExpression("(?<=へ)むか(?=[いうおっ]|え(?!" + letter + "))"), "向か"},
        {QRegularExpression("(?<=を)なく(?=しち[ゃま])"), "無く"},
        {QRegularExpression("(?<=[今近年頃昔]|ごろ)はまっ(?=[てた])"), "ハマっ"},
        {QRegularExpression("(?<=[今近年頃昔]|ごろ)はやっ(?=(?:てい?る|てい?た|た)"
                            "(?!最中|途中|人)[一-鿿ァ-ヺの])"),
            "流行っ"},
        {QRegularExpression(alone + "そば(?=を?食|屋)"), "蕎麦"},
        {QRegularExpression(alone + "やっ?べ[えぇー]*(?!" + letter + ")"), "やばい"},
        {QRegularExpression(alone + "あっ?ぶね[えぇー]*(?!" + letter + ")"), "危ない"},
        {QRegularExpression(alone + "そりゃ(?=[ぁ-ん一-鿿])(?!あ)"), "それは"},
        {QRegularExpression(alone + "こりゃ(?=[ぁ-ん一-鿿])(?!あ)"), "これは"},
        {QRegularExpression("どん(?=だけ)"), "どれ"},
        {QRegularExpression(alone + "うっそう?(?!" + letter + ")"), "うそ"},
        {QRegularExpression(alone + "よう(?=来た|[言い]うた|や[っり]|わから|分から)"), "よく"},
        {QRegularExpression(alone + "かか(?=れ！)"), "掛か"},
        {QRegularExpression("(?<=[たるん])こっちゃ(?=な[いかく])"), "ことじゃ"},
        {QRegularExpression("キリ(?=が?(?:な[いかく]|ね[えぇー]))"), "切り"},
        {QRegularExpression("お主(?![人様一-鿿])"), "おぬし"},
        {QRegularExpression("(?<=[にで人])いやが(?=[らるっ])"), "居やが"},  // no 嫌がる
        {QRegularExpression("(?<=ついて)おいで"), "こい"},
        {QRegularExpression("かっこ(?=つけ)"), "格好"}, {QRegularExpression("お目(?=が高)"), "目"},
        {QRegularExpression("し[よょ]うの(?=ない)"), "しょうが"},
        {QRegularExpression(alone + "さよう(?=か|で[すござ]|じゃ|。)"), "そう"},
        {QRegularExpression(alone + "じい(?=[はがやもの、])"), "爺"},
        {QRegularExpression(alone + "せい(?=なる　?" + letter + ")"), "聖"},
        {QRegularExpression("(?<=に)あずか(?=[りるっ])"), "与"},
        {QRegularExpression("(?<=の)あざ(?=[はがをもに])"), "痣"},
        {QRegularExpression("(?<=[てで])みな(?=よ?(?!" + letter + "))"), "みろ"},
        {QRegularExpression(alone + "なん(?=という" + letter + ")"), "何"},
        {QRegularExpression("ひる(?=ん[でだ])"), "怯"},
        {QRegularExpression("かわい(?=すぎ)"), "可愛"},
        {QRegularExpression(alone + "うま(?=すぎ)"), "旨"},
        {QRegularExpression(alone + "ねむ(?=すぎ)"), "眠"},
        {QRegularExpression(alone + "やす(?=すぎ)"), "安"}};
    for (const auto &[kana, kanji] : spellings)
        for (auto match = kana.match(text); match.hasMatch(); match = kana.match(text)) {
            // The places up to the shorter of the two lengths stay. かえ to 帰 drops the second
            // place, やべ to やばい repeats that of べ for い, and こりゃ to これは changes none.
            const qsizetype start = match.capturedStart(), size = match.capturedLength(),
                            end = start + std::min(size, kanji.size());
            text.replace(start, size, kanji);
            if (size > kanji.size()) places.remove(end, size - kanji.size());
            else places.insert(end, kanji.size() - size, places[end - 1]);
        }
}

void writeOut(QString &text, QList<qsizetype> &places) {
    static const QRegularExpression misspelt("(?<=こんにち|こんばん)わ(?!" + letter + ")");
    // This and the next swap one letter for one, so the places need no change.
    text.replace(misspelt, "は");
    static const QRegularExpression order("(?<=[ちじ]ゃ)え(?!" + letter + ")");  // 飲んじゃえ
    text.replace(order, "う");
    removeRepeated(text, places);
    spellOutOku(text, places);
    joinWhether(text, places);
    spellOutReally(text, places);
    removePoliteness(text, places);
    addParticle(text, places);
    // This relies on the を from addParticle: 財布なくしちゃった first becomes 財布をなくしちゃった, and only behind を
    // is なく then written 無く.
    spellInKanji(text, places);
}

}  // namespace dev
