/*
 * Judges terms by their spelling alone, without a dictionary. Rejections compare the term with
 * fixed word lists, and doubtful shapes are matched by regular expressions; both first strip it
 * with plainOf, so that inner spaces make no difference. Recognized katakana is judged by how
 * often it occurs instead: termCounts has to run over the terms first, and shouldKeepOcrTerm looks
 * them up by exactly the same spelling.
 */
#include "term_filter.h"
#include "core/japanese.h"
#include <QRegularExpression>
#include <QSet>

namespace {

using Words = QSet<QString>;

Words words(const char *text) {
    const QStringList all = QString(text).split(' ');
    return {all.begin(), all.end()};
}

const Words &inflections() {
    static const Words all = words(
        "ます ました ません ましょう ない なかった たい たく たかった れる られる せる させる した "
        "したい して する だった です である だ た");
    return all;
}

/// Includes common fragments of the segmentation.
const Words &functionWords() {
    static const Words all = words(
        "たち こと もの ため ところ よう ほう ほど いう おる から まで など けど けれど ので のに "
        "ながら つつ ける える ませ きれ えて あっ おき たび さん くさ きす まる ぶっ "
        "たほう もい こね そる ちる にゃ りら ざさ いわ きり くい づつ こっ かす いこ");
    return all;
}

/// Patterns in which K is a kanji, T katakana and M a mark such as ー or ・.
QList<QRegularExpression> shapes(const QStringList &patterns) {
    QList<QRegularExpression> all;
    for (QString shape : patterns) {
        shape.replace('K', QString("[") + kanjiRange + ']');
        shape.replace('T', "[\\x{30A0}-\\x{30FF}]");
        shape.replace('M', "[~〜ー・·.-]");
        all += QRegularExpression(shape);
    }
    return all;
}

bool fits(const QString &term, const QList<QRegularExpression> &shapes) {
    return std::ranges::any_of(
        shapes, [&](const QRegularExpression &shape) { return shape.match(term).hasMatch(); });
}

QString plainOf(const QString &term) {
    return nfkc(term).removeIf([](QChar c) { return c.isSpace(); });
}

}  // namespace

std::optional<RejectionReason> rejectionReason(const QString &term) {
    static const Words affixes = words("お ご");
    const QString plain = plainOf(term);
    if (plain.isEmpty()) return RejectionReason::Empty;
    if (std::ranges::none_of(plain, isJapanese)) return RejectionReason::NoJapanese;
    if (std::ranges::any_of(plain, [](QChar c) { return c >= u'0' && c <= u'9'; }))
        return RejectionReason::ContainsDigit;
    // A lone kanji is accepted before the lists are asked. A lone kana goes on to them, so that だ
    // is rejected as an inflection and お as an affix.
    if (plain.size() == 1 && isKanji(plain[0])) return {};
    if (affixes.contains(plain)) return RejectionReason::AffixOnly;
    if (inflections().contains(plain)) return RejectionReason::InflectionOnly;
    if (functionWords().contains(plain)) return RejectionReason::FunctionWord;
    if (std::ranges::all_of(plain, [](QChar c) { return c == u'ー'; }))
        return RejectionReason::NoisePattern;
    return {};
}

bool isDoubtfulTerm(const QString &term) {
    // The patterns are searched for anywhere in the term, so those without ^ or $ also fit in the
    // middle: コーヒー is doubtful because of its two marks.
    static const auto doubtful = shapes({
        // repetitions
        "^(.)\\1+$", "^(.)(?=.{3}).*\\1\\1", "へへ", "^KM+$", "^M+K$", "M.*M", "^M(.{0,4}|T*)$",
        "^(.{0,4}|T*)M$",  // misplaced marks
        // a word with a particle, except for 特に
        "^KK?[をにでがはもへとのや]$", "^KKし$", ".(K|T)[をにでがはもへとのやな]$",
        "(K|T)(から|まで|より|など|ので|けど|のに)$",
        "K(する|される|され|して|した|させ|せた|させた|しく|しか|しも|しを|わっ|せて)$",
        ".K[をにでがはもへとや]K", "K[をにでがはもへとや]K.",  // two words
    });
    const QString plain = plainOf(term);
    const QSet<QChar> letters(plain.begin(), plain.end());
    // Fewer than two different letters in five: 6 letters with 2 different ones are monotonous (10
    // < 12), 5 with 2 are not (10 < 10).
    const bool monotonous = plain.size() >= 4 && letters.size() * 5 < plain.size() * 2;
    return monotonous || fits(plain, doubtful);
}

QHash<QString, int> termCounts(const QStringList &terms) {
    QHash<QString, int> counts;
    for (const QString &term : terms)
        if (!term.isEmpty()) ++counts[term];
    return counts;
}

bool shouldKeepOcrTerm(const QString &term, const QHash<QString, int> &counts) {
    if (!std::ranges::all_of(term, isKatakana)) return true;
    // The shorter the katakana, the more often it must occur: 4 times up to two letters, 3 times
    // for three, twice for four. Longer terms pass even without a count. An empty term counts as
    // katakana here and is dropped, since termCounts skips it.
    const int needed = term.size() <= 2 ? 4 : term.size() == 3 ? 3 : term.size() == 4 ? 2 : 0;
    return counts.value(term) >= needed;
}
