#include "devserver/providers/dictionary_questions.h"
#include "devserver/providers/any_case.h"

namespace dev {

/// Everything between blanks that has Japanese letters, and what stands between: only words of
/// another language end it, such as those of the question.
QString japaneseIn(const QString &question) {
    static const QRegularExpression text(
        "(?:(?<!\\S)[\\p{Nd}\\p{Po}]+\\s+)?(?<part>[^\\s\\p{sc:Hangul}]*[\\p{sc:Han}ぁ-ゖァ-ヺー]"
        "[^\\s\\p{sc:Hangul}]*)(?:\\s+(?:[^\\s\\p{sc:Hangul}\\p{Ll}]+\\s+)*(?&part))*"),
        marks("^[\"'“”‘’(]+|[\"'“”‘’),.?!]+$"), quoted("^[「『]([^「」『』]*)[」』]$");
    QStringList found;
    for (const auto &match : text.globalMatch(question))
        found += match.captured().remove(marks).replace(quoted, "\\1");
    return found.join('\n');
}

QString withoutJapanese(const QString &question) {
    static const QRegularExpression japanese(
        "[\"“'‘]?[\\p{Po}「『~〜]*[\\p{sc:Han}ぁ-ヺー][\\p{sc:Han}ぁ-ヺー\\p{Nd}\\p{Po}「」『』 ]*"
        "(?<! )[”’]?");
    return QString(question).replace(japanese, "語");
}

/// What the dictionary answers: "And 窓?", what words mean, how they are read, examples, how they
/// differ, and whether the learner has them.
static constexpr auto answered = R"(
^((and|so|or|no|sorry|thanks|hi|hello|i meant?|what about|how about)[^\p{L}]+)*語$
^((그럼|그리고|아니|미안|고마워|네|안녕|혹시)[^\p{L}]+)*語([은는도요]|말이야| )*[^\p{L}]*$
\bmean(s|t|ing)?\b|\btranslat|\b(in|into|the) (english|korean)\b|\bwhat does .*\bsay\b
\b(what|who)( is| are|['’]s) (this |an? |the (word|kanji) )?語[^\p{L}]*$
\bwhat (is|are) (this|that|it|these)\b|\bdon['’]?t understand\b
^explain$|^설명|\b(explain|define|look up|break down|tell me about) (this (word|sentence):? ?)?語
뜻|의미|번역|해석|무슨 말|이해가 안|[써쓰]여? ?있
語(이|가|은|는|란|이란)? ?(뭐|뭔|무엇)|語[은는을를]? ?(설명|알려|찾아|검색)
이 ?(거|건|게|한자|단어)[은는이가]? ?(다 )?(뭐|뭔|무슨)
\bhow (do|would|should|can|to) ?(you|i|we)? (read|pronounce|say) 語|\bhow is 語 ?(read|pronounced)
\b(a|the) reading of|\bread (this|that|it|語)|\b(furi|hira)gana (for|of)
어떻게 읽|읽는 ?방?법|읽어 ?[줘주]|발음|(히라|후리)가나
\bexample|\bin a sentence\b|\bsentences? (with|using)|\bhow (to|do i|do you|can i) use 語
예문|문장.*(만들|보여)|語[은는을를]? ?(사용법|어떻게 ?[써쓰])
\bdiffer|\b(vs|versus)\b|\bmix(ing|ed)? up|\bconfus
차이|달라|다르|다른 ?(점|가|지|데)|헷갈|구[별분]
\b(do|have|did) i( already)? (know|have|stud|learn|sav|add)|\b(among|in) my (words|list|wordbook)
(배웠|공부했|외웠|저장했)(어|나|니|지|던)|단어장?에 있)";

bool isAnsweredByDictionary(const QString &withoutJapanese) {
    static const QRegularExpression otherWords("[^\\P{L}語]"),
        known = anyCase(QString(answered).trimmed().replace('\n', '|')),
        beyond = anyCase(
            "^(please )?(why|when|how (often|many|much|long)|add|change|edit|set)\\b|"
            "왜|언제|몇|바꿔");
    if (!withoutJapanese.contains(otherWords)) return true;
    return withoutJapanese.contains(known) && !withoutJapanese.contains(beyond);
}

bool isAboutGrammar(const QString &question) {
    static const QRegularExpression ending("[~〜～][ぁ-ん]"),
        particle = anyCase(
            "(^|[^\\s\\p{sc:Han}ぁ-ヺー]\\s+|[\"“'‘「『])"
            "([はがをにへとでもかねよのおごてっん]|から)[^\\p{L}]*([a-z가-힣]|$)"),
        otherWords("[a-z가-힣]");
    return question.contains(ending) ||
        (question.contains(particle) && question.contains(otherWords));
}

}  // namespace dev
