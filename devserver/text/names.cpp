#include "devserver/text/names.h"
#include "app/core/japanese.h"
#include <QRegularExpression>

namespace dev {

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
    return names - others;
}

QString loanwordAt(const QString &text, qsizetype place) {
    const auto isPart = [&](qsizetype i) {
        return i >= 0 && i < text.size() && isKatakana(text[i]) && text[i] != u'・';
    };
    qsizetype end = place;
    while (isPart(place - 1)) --place;
    while (isPart(end)) ++end;
    return text.sliced(place, end - place);
}

}  // namespace dev
