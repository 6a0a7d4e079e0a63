#pragma once
#include "kana_table.h"
#include <QRandomGenerator>

/// Asks how a kana is read or written.
struct KanaQuestion {
    VALUE(KanaQuestion)
    QML_VALUE_TYPE(kanaQuestion)
    FIELD(Kana, kana);
    FIELD(bool, asksReading) = false;  // otherwise the reading is shown, and the kana is asked for
    FIELD(QList<Kana>, choices);       // none when the answer is typed
    FIELD(QString, keys);              // that type it
};

enum class KanaQuizScope { hiragana, katakana, confusables };
std::optional<KanaQuizScope> kanaQuizScopeFromParam(const QString &text);

/// Twenty questions with four choices each. No two choices are read alike, in whichever language
/// the readings are shown.
QList<KanaQuestion> buildKanaQuiz(KanaQuizScope scope, QRandomGenerator &random);
/// Twenty hiragana to type.
QList<KanaQuestion> buildRomajiInputQuiz(QRandomGenerator &random);
