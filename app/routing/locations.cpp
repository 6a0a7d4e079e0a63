#include "locations.h"
#include <QUrl>

/// An identifier stays one part of the location, whatever is in it.
static QString part(const QString &id) { return QString::fromLatin1(QUrl::toPercentEncoding(id)); }

namespace Routes {

QString wordDetail(const QString &id) { return "/words/" + part(id); }
QString wordbookDetail(const QString &id) { return "/wordbooks/" + part(id); }
QString wordbookImport(const QString &id) { return "/wordbooks/browse/" + part(id); }
QString wordbookAddWords(const QString &id) { return wordbookDetail(id) + "/add-words"; }
QString wordsListenFor(const QString &wordbookId) { return "/words/listen?wordbookId=" + part(wordbookId); }
QString wordsRandomPracticeFor(const QString &wordbookId) { return "/words/random-practice?wordbookId=" + part(wordbookId); }
QString quizHistoryDayFor(const QString &studyDate) { return "/settings/quiz-history/" + part(studyDate); }
QString survey(int milestone) { return "/settings/survey/" + QString::number(milestone); }
QString basicsKana(const QString &script) { return "/settings/basics/kana/" + part(script); }
QString basicsQuiz(const QString &scope) { return "/settings/basics/quiz/" + part(scope); }
QString basicsGrammarLevel(int jlptLevel) { return "/settings/basics/grammar/n" + QString::number(jlptLevel); }
QString basicsGrammarPoint(int jlptLevel, const QString &id) { return basicsGrammarLevel(jlptLevel) + "/" + part(id); }

}
