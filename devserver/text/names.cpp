#include "devserver/text/names.h"
#include "app/core/japanese.h"
#include "devserver/text/in_kanji.h"
#include "devserver/text/lexicon.h"
#include "devserver/text/morphemes.h"
#include <QRegularExpression>

namespace dev {

/// The surname at the end of a row of kanji, and a given name behind it: 山本 in 昨日山本. Of one
/// kanji, only common surnames count, since MeCab also knows some that hardly anybody has, such as
/// 牛 and 夏.
static QStringList namesAtEnd(const QString &text) {
    const auto alone = morphemesOf(text);
    static const QRegularExpression month("^[一二三四五六七八九十]+月");
    const bool isNone = alone.empty() || text.contains(month) ||  // 四月一日です
        (alone.size() == 1 && alone[0].part == "形状詞");         // 丈夫です
    if (isNone) return {};
    static const QString common =
        "森林原関東南西北星島嶋谷堀辻菅泉岸浜濱畑宮沢澤堤平柳杉桂榊乾梶牧柴秦湊脇峰滝瀧窪椿楠"
        "橘宗伴郷仲丹巽桑梅松竹桜丸城境奥坂芝荒萩越陸堺岡栗角旭梁金李朴崔張王陳呉姜尹趙";
    QStringList names;
    for (const Morpheme &word : morphemesOf(text + "さん", {text.size()})) {
        const bool isName = word.kind == "固有名詞";
        if (word.written.size() > 1 || !names.isEmpty() ? isName : common.contains(word.written))
            names += word.written;
        else if (word.start < text.size()) names.clear();
    }
    return names;
}

static QStringList fullNameIn(const QString &text) {
    static const QRegularExpression blank("[ 　]");
    QStringList names;
    for (const QString &part : text.split(blank))
        names += names.isEmpty() ? namesAtEnd(part) : QStringList(part);
    return names;
}

/// Replaces what stands for names, those who have them, and where these belong.
static QRegularExpression pattern(QString text) {
    static const QString kanji = "\\p{sc:Han}{1,8}",
                         given =
                             "[ 　](?:\\p{sc:Han}{1,3}(?=様|[^の\\p{sc:Han}：:]|$)"
                             "|[ぁ-ゖ]{2,3}(?=様|さん|[^\\p{L}：:]|$))",
                         name = kanji + "(?:" + given + ")?";
    text.replace("NAMES", name + "(?:[、・]" + name + ")*").replace("NAME", name);
    text.replace("ROLE",
        "(?:POSITION|幹事|担当者?[ァ-ヺー]*|担任|代表|責任者|管理人|大家|講師|司会|会計|書記|議長"
        "|監督|主演|音楽|キャプテン|発表者?|作者|参加者|出席者?|欠席者?|当番|宛先)");
    text.replace("POSITION", "(?:会長|店長|社長|部長|課長|院長|教授|選手)");
    text.replace("GROUP",
        "(?:(?<![北南東西中内外一全])部|課|係|組|(?<!神)社|支店|商事|銀行|大学|社員|年生|クラス"
        "|号室|[稚育]園|病院|医院|歯科|株式会社[^\\s、。]+)");
    text.replace("GREETING",
        "(?:おはよう|こんにちは|こんばんは|もしもし|はじめまして|初めまして|お世話にな|お疲れ様)"
        "[^\\n。、！]*[。、！\\s]\\s*");
    return QRegularExpression(text, QRegularExpression::MultilineOption);
}

/// The names, in kanji or hiragana, of people who are addressed, who say who they are, who have a
/// role, who speak in a dialogue, and who have signed a letter.
static QStringList namesOfPeople(const QString &text) {
    static const QRegularExpression
        person = pattern(
            "(?<!お)NAMES"  // but お星さん in a story
            "(?=宛て?(?!先)|まで(?:お|ご|メール|申し|返[信事]|質問|提出)|さん(?![ざじぜびぼま])|"
            "くん(?!れん)|君|ちゃん(?!と)|[ 　]?様(?!\\p{sc:Han})"
            "|先生|先輩|POSITION|と申し|に会|の[二三四五]人)"
            "|(?:ROLE|氏名|名前)[：:]\\s*\\KNAMES"
            "|(?:\\A|GREETING|(?:^|[。！、]|(?:私|僕|俺|名前|ROLE)は)[^はが、。！\\n]*GROUPの"
            "|(?:私|僕|俺|名前|ROLE)は)\\KNAME"
            "(?=です(?!ね)|でございます|と[い言]い)"
            "|^NAMES(?=へ$)|GROUPの\\KNAME(?=まで|[へにがとを、])"
            "|ROLE[の\\s]?\\KNAME"),
        // who speaks again, unlike 森：もり in a list
        dialogue = pattern("^(\\p{sc:Han}{1,4})[：:「](?:.*\\n)+\\1[：:「]"),
        speaker = pattern("^NAME(?=[：:「])"),
        letter = pattern(
            "よろしく|お願い|ありがと|お世話|失礼|申し訳|すみません|敬具|草々|お知らせ|連絡"
            "|お待ち|たします|致します|おります|いただけ|お元気|おめでとう|より$"
            "|\\A.{1,10}(?:へ|様|さん|先生|先輩)$"),
        // below the last sentence, perhaps with a department, a number and an address
        signature = pattern(
            "(?:[。！]|ます|です|敬具|草々)\\s*\\n\\s*(?:[^\\n。]*GROUP[^\\n。]*\\n\\s*)*"
            "(?:[^\\n。]*[ 　])??\\KNAME(?=(?:より)?(?:\\s*\\n.*[0-9０-９@＠].*)*+\\s*\\z)");
    // a given name alone, such as ひかり
    static const QRegularExpression given("[。！]\\s*\\n\\s*\\K[ぁ-ゖ]{2,4}(?=(?:より)?\\s*\\z)"),
        separator = pattern("POSITION?[、・]|POSITION$");
    QStringList names;
    const auto add = [&](const QRegularExpression &place) {
        for (const auto &match : place.globalMatch(text))
            for (const QString &name : match.captured().split(separator)) names += fullNameIn(name);
    };
    add(person);
    if (text.contains(dialogue)) add(speaker);
    if (text.contains(letter)) {
        add(signature);
        for (const auto &match : given.globalMatch(text)) names += match.captured();
    }
    return names;
}

/// Companies and the like that are called by a word in hiragana: 青葉 isn't meant in あおば商事,
/// nor 桜 in さくら歯科. But こども病院 is for children.
static QStringList namesOfCompanies(const QString &text) {
    static const QRegularExpression company(
        "株式会社\\K[ぁ-ゖ]{2,8}?(?=[の様御]|[^\\p{L}]|$)"
        "|(?<!\\p{L})([ぁ-ゖ]{2,5})(?=商[事店]|物産|運輸|印刷|工業|建設|不動産|銀行|歯科|薬局"
        "|クリニック|医院|病院|保育園|幼稚園|書店|工務店|電機|食品)");
    static const QStringList words{"こども", "おもちゃ"};
    QStringList names;
    for (const auto &match : company.globalMatch(text)) {
        const QString called = match.captured(1);
        const auto morphemes = morphemesOf(called);
        const bool isNoun = morphemes.size() == 1 && morphemes[0].part == "名詞" &&
            morphemes[0].detail != "副詞可能" && !words.contains(called);
        if (called.isEmpty() || isNoun) names += match.captured();
    }
    return names;
}

/// Whether a word is usually written in katakana and nobody is called so: イルカ, but not サクラ.
static bool isThing(const QString &text) {
    static const int most = 10;
    const bool isName = std::ranges::any_of(likelyMorphemesOf(text, most), [](const auto &words) {
        return words.size() == 1 && words[0].detail == "人名" && !words[0].isUnknown();
    });
    return !isName && termAt(morphemesOf(text)).usual == text;
}

/// Who is called by a word, as ケン in ケンは　つよい: games without kanji write only names and
/// loanwords in katakana. Beside kanji, only who does or says something has a name, but no サクラ
/// that blooms. Nor does a text of one word have any, unless somebody shouts it.
static QStringList namesAmongKana(const QString &text) {
    static const QRegularExpression hiragana("[ぁ-ゖ]{3}"),
        name("(?<![ァ-ヺー])[ァ-ヺー]{2,4}(?=[はがのもにをと、！？!?]|　)"),
        person(
            "(?<![ァ-ヺー・\\p{sc:Han}])[ァ-ヺー]{2,4}(?=[はが](?![^。、]{0,6}咲)|、?\\n?「"
            "|[にと](?:聞|言|話|頼|会|伝|任|相談|電話|連絡|一緒))"
            "|(?:^|[、。！？!?….])\\K[ァ-ヺー]{2,4}(?=[、！？!?….])");
    // given names that older texts lack
    static const QStringList modern{"カイ", "リク", "ハル", "レン", "ソラ", "ルカ", "ノア", "ナギ",
        "シン", "ジン", "レオ", "リオ", "ミオ", "ミク", "ヒナ", "リン", "ユイ", "ユウ", "アオイ"};
    QStringList names;
    static const QRegularExpression mark("[！？!?….]");
    const bool isSentence = text.contains(hiragana);
    if (!hasKanji(text) && !isSentence && !text.contains(mark)) return names;
    for (const auto &match : (isSentence && !hasKanji(text) ? name : person).globalMatch(text))
        if (const QString called = match.captured();
            modern.contains(called) || (!isThing(called) && mayBeNameInKana(kataToHira(called))))
            names += called;
    return names;
}

QSet<QString> namesIn(const QString &text) {
    static const QRegularExpression name(
        // but 三十人 in クラスさんじゅうにん, ボタンちゃんと and カード様式
        "[ァ-ヺー・]{2,}(?=さん(?![ざじぜびぼま])|くん(?!れん)|君|ちゃん(?!と)"
        "|様(?![々\\p{sc:Han}])|と申し)"
        "|(?<![ァ-ヺー・])(?:キム|イ|パク|チェ|チョン|カン|チョ|ユン|チャン|イム)・[ァ-ヺー]{2,}"
        "|(?:(?:私|わたし|僕|ぼく|俺)は|名前は)\\K[ァ-ヺー・]{2,}(?=と[い言])"
        "|^[ぁ-ゖー]{2,4}くん(?=、)"  // ゆきくん、 is no snow
        "|(?:名前|なまえ)は[ 　]?\\K[ァ-ヺー・]{2,}(?=です|だ|[。！!]|$)",
        QRegularExpression::MultilineOption);
    static const QSet<QString> others{"ママ", "パパ", "スタッフ", "オーナー", "ガイド",
        "ドライバー", "メーカー", "マネージャー", "カメラマン", "リーダー", "コーチ", "モデル",
        "アイドル", "ファン", "ユーザー", "オレ", "ボク", "キミ", "ゴミ", "クジ", "シワ", "ヒビ",
        "ヤギ", "カバ", "アユ", "ナス", "クリ", "アリ", "サイ", "ネコ", "イヌ", "ワン", "ウサギ",
        "クマ", "ゾウ", "ミス", "ヤバ", "ヨシ"};
    QSet<QString> names;
    for (const auto &match : name.globalMatch(text))
        for (const QString &part : match.captured().split(u'・', Qt::SkipEmptyParts)) names += part;
    for (const QString &part : namesOfPeople(text) + namesOfCompanies(text) + namesAmongKana(text))
        names += part;
    return names - others;
}

/// The whole word in katakana around this place of a text.
static QString loanwordAt(const QString &text, qsizetype place) {
    const auto isPart = [&](qsizetype i) {
        return i >= 0 && i < text.size() && isKatakana(text[i]) && text[i] != u'・';
    };
    qsizetype end = place;
    while (isPart(place - 1)) --place;
    while (isPart(end)) ++end;
    return text.sliced(place, end - place);
}

bool isInName(const QSet<QString> &names, const QString &text, qsizetype start, qsizetype end) {
    if (names.contains(loanwordAt(text, start))) return true;
    return std::ranges::any_of(names, [&](const QString &name) {
        const qsizetype place = text.indexOf(name, std::max<qsizetype>(0, end - name.size()));
        const bool isThing = name.size() == 1 && text.sliced(end).startsWith(u'を');  // 森を歩く
        return !isKatakana(name[0]) && place >= 0 && place <= start && !isThing;
    });
}

}  // namespace dev
