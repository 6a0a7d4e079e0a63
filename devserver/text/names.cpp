#include "devserver/text/names.h"
#include "app/core/japanese.h"
#include "devserver/text/morphemes.h"
#include <QRegularExpression>

namespace dev {

/// The names in a row of kanji, beginning with the surname: 山本 in 昨日山本. If it isn't sure that
/// there is a person, what is rather a word doesn't count, such as 橋 and 夏.
static QStringList fullNameIn(const QString &text, bool isPerson) {
    QStringList names;
    for (const Morpheme &word : morphemesOf(text + "さん"))
        if (word.features.value(3) == "姓" || (!names.isEmpty() && word.features[2] == "人名"))
            names += word.written;
    const auto isRatherName = [](const QString &name) {
        return morphemesOf(name + "と申します")[0].features[1] == "固有名詞";
    };
    return names.isEmpty() || isPerson || isRatherName(names[0]) ? names : QStringList();
}

/// The names in kanji of people who are addressed, who say who they are, who have a role, and who
/// have signed a letter.
static QStringList namesInKanji(const QString &text) {
    static const QString
        kanji = "\\p{sc:Han}{1,8}",
        full = kanji + "(?:[ 　]\\p{sc:Han}{1,3}(?![\\p{sc:Han}：:]))?",
        all = full + "(?:[、・]" + full + ")*", position = "会長|店長|社長|部長|課長|教授|選手",
        role = position +
        "|幹事|担当者?[ァ-ヺー]*|担任|代表|責任者|講師|司会|発表者?|作者|参加者|出席者",
        group =
            "(?:(?<![北南東西中内外一全])部|課|係|組|(?<!神)社|支店|商事|銀行|大学|年生|クラス"
            "|株式会社[^\\s、。]+)",
        greeting =
            "(?:おはよう|こんにちは|こんばんは|はじめまして|初めまして|お世話にな|お疲れ様)"
            "[^\\n。、！]*[。、！\\s]\\s*";
    static const QRegularExpression person(
        kanji + "(?=先生|先輩|と申し)|(?:" + role + "|氏名|名前)[：:]\\s*\\K" + all),
        introduced("(?:" + group + "の?|" + greeting + "|(?:私|僕|俺|名前|" + role + ")は)\\K" +
            kanji + "(?=です|でございます|と[い言]い)|(?<!お)" + kanji +  // but 牛さん in a story
            "(?=さん(?![ざじぜびぼま])|くん(?!れん)|君|ちゃん(?!と)|[ 　]?様(?![々\\p{sc:Han}])|" +
            position + ")|(?:" + role + ")[の\\s]?\\K" + full),
        letter(
            "よろしく|お願い|ありがと|お世話|失礼|申し訳|敬具|草々|お知らせ|連絡|お待ち|たします"
            "|致します|おります|お元気|^[^\\n]{1,10}(?:へ|様|さん|先生)\\n"),
        // below the last sentence, perhaps with a department, a number and an address
        signature("(?:[。！]|ます|です|敬具|草々)\\s*\\n\\s*(?:[^\\n。]*" + group +
            "[^\\n。]*?\\s+)*+\\K" + full +
            "(?=(?:より)?(?:\\s*\\n[^\\n]*[0-9０-９@＠][^\\n]*)*+\\s*$)");
    QStringList names;
    for (const auto &match : person.globalMatch(text)) names += fullNameIn(match.captured(), true);
    for (const auto &match : introduced.globalMatch(text))
        names += fullNameIn(match.captured(), false);
    if (text.contains(letter)) names += fullNameIn(signature.match(text).captured(), false);
    return names;
}

QSet<QString> namesIn(const QString &text) {
    static const QRegularExpression name(
        // but 三十人 in クラスさんじゅうにん, ボタンちゃんと and カード様式
        "[ァ-ヺー・]{2,}(?=さん(?![ざじぜびぼま])|くん(?!れん)|君|ちゃん(?!と)"
        "|様(?![々\\p{sc:Han}])|と申し)"
        "|(?<![ァ-ヺー・])(?:キム|イ|パク|チェ|チョン|カン|チョ|ユン|チャン|イム)・[ァ-ヺー]{2,}"
        "|(?:(?:私|わたし|僕|ぼく|俺)は|名前は)\\K[ァ-ヺー・]{2,}(?=と[い言])"
        "|名前は\\K[ァ-ヺー・]{2,}(?=です)");
    static const QSet<QString> others{"ママ", "パパ", "スタッフ", "オーナー", "ガイド",
        "ドライバー", "メーカー", "マネージャー", "カメラマン", "リーダー", "コーチ", "モデル",
        "アイドル", "ファン", "ユーザー", "ネコ", "イヌ", "ワン", "ウサギ", "クマ", "ゾウ"};
    QSet<QString> names;
    for (const auto &match : name.globalMatch(text))
        for (const QString &part : match.captured().split(u'・', Qt::SkipEmptyParts)) names += part;
    for (const QString &part : namesInKanji(text)) names += part;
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
        return hasKanji(name) && place >= 0 && place <= start;
    });
}

}  // namespace dev
