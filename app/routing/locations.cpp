/*
 * Puts identifiers and numbers into locations. Text passes through part(), so that a slash,
 * question mark or ampersand in it can't be taken for structure: "a/b" becomes "a%2Fb". Integers
 * are inserted as plain digits. Some longer locations build on a shorter one, so a changed prefix
 * carries over to them.
 */
#include "locations.h"
#include <QUrl>

/// Encodes an identifier, which may contain slashes.
static QString part(const QString &id) { return QString::fromLatin1(QUrl::toPercentEncoding(id)); }

QString Routes::wordDetail(const QString &id) { return "/words/" + part(id); }
QString Routes::wordbookDetail(const QString &id) { return "/wordbooks/" + part(id); }
QString Routes::wordbookImport(const QString &id) { return "/wordbooks/browse/" + part(id); }
QString Routes::wordbookAddWords(const QString &id) { return wordbookDetail(id) + "/add-words"; }
QString Routes::wordsListenFor(const QString &wordbookId) {
    return "/words/listen?wordbookId=" + part(wordbookId);
}
QString Routes::wordsRandomPracticeFor(const QString &wordbookId) {
    return "/words/random-practice?wordbookId=" + part(wordbookId);
}
QString Routes::quizHistoryDayFor(const QString &studyDate) {
    return "/settings/quiz-history/" + part(studyDate);
}
QString Routes::survey(int milestone) { return "/settings/survey/" + QString::number(milestone); }
QString Routes::basicsKana(const QString &script) {
    return "/settings/basics/kana/" + part(script);
}
QString Routes::basicsQuiz(const QString &scope) { return "/settings/basics/quiz/" + part(scope); }
QString Routes::basicsGrammarLevel(int jlptLevel) {
    return "/settings/basics/grammar/n" + QString::number(jlptLevel);
}
// Level 5 with the identifier "a/b" gives "/settings/basics/grammar/n5/a%2Fb".
QString Routes::basicsGrammarPoint(int jlptLevel, const QString &id) {
    return basicsGrammarLevel(jlptLevel) + "/" + part(id);
}
