#include "similar_letters.h"
#include <QList>
#include <QRegularExpression>

struct Correction {
    QRegularExpression misread;
    QString meant;
};

/// Applied one after another. No blank is before a bracket in Japanese. A katakana beside others is
/// a part of their word, after kanji it may count, as in 三カ所, and before 長調 it is a note.
static const QList<Correction> &corrections() {
    static const QString kanji = "(?!.調)\\p{sc:Han}", alone = "(?<![ァ-ヺー0-9\\p{sc:Han}])";
    static const QList<Correction> all = [] {
        QList<Correction> list{
            {QRegularExpression("(?<![\\p{L}\\p{N}])ー(?=" + kanji +
                 "|つ|[かカヵヶケ][月国所条]|ロ(?![ァ-ヺー]))"),
                "一"},
            // はーい, but その一, 万が一 and what is counted, also if もう一度 was wrapped
            {QRegularExpression(
                 "(?<=[ぁ-ゖ])(?<![そこあ]の|万[がに])一"
                 "(?=[ぁ-ぉあいえおすそだてとなねのむめよらっんー。!?…」』]|し(?!ょ)|、"
                 "(?![二三]))|(?<=[あえねへよわ])一$"),
                "ー"},
            {QRegularExpression(
                 "(?<=[0-9時分日月火水木金土曜]) ?て ?(?=[0-9月火水木金土日]|午[前後])"),
                "〜"},
            {QRegularExpression("(?:([!…])|\\?) ?2$"), "\\1?"},
            {QRegularExpression("(?<=[\\p{sc:Han}ぁ-ヺー。」]) (?=\\()"), ""},
            {QRegularExpression("や(?=ゃ)|ゆ(?=ゅ)|よ(?=ょ)"), ""},  // one letter in both sizes
            {QRegularExpression(
                 "つ(?=[ぱぴぷぺぽ])|(?<=\\p{sc:Han}(?<![一二三四五六七八九])|[かとあわなや])"
                 "つ(?=た(?:[。、!?…」のらりん]|$)|て(?:[。、!?…」いくきみもはしお]|$))"),
                "っ"},
            {QRegularExpression("(?<=\\p{sc:Han})っつ(?=[てた])"), "っ"},
            {QRegularExpression("(?<=\\p{sc:Han})さ(?=ます|ました|ません|ましょ|なさい|やすい)"),
                "き"},
            {QRegularExpression("(?<=の)未(?=[。、はがをにでまも]|$)"), "末"},
            {QRegularExpression("(?<=い)ぃ(?=[ぁ-ん])|(?<=あ)ぁ(?=[ぁ-ん])"), ""},
            {QRegularExpression("ぃ(?=[ぁ-ん\\p{sc:Han}])"), "い"},
            {QRegularExpression("ち[よょ]つと"), "ちょっと"}, {QRegularExpression("ヽ、?"), "、"},
            {QRegularExpression("[<>*・](?=[」』])|(?<=[ぁ-ん])[<・]$"), "。"},
            {QRegularExpression("口復"), "回復"},
            {QRegularExpression("男者"), "勇者"},  // which is no word, like the next one alone
            {QRegularExpression("^獲$"), "猫"}, {QRegularExpression("^ニキ$"), "二千"},
            {QRegularExpression("^日[一二]$"), "二日"},
            {QRegularExpression("(?<=[ニ二三四五六七八九])[士キ](?=ゴールド|[円枚])"), "十"},
            {QRegularExpression("(?<=[はもが])和?括(?=っ)"), "笑"},
            {QRegularExpression("(?<!\\p{sc:Han})問(?=に合|違[いうえっ])"), "間"},
            {QRegularExpression("^間(?= ?[0-9])"), "問"},
            // as wide furigana leave it: 飲 みます
            {QRegularExpression("(?<=\\p{sc:Han}) (?=[いきぎしちにびみりえけげせてねべめれ]?ます)"),
                ""},
            {QRegularExpression("洒(?![落脱])"), "酒"},  // which only these words have
        };
        for (const QString &pair : {"カ力", "ニ二", "ハ八", "エ工", "タ夕", "ロ口"}) {
            const QString letter = pair.first(1), meant = pair.last(1);
            list += {QRegularExpression(alone + letter + "+(?=" + meant + ")"), ""};
            list += {QRegularExpression(alone + letter + "+(?=" + kanji + ")"), meant};
        }
        list += {QRegularExpression(alone + "ニ+(?=つ)"), "二"};
        list += {QRegularExpression("(?<=一)ロ(?![ァ-ヺー])"), "口"};
        return list;
    }();
    return all;
}

QString withMeantLetters(QString text, const QString &before) {
    static const QRegularExpression goesOn("[ァ-ヺ]$");
    // カレ/ー粉, if the word was wrapped there
    const bool isWrapped = text.startsWith(u'ー') && before.contains(goesOn);
    const QString start = isWrapped ? text.first(1) : QString();
    text.remove(0, start.size());
    for (const auto &[misread, meant] : corrections()) text.replace(misread, meant);
    return start + text;
}
