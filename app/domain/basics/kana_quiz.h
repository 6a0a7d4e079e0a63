#pragma once
#include "kana_table.h"
#include <QRandomGenerator>

/// A question for the reading or the character of a kana.
struct KanaQuestion {
    VALUE(KanaQuestion)
    QML_VALUE_TYPE(kanaQuestion)
    FIELD(Kana, kana);
    FIELD(bool, asksReading) = false;  // otherwise it asks for the character
    FIELD(QList<Kana>, choices);       // empty if the answer is typed
    FIELD(QString, keys);              // the romaji to type
};

enum class KanaQuizScope { hiragana, katakana, confusables };
std::optional<KanaQuizScope> kanaQuizScopeFromParam(const QString &text);

/// Twenty questions with four choices each. The readings of the choices differ both in romaji and
/// in Hangul.
QList<KanaQuestion> buildKanaQuiz(KanaQuizScope scope, QRandomGenerator &random);
/// Twenty questions with typed answers.
QList<KanaQuestion> buildRomajiInputQuiz(QRandomGenerator &random);
