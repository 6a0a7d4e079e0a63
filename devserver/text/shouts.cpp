/*
 * Brings shouted or stretched Japanese back to its usual spelling and remembers where the
 * remaining letters stood. withoutShouts puts the text into a Shout, passes it through four steps
 * that edit one shared PlainText, and moves the result out. The steps must keep text and places in
 * line, so a letter is either overwritten or cut from both.
 */
#include "devserver/text/shouts.h"
#include "app/core/japanese.h"
#include "devserver/text/morphemes.h"
#include <QRegularExpression>
#include <numeric>

namespace dev {

namespace {
class Shout {
public:
    // There is one place more than there are letters, for the end: うまっ begins with 0, 1, 2, 3.
    explicit Shout(const QString &text) : plain_{text, QList<qsizetype>(text.size() + 1)} {
        std::iota(plain_.places.begin(), plain_.places.end(), 0);
    }
    PlainText plain() && { return std::move(plain_); }

    void removeStretchedVowels();
    void completeAdjectives();
    void removeStress();
    void endPlainly();

private:
    /// Whether 大きい or 多い begins there, as in とてもおおきい, but not in すごおおい.
    bool hasLargeAt(qsizetype start) const {
        static const QRegularExpression large("おおき|(?<=[もとの])おおい");
        return large.match(plain_.text, std::max<qsizetype>(start - 1, 0)).capturedStart() == start;
    }
    void remove(qsizetype start, qsizetype size) {
        plain_.text.remove(start, size);
        plain_.places.remove(start, size);
    }
    PlainText plain_;
};
}  // namespace

/// The vowels of きたあああ, but not the last of おいしいいい, nor those of 気持ちいい.
void Shout::removeStretchedVowels() {
    // Small and katakana vowels count as the big hiragana ones, so that なぁあ ends in one run.
    const auto soundAt = [&](qsizetype i) {
        const QChar kana = kataToHira(QString(plain_.text[i]))[0];
        return QStringView(u"ぁぃぅぇぉ").contains(kana) ? vowelOf(kana) : kana;
    };
    // Runs are taken from the end, so that a cut never moves the letters still to be looked at.
    for (qsizetype end = plain_.text.size(), start; end > 1; end = std::max<qsizetype>(start, 1)) {
        start = end - 1;
        const QChar vowel = soundAt(start);
        if (vowelOf(vowel) != vowel || vowel.isNull()) continue;
        while (start > 0 && soundAt(start - 1) == vowel) --start;
        const bool isLast = vowel == u'い' || vowel == u'う';
        // きたあああ loses its whole run of 3 and すごおおい its 2, while おいしいいい keeps one い of 3, and 気持ちいい
        // has only 2 and stays.
        const int least = isLast || hasLargeAt(start) ? 3 : 2;
        if (start > 0 && vowelOf(soundAt(start - 1)) == vowel && end - start >= least)
            remove(start + isLast, end - start - isLast);
    }
}

/// うまっ！ is うまい！
void Shout::completeAdjectives() {
    static const QRegularExpression stem("([ぁ-ん\\p{sc:Han}]{1,4})[っッ](?![ぁ-ヺー\\p{sc:Han}])");
    // First letters are dropped until the rest is an adjective with い. A single hiragana isn't
    // tried, but a single kanji is.
    for (const auto &match : stem.globalMatch(QString(plain_.text)))
        for (QString word = match.captured(1); word.size() > 1 || hasKanji(word); word.remove(0, 1))
            if (isAdjective(word + "い")) {
                // The い overwrites the っ, so the places still fit.
                plain_.text[match.capturedEnd(1)] = u'い';
                break;
            }
}

/// The っ of たっかい and やっべ. でっかい is a word of its own.
void Shout::removeStress() {
    static const QRegularExpression stressed(
        "(?<![ァ-ヺー\\p{sc:Han}])[ぁ-ん]っ[ぁ-ん]{0,2}[いえべー]");
    for (auto match = stressed.match(plain_.text); match.hasMatch();
        match = stressed.match(plain_.text, match.capturedEnd() - 1)) {
        const QString word = match.captured();
        // A word that MeCab knows as a whole keeps its っ. Otherwise たっかい loses letter 1 if たかい is
        // an adjective.
        if (morphemesOf(word).size() > 1 && isAdjective(QString(word).remove(1, 1)))
            remove(match.capturedStart() + 1, 1);
    }
}

/// きたッ！ and すみませーん！
void Shout::endPlainly() {
    static const QRegularExpression end(
        "(?<=[ぁ-ゖ]{2})(?:ッ(?![ぁ-ヺー])|ー+(?=[いすん](?![ぁ-ヺー\\p{sc:Han}])))");
    for (auto match = end.match(plain_.text); match.hasMatch();
        match = end.match(plain_.text, match.capturedStart()))
        remove(match.capturedStart(), match.capturedLength());
}

PlainText withoutShouts(const QString &text) {
    Shout shout(text);
    // This must come before endPlainly, which would cut the ッ of うまッ！ and leave nothing to turn
    // into い.
    shout.completeAdjectives();
    shout.removeStress();
    shout.removeStretchedVowels();
    shout.endPlainly();
    return std::move(shout).plain();
}

}  // namespace dev
