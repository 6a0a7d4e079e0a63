#include "devserver/core/korean.h"
#include <QRegularExpression>

namespace dev {

/// 조용하다 becomes 조용함, 즐겁다 즐거움, 힘들다 힘듦 and 좋다 좋음.
static QString nounOf(const QString &verb) {
    // ㅂ, ㄹ, ㅁ and ㄻ at the end of a syllable
    const QChar b(0x11b8), l(0x11af), m(0x11b7), lm(0x11b1), lastVowel(0x1175);
    QString letters = verb.chopped(1).normalized(QString::NormalizationForm_D);
    const QChar last = letters.back();
    if (last == b || last == l) letters.chop(1);
    letters += last == b ? "움" : last == l ? QString(lm) : last <= lastVowel ? QString(m) : "음";
    return letters.normalized(QString::NormalizationForm_C);
}

std::vector<std::string> koreanForms(const std::string &text) {
    static const QRegularExpression ending("(?<=\\p{Hangul})(한|함|하는|해요|합니다)$"),
        isVerb("^[\\p{Hangul} ]+다$");
    const QString trimmed = QString::fromStdString(text).trimmed(),
                  verb = QString(trimmed).replace(ending, "하다");
    std::vector<std::string> forms{trimmed.toStdString()};
    if (!verb.contains(isVerb)) return forms;
    forms.push_back(verb.toStdString());
    for (const QString &noun : {nounOf(verb), verb.endsWith("하다") ? verb.chopped(2) : QString()})
        // a single syllable is often another word: 강하다 has nothing to do with 강
        if (noun.size() > 1) forms.push_back(noun.toStdString());
    return forms;
}

}  // namespace dev
