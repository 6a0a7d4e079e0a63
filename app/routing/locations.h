/*
 * Offers static functions that QML calls on a singleton and C++ on the class, each returning a
 * location. They keep no state and don't navigate. Text is passed unencoded, since encoding it
 * twice would turn "%2F" into "%252F".
 */
#pragma once
#include <QObject>
#include <QtQml/qqmlregistration.h>

/// Builds locations with parameters: `Nav.push(Routes.wordDetail(word.id))`.
class Routes : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static QString wordDetail(const QString &id);
    Q_INVOKABLE static QString wordbookDetail(const QString &id);
    Q_INVOKABLE static QString wordbookImport(const QString &id);
    Q_INVOKABLE static QString wordbookAddWords(const QString &id);
    Q_INVOKABLE static QString wordsListenFor(const QString &wordbookId);
    Q_INVOKABLE static QString wordsRandomPracticeFor(const QString &wordbookId);
    Q_INVOKABLE static QString quizHistoryDayFor(const QString &studyDate);
    Q_INVOKABLE static QString survey(int milestone);
    Q_INVOKABLE static QString basicsKana(const QString &script);
    Q_INVOKABLE static QString basicsQuiz(const QString &scope);
    // Takes the number alone, such as 5; the "n" is added inside.
    Q_INVOKABLE static QString basicsGrammarLevel(int jlptLevel);
    Q_INVOKABLE static QString basicsGrammarPoint(int jlptLevel, const QString &id);
};
