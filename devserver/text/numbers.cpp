/*
 * Turns numbers in kana into values and back, and takes apart short texts that only tell an
 * amount. For numberIn, digitsInKanji first rewrites the kana as kanji digits and units, then a
 * pattern checks their order, and only then are they added up. readingOfNumber goes the other way,
 * joining the names of digits and units. amountIn and readingOfCounter share one table of
 * counters, whose keys also become part of the pattern in amountIn.
 */
#include "devserver/text/numbers.h"
#include "devserver/text/in_kanji.h"
#include "devserver/text/morphemes.h"
#include "devserver/text/segments.h"
#include <QRegularExpression>

namespace dev {

/// Writes what may be parts of a number as it is written. Some sound changed before others:
/// さんぜん is 3,000, but さんせん isn't.
static QString digitsInKanji(QString text) {
    // The order matters: units come first, since their lookbehinds need the digits still in kana,
    // and いっ and はっ then look for the kanji of a unit. しち must go before し, and ろく before く, or
    // they would leave 四ち and ろ九. Kana that are left over make numberIn fail.
    static const std::pair<QRegularExpression, QString> parts[] = {
        {QRegularExpression("まん"), "万"},
        {QRegularExpression("(?<!さん|はち|し|(?<!ろ)く)せん|(?<=さん)ぜん"), "千"},
        {QRegularExpression("(?<!さん|ろく|はち)ひゃく|(?<=さん)びゃく|(?<=ろっ|はっ)ぴゃく"),
            "百"},
        {QRegularExpression("じゅう"), "十"}, {QRegularExpression("いち|いっ(?=千)"), "一"},
        {QRegularExpression("しち|なな"), "七"}, {QRegularExpression("はち|はっ(?=[百千])"), "八"},
        {QRegularExpression("ろく|ろっ(?=百)"), "六"}, {QRegularExpression("きゅう|く"), "九"},
        {QRegularExpression("に"), "二"}, {QRegularExpression("さん"), "三"},
        {QRegularExpression("よん|し"), "四"}, {QRegularExpression("ご"), "五"}};
    for (const auto &[kana, kanji] : parts) text.replace(kana, kanji);
    return text;
}

Number numberIn(const QString &kana) {
    // The group before 万 is used again by (?1) for what follows it, so each side is at most 9999.
    // All its parts are optional, so an empty text would match, too, and is refused below.
    static const QRegularExpression number(
        "^(?:(?!万)((?:[一二三四五六七八九]?千)?(?:[二三四五六七八九]?百)?"
        "(?:[二三四五六七八九]?十)?[一二三四五六七八九]?)万)?(?1)$");
    static const QString digits = "〇一二三四五六七八九";
    const QString written = digitsInKanji(kana);
    if (written.isEmpty() || !isKana(kana) || !written.contains(number)) return {};
    int value = 0, below = 0, digit = 0;  // of what stands before 万, and before the next unit
    for (const QChar letter : written) {
        if (digits.contains(letter)) {
            digit = int(digits.indexOf(letter));
        } else if (letter == u'万') {
            value = (below + digit) * 10000;
            below = digit = 0;
        } else {
            // A unit without a digit counts once: 二万三千百 gives 20000, then 3000 and 100, so 23100.
            below += std::max(digit, 1) * (letter == u'千' ? 1000 : letter == u'百' ? 100 : 10);
            digit = 0;
        }
    }
    return {written, value + below + digit};
}

QString readingOfNumber(int value) {
    static const QStringList digits{
        "", "いち", "に", "さん", "よん", "ご", "ろく", "なな", "はち", "きゅう"};
    static const std::pair<int, const char *> units[] = {
        {1000, "せん"}, {100, "ひゃく"}, {10, "じゅう"}, {1, ""}};
    static const std::pair<const char *, const char *> changed[] = {{"さんせん", "さんぜん"},
        {"はちせん", "はっせん"}, {"さんひゃく", "さんびゃく"}, {"ろくひゃく", "ろっぴゃく"},
        {"はちひゃく", "はっぴゃく"}};
    // Both halves are read alike, and a half of 0 adds nothing: 20000 is にまん. So 0 itself has an
    // empty reading.
    if (value >= 10000)
        return readingOfNumber(value / 10000) + "まん" + readingOfNumber(value % 10000);
    QString reading;
    for (const auto &[unit, name] : units)
        if (const int digit = value / unit % 10)
            reading += (digit > 1 || unit == 1 ? digits[digit] : QString()) + name;
    // Sounds change only after joining: 3800 is first さんせんはちひゃく, then さんぜんはっぴゃく.
    for (const auto &[plain, spoken] : changed) reading.replace(plain, spoken);
    return reading;
}

static const QHash<QString, QString> &counters() {
    static const QHash<QString, QString> counters{{"名", "めい"}, {"人", "にん"}, {"円", "えん"},
        {"枚", "まい"}, {"本", "ほん"}, {"個", "こ"}, {"杯", "はい"}, {"匹", "ひき"},
        {"冊", "さつ"}, {"台", "だい"}, {"回", "かい"}, {"階", "かい"}, {"歳", "さい"},
        {"才", "さい"}, {"分", "ふん"}, {"秒", "びょう"}, {"時", "じ"}, {"時間", "じかん"},
        {"日", "にち"}, {"週間", "しゅうかん"}, {"月", "がつ"}, {"か月", "かげつ"}, {"年", "ねん"},
        {"度", "ど"}, {"番", "ばん"}, {"着", "ちゃく"}, {"足", "そく"}, {"羽", "わ"},
        {"頭", "とう"}, {"軒", "けん"}, {"泊", "はく"}, {"件", "けん"}, {"段", "だん"},
        {"行", "ぎょう"}, {"通", "つう"}, {"号", "ごう"}};
    return counters;
}

QString readingOfCounter(const QString &counter, const QString &given) {
    return counter == "日間" ? "にちかん" : counters().value(counter, given);
}

Json amountIn(const QString &text) {
    // 時間 stands before the keys, which come from a hash in no certain order: if 時 matched first, 間
    // would pass as a suffix and 二時間 would have the counter 時.
    static const QRegularExpression amount("^([一二三四五六七八九十百千万何０-９]+)(時間|" +
        counters().keys().join('|') +
        "|字)([半目間前後])?(です.*|だ.?|[はのにでも]|から|まで|ください|[くぐ]らい)?$");
    const QString written = inFullWidth(text);
    const auto found = amount.match(inKanji(written).text);
    if (!found.hasMatch()) return {};
    const QString counter = found.captured(2) == "字" ? "時" : found.captured(2);  // rather よじ
    return {{"base", counter.toStdString()}, {"reading", counters()[counter].toStdString()},
        {"number", found.captured(1).toStdString()}};
}

}  // namespace dev
