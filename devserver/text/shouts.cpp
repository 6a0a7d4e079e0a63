#include "devserver/text/shouts.h"
#include "app/core/japanese.h"
#include <QRegularExpression>

namespace dev {

/// Removes vowels that somebody stretches, as in やめろおおお！, すごおおい and きたァァァ, where
/// the text is far more usual without them: きもちいい and 大男, おおおとこ, are words.
static void removeStretched(QString &text, QList<qsizetype> &places) {
    static const int farMoreUsual = 6000, slightly = 1000;
    const QString kana = kataToHira(text);
    for (qsizetype end = text.size(), start = end; end > 0; end = start) {
        const QChar vowel = vowelOf(kana[--start]);
        const auto isVowel = [&](qsizetype place) {
            return kana[place] == vowel || kana[place].unicode() + 1 == vowel.unicode();  // ぁ
        };
        if (!isVowel(start)) continue;
        while (start > 0 && isVowel(start - 1)) --start;
        const bool isOwn = !start || vowelOf(kana[start - 1]) != vowel;  // い in ねむいいい
        if (end - start - isOwn < 2) continue;
        const auto without = [&](qsizetype from) { return QString(text).remove(from, end - from); };
        qsizetype from = start + isOwn;
        if (costOf(without(from)) + slightly > costOf(without(from + 1))) ++from;  // おいしいいい
        const int proof = end - start > 2 ? moreUsual : farMoreUsual;
        if (costOf(text) - costOf(without(from)) < proof) continue;
        text = without(from);
        places.remove(from, end - from);
    }
}

/// Removes the っ with which somebody breaks off, as in きたァッ！ and, where the text is far more
/// usual without it, きたッ！: よしっ！ is a word. Also the ー of すみませーん and 待ってー.
static void endShortly(QString &text, QList<qsizetype> &places) {
    static const QRegularExpression end(
        "(?<=[ぁ-ヺ一-鿿]{2})[っッ]+(?![ぁ-ヺー一-鿿])|"
        "(?<=[ぁ-ゖ]{2})ー+[っッ]*(?=[いすん]?(?![ぁ-ヺー一-鿿]))");
    for (auto match = end.match(text); match.hasMatch();) {
        const auto start = match.capturedStart(), size = match.capturedLength();
        const QString without = QString(text).remove(start, size);
        const bool isAdded = QStringView(u"ぁぃぅぇぉァィゥェォ").contains(text[start - 1]) ||
            costOf(text) - costOf(without) > moreUsual;
        if (isAdded) {
            text = without;
            places.remove(start, size);
        }
        match = end.match(text, start + (isAdded ? 0 : size));
    }
}

/// Removes the っ with which somebody stresses an adjective, as in たっかい and ひっどい. でっかい
/// is a word of its own.
static void removeStress(QString &text, QList<qsizetype> &places) {
    static const QRegularExpression stressed("(?<![ァ-ヺー一-鿿])[ぁ-ん]っ[ぁ-ん]{1,2}い");
    for (auto match = stressed.match(text); match.hasMatch();) {
        const qsizetype place = match.capturedStart() + 1;
        const auto adjective = morphemesOf(match.captured().remove(1, 1));
        const QString without = QString(text).remove(place, 1);
        const bool isStressed = adjective.size() == 1 && adjective[0].features[0] == "形容詞" &&
            costOf(text) - costOf(without) > moreUsual;
        if (isStressed) {
            text = without;
            places.remove(place);
        }
        match = stressed.match(text, match.capturedEnd() - isStressed);
    }
}

/// Writes adjectives that somebody breaks off in full: うまっ！ and いたっ！
static void completeAdjectives(QString &text) {
    static const QRegularExpression stem(
        "(?<![ぁ-ヺー一-鿿])(?![ぁ-ん]っ)([ぁ-ん一-鿿]+)っ(?![ぁ-ヺー一-鿿])");
    for (const auto &match : stem.globalMatch(QString(text))) {
        const auto words = morphemesOf(match.captured(1) + "い");
        if (words.size() == 1 && words[0].features[0] == "形容詞")
            text[match.capturedEnd(1)] = u'い';
    }
}

/// Writes ー at the end as the vowel that it stands for, where that is far more usual: おはよー.
static void spellOut(QString &text) {
    static const QRegularExpression longO(
        "(?<=[おこそとのほもよろごぞどぼぽょ])ー(?![ぁ-ヺー一-鿿])");
    const QString spelt = QString(text).replace(longO, "う"), shorter = QString(text).remove(longO);
    const int cost = costOf(spelt);
    if (costOf(text) - cost > moreUsual && cost <= costOf(shorter)) text = spelt;  // やるぞー
}

/// Cries are no forms of verbs: いたたた, いててて, くっくっ, ぐはは, おけ！ for OK and おつ for
/// thanks. Nor is 笑 a word that stands for laughing, as in わかる笑.
static void blankOutCries(QString &text) {
    static const QRegularExpression cry(
        "(?:(?<![ぁ-ヺー一-鿿])(?:[いあ](?:た{2,}|て{2,}|ち{2,})|([ぁ-ゖ][ぁぃぅぇぉ]?)[っッ]+(?:"
        "\\1[っッ]*)*"
        "|おけ(?=[！。～〜])|おつ|[うぎぐわ]はは+)|(?<=[ぁ-ヺー])笑+)(?![ぁ-ヺー一-鿿])");
    for (const auto &match : cry.globalMatch(QString(text)))
        text.replace(
            match.capturedStart(), match.capturedLength(), QString(match.capturedLength(), u'　'));
}

/// Whether it can be an interjection. But これ、見て has a pronoun, すげえ！ an adjective, and
/// 味は、どう？ and もし、雨なら adverbs.
static bool isCry(const QString &word, bool isAsked) {
    static const QStringList adverbs{"もし", "どう", "そう"};
    const QStringList plain = morphemesOf(word)[0].features;
    if (adverbs.contains(word)) return false;
    return plain[1] != "代名詞" && !(isAsked && plain[0] == "副詞") &&
        !(plain[0] == "形容詞" && plain[5] == "基本形") &&
        !isUnknown(morphemesOf(word, {}, {{0, word.size(), "感動詞"}})[0].features);
}

/// But in a list such as ちち、はは、あに, only the first could be one.
QList<WholeWord> criesIn(const QString &text) {
    static const QString letter = "[ぁ-ヺー一-鿿々\\w]";
    static const QRegularExpression alone(
        "(?<!" + letter + ")(?<!" + letter + "[　\t])(?:[ぁ-ヺー]+(?=[、。！？…．～〜])|[ぁ-ん]$)");
    QList<WholeWord> cries;
    for (const auto &match : alone.globalMatch(text)) {
        const qsizetype start = match.capturedStart(), end = match.capturedEnd();
        const bool isListed = start && text[start - 1] == u'、' && end < text.size() &&
            QStringView(u"、。").contains(text[end]) &&
            (cries.isEmpty() || cries.last().end != start - 1);
        const bool isAsked = end < text.size() && text[end] == u'？';
        if (!isListed && isCry(match.captured(), isAsked)) cries += {start, end, "感動詞"};
    }
    return cries;
}

void removeShouts(QString &text, QList<qsizetype> &places) {
    completeAdjectives(text);
    removeStress(text, places);
    spellOut(text);
    endShortly(text, places);
    removeStretched(text, places);
    blankOutCries(text);
}

}  // namespace dev
