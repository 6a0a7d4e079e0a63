/*
 * Turns romaji into kana by taking one kana at a time from the front of the text. `romajiToKana`
 * is the core, and the other functions prepare its input or treat an "n" at the end, which it
 * leaves as a letter because a vowel could follow. Romaji as books write it gets its particles
 * respelled first, and its last "n" converted afterwards.
 */
#include "romaji_kana.h"
#include "core/japanese.h"
#include <QHash>
#include <QRegularExpression>
#include <QStringList>

namespace {

/// Consonants with their syllables for a, i, u, e and o.
constexpr std::pair<const char *, const char *> syllables[] = {
    {"", "あ い う え お"},
    {"k", "か き く け こ"},
    {"ky", "きゃ きぃ きゅ きぇ きょ"},
    {"kw", "くぁ くぃ くぅ くぇ くぉ"},
    {"c", "か き く け こ"},
    {"cw", "くぁ くぃ くぅ くぇ くぉ"},
    {"q", "くぁ くぃ くぅ くぇ くぉ"},
    {"qy", "くゃ くぃ くゅ くぇ くょ"},
    {"qw", "くぁ くぃ くぅ くぇ くぉ"},
    {"g", "が ぎ ぐ げ ご"},
    {"gy", "ぎゃ ぎぃ ぎゅ ぎぇ ぎょ"},
    {"gw", "ぐぁ ぐぃ ぐぅ ぐぇ ぐぉ"},
    {"s", "さ し す せ そ"},
    {"sh", "しゃ し しゅ しぇ しょ"},
    {"sy", "しゃ しぃ しゅ しぇ しょ"},
    {"shy", "しゃ しぃ しゅ しぇ しょ"},
    {"sw", "すぁ すぃ すぅ すぇ すぉ"},
    {"z", "ざ じ ず ぜ ぞ"},
    {"zy", "じゃ じぃ じゅ じぇ じょ"},
    {"j", "じゃ じ じゅ じぇ じょ"},
    {"jy", "じゃ じぃ じゅ じぇ じょ"},
    {"t", "た ち つ て と"},
    {"ts", "つぁ つぃ つ つぇ つぉ"},
    {"th", "てゃ てぃ てゅ てぇ てょ"},
    {"tw", "とぁ とぃ とぅ とぇ とぉ"},
    {"ch", "ちゃ ち ちゅ ちぇ ちょ"},
    {"ty", "ちゃ ちぃ ちゅ ちぇ ちょ"},
    {"cy", "ちゃ ちぃ ちゅ ちぇ ちょ"},
    {"chy", "ちゃ ちぃ ちゅ ちぇ ちょ"},
    {"d", "だ ぢ づ で ど"},
    {"dy", "ぢゃ ぢぃ ぢゅ ぢぇ ぢょ"},
    {"dh", "でゃ でぃ でゅ でぇ でょ"},
    {"dw", "どぁ どぃ どぅ どぇ どぉ"},
    {"n", "な に ぬ ね の"},
    {"ny", "にゃ にぃ にゅ にぇ にょ"},
    {"h", "は ひ ふ へ ほ"},
    {"hy", "ひゃ ひぃ ひゅ ひぇ ひょ"},
    {"f", "ふぁ ふぃ ふ ふぇ ふぉ"},
    {"fy", "ふゃ ふぃ ふゅ ふぇ ふょ"},
    {"fw", "ふぁ ふぃ ふぅ ふぇ ふぉ"},
    {"b", "ば び ぶ べ ぼ"},
    {"by", "びゃ びぃ びゅ びぇ びょ"},
    {"p", "ぱ ぴ ぷ ぺ ぽ"},
    {"py", "ぴゃ ぴぃ ぴゅ ぴぇ ぴょ"},
    {"m", "ま み む め も"},
    {"my", "みゃ みぃ みゅ みぇ みょ"},
    {"y", "や い ゆ いぇ よ"},
    {"r", "ら り る れ ろ"},
    {"ry", "りゃ りぃ りゅ りぇ りょ"},
    {"w", "わ うぃ う うぇ を"},
    {"wh", "うぁ うぃ う うぇ うぉ"},
    {"v", "ゔぁ ゔぃ ゔ ゔぇ ゔぉ"},
    {"vy", "ゔゃ ゔぃ ゔゅ ゔぇ ゔょ"},
    {"x", "ぁ ぃ ぅ ぇ ぉ"},
    {"xy", "ゃ ぃ ゅ ぇ ょ"},
    {"xt", "- - っ - -"},
    {"xts", "- - っ - -"},
    {"xw", "ゎ - - - -"},
    {"xk", "ヵ - - ヶ -"},
    {"l", "ぁ ぃ ぅ ぇ ぉ"},
    {"ly", "ゃ ぃ ゅ ぇ ょ"},
    {"lt", "- - っ - -"},
    {"lts", "- - っ - -"},
    {"lw", "ゎ - - - -"},
    {"lk", "ヵ - - ヶ -"},
};
// The longest keys have three consonants and a vowel, such as "xtsu". A longer key in the table
// needs a higher number here.
constexpr int longest = 4;

QHash<QString, QString> table() {
    QHash<QString, QString> table;
    for (const auto &[consonants, row] : syllables) {
        const QStringList kana = QString(row).split(' ');
        // Each row needs five entries, as they are read by position. A "-" holds the place of a
        // syllable that doesn't exist.
        for (int i = 0; i < 5; ++i)
            if (kana[i] != "-") table[consonants + QString("aiueo").mid(i, 1)] = kana[i];
    }
    return table;
}

bool isLetter(QChar c) { return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z'); }
bool isVowel(QChar c) { return QStringView(u"aiueo").contains(c, Qt::CaseInsensitive); }
bool isKana(QChar c) { return c >= u'ぁ' && c <= u'ー'; }
bool isN(QChar c) { return c == 'n' || c == 'N'; }

/// A kana and the number of letters that it replaces.
struct Kana {
    QString text;
    qsizetype letters = 0;
};

// Looks up the beginning of the text in any case. A key has its only vowel at the end, so at most
// one length fits. Without a match, `letters` is 0.
Kana firstSyllable(QStringView text) {
    static const QHash<QString, QString> known = table();
    for (qsizetype length = qMin(text.size(), longest); length > 0; --length)
        if (const auto found = known.find(text.first(length).toString().toLower());
            found != known.end())
            return {*found, length};
    return {};
}

Kana firstKana(QStringView text) {
    // Whole syllables go first, so that the "n" of "na" isn't taken for ん.
    if (const Kana plain = firstSyllable(text); plain.letters) return plain;
    if (text.size() < 2) return {};
    const QChar first = text[0].toLower(), second = text[1].toLower();
    if (first == 'n' && second == '\'') return {"ん", 2};
    // Takes only one letter: in "onna" the second "n" is left to form な. Before a "y" that begins
    // no known syllable, the "n" stays a letter.
    if (first == 'n' && !isVowel(second) && second != 'y') return {"ん", 1};
    if (first == 'm' && (second == 'b' || second == 'p')) return {"ん", 1};
    // small kana are never doubled: this is English, such as "hello"
    if (first == second && (first == 'l' || first == 'x')) return {text.first(2).toString(), 2};
    // "tte" becomes って and "tcha" っちゃ. The rest must be a syllable, or else the doubled letters
    // stay as they are.
    if (isLetter(first) && (first == second || (first == 't' && second == 'c')))
        if (const Kana rest = firstSyllable(text.sliced(1)); rest.letters)
            return {"っ" + rest.text, rest.letters + 1};
    return {};
}

/// Writes long vowels as they are typed: "ō" is mostly おう, and in katakana オー.
QString withoutMacrons(QStringView text) {
    // The "-" after a capital becomes ー later in `romajiToKana`: "RĀ" turns into "RA-" and then
    // ラー.
    static const QHash<QChar, QString> typed{{u'ā', "aa"}, {u'ī', "ii"}, {u'ū', "uu"}, {u'ē', "ee"},
        {u'ō', "ou"}, {u'Ā', "A-"}, {u'Ī', "I-"}, {u'Ū', "U-"}, {u'Ē', "E-"}, {u'Ō', "O-"}};
    QString plain;
    for (const QChar letter : text) plain += typed.value(letter, letter);
    return plain;
}

}  // namespace

QString romajiToKana(QStringView letters, bool hiraganaOnly) {
    const QString plain = withoutMacrons(letters);
    QStringView text = plain;
    QString kana;
    while (!text.isEmpty()) {
        const auto [found, size] = firstKana(text);
        // At least one character is taken even if nothing fits, or the loop wouldn't end.
        const QStringView from = text.first(qMax(size, 1));
        // One small letter is enough for hiragana: "Ka" is か, "KA" is カ.
        const bool upper =
            std::none_of(from.begin(), from.end(), [](QChar c) { return c.isLower(); });
        if (size) kana += upper && !hiraganaOnly ? hiraToKata(found) : found;
        else kana += from[0] == '-' && !kana.isEmpty() && isKana(kana.back()) ? u'ー' : from[0];
        text = text.sliced(from.size());
    }
    return kana;
}

static qsizetype lastNs(QStringView text) {
    return std::find_if_not(text.rbegin(), text.rend(), isN) - text.rbegin();
}

QString typedToKana(QStringView typed, bool hiraganaOnly) {
    // Two "n" make one ん, and an odd one waits for the next letter: "on" gives おn, "onn" gives おん.
    const qsizetype run = lastNs(typed), waiting = run % 2;
    const QChar n = typed.endsWith('N') && !hiraganaOnly ? u'ン' : u'ん';
    return romajiToKana(typed.chopped(run), hiraganaOnly) + QString(run / 2, n) +
        typed.last(waiting).toString();
}

QString flushPendingKana(const QString &text, bool hiraganaOnly) {
    // After an even number none is waiting, by the same pairing as in `typedToKana`.
    if (lastNs(text) % 2 == 0) return text;
    return text.chopped(1) + (text.endsWith('N') && !hiraganaOnly ? u'ン' : u'ん');
}

QString readingOfRomaji(QString letters) {
    // "konnichiwa" becomes "konnichiha", and in "hon o yomu" the "o" becomes "wo" for を. Both
    // patterns know only small letters.
    static const QRegularExpression wa("(nichi|ban| )wa(?=$| )"), o("(?<=[a-zā-ū]) o(?= )");
    return flushPendingKana(romajiToKana(letters.replace(wa, "\\1ha").replace(o, " wo")));
}

// Blanks go last, since the patterns for "wa" and "o" need them, and "hon o" would otherwise read
// as ほの.
QString soughtReading(const QString &letters) { return readingOfRomaji(letters).remove(' '); }

QString otherReadingOfRomaji(QString letters) {
    // The apostrophe makes `firstKana` return ん. The pattern looks around the "n" without
    // consuming its neighbours, and "onna" is left alone.
    static const QRegularExpression n("(?<=[aiueo])n(?=[aiueoy])");
    return readingOfRomaji(letters.replace(n, "n'"));
}
