#pragma once
#include <QString>

/// Where the screens are. What a screen needs to open another one is built here.
namespace Routes {
QString wordDetail(const QString &id);
QString wordbookDetail(const QString &id);
QString wordbookImport(const QString &id);
QString wordbookAddWords(const QString &id);
QString wordsListenFor(const QString &wordbookId);
QString wordsRandomPracticeFor(const QString &wordbookId);
QString quizHistoryDayFor(const QString &studyDate);
QString survey(int milestone);
QString basicsKana(const QString &script);
QString basicsQuiz(const QString &scope);
QString basicsGrammarLevel(int jlptLevel);
QString basicsGrammarPoint(int jlptLevel, const QString &id);
}
