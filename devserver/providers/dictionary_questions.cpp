#include "devserver/providers/dictionary_questions.h"
#include <QRegularExpression>

namespace dev {

static QRegularExpression asking(const QString &pattern) {
    return QRegularExpression(pattern, QRegularExpression::CaseInsensitiveOption);
}

QString withoutJapanese(const QString &question) {
    static const QRegularExpression japanese(
        "[\"“'‘]?[\\p{Po}「『~〜]*[\\p{sc:Han}ぁ-ヺー][\\p{sc:Han}ぁ-ヺー\\p{Nd}\\p{Po}「」『』 ]*"
        "(?<! )[”’]?");
    return QString(question).replace(japanese, "語");
}

bool isAnsweredByDictionary(const QString &withoutJapanese) {
    static const QRegularExpression otherWords("[^\\P{L}語]"),
        reason = asking("^(why|when|how (often|many|much|long))\\b|왜|언제|몇"),
        english = asking(
            "^((and|so|then|or|no|sorry|thanks|ok|hi|hello|i meant?|what about|how "
            "about)[^\\p{L}]+)+語$|"
            "\\bmean(s|ing|t)?\\b|\\btranslat|\\bin(to)? (english|korean)\\b|"
            "\\b(what|who)( is| are|['’]s) (this |an? |the (word|verb|kanji|phrase) )?語|"
            "\\bhow (do|would|should|can) (you|i|we) (read|pronounce|say) (the word )?語|"
            "\\bhow (is|are) 語 ?(read|pronounced)|\\b(a|the) readings? of|\\bread "
            "(this|that|it|語)|"
            "\\b(furi|hira)gana (for|of)|"
            "\\bexample|語 ?in a sentence|\\bsentences? (with|using)|"
            "\\b(how to|how (do|can) (you|i)) use 語|"
            "\\bdifferen(t|ce)|\\bdiffer\\b|\\bvs\\b|\\bversus\\b|\\bmix(ing|ed)? up|\\bconfus|"
            "\\b(do i|have i|did i)( already)? (know|have|stud|learn|sav|add)|\\bamong my|"
            "語 ?(already )?in my (words|list|wordbook|vocab)|"
            "\\b(explain|define|look up|tell me about|break down) ((this|the) (word|sentence):? "
            "?)?語"),
        korean = asking(
            "^((그럼|그러면|그리고|아니|미안|고마워|네|음|혹시)[^\\p{L}]+)*語([은는도요]|말이야| "
            ")*[^\\p{L}]*$|"
            "뜻|의미|해석|번역|語(이|가|은|는|란|이란)? ?(뭐|뭔|무엇|무슨 (말|단어))|"
            "이 ?(거|건|게|한자|단어|말)[은는이가]? ?(뭐|뭔|무슨)|"
            "어떻게 읽|읽는 ?법|읽어 "
            "?[줘주]|발음|(히라|후리)가나|예문|문장.*(만들|보여)|차이|달라|다른|다르|"
            "헷갈|구[별분]|(배웠|공부했|외웠|저장했)(어|나|니|지|던)|단어장?에 있|"
            "語[은는을를]? ?(설명|알려|사용법|찾아|검색|어떻게 ?[써쓰])");
    if (!withoutJapanese.contains(otherWords)) return true;
    return !withoutJapanese.contains(reason) &&
        (withoutJapanese.contains(english) || withoutJapanese.contains(korean));
}

bool isAboutParticle(const QString &question) {
    static const QRegularExpression
        particle = asking(
            "(^|[^\\s\\p{sc:Han}ぁ-ヺー]\\s+|[\"“'‘「『~〜])["
            "はがをにへとでもかねよのおごっん][^\\p{L}]*([a-z가-힣]|$)"),
        otherWords("[a-z가-힣]");
    return question.contains(particle) && question.contains(otherWords);
}

}  // namespace dev
