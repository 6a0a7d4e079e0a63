#pragma once
#include <QList>
#include <QMap>
#include <QString>

namespace dev {

/// A text as it is usually written, and where the original has each of its letters.
struct UsualText {
    QString text;
    QList<qsizetype> begins, ends;
    QList<qsizetype> guesses = {};  // where words begin that may be others, as はし may be 箸 or 橋
    QMap<qsizetype, QString> nouns = {};  // in the original, that are seldom written in kana
};

/// Writes a text in kana with kanji, which tell words apart that sound alike: 庭に木がある for
/// にわに きがある. No word goes on behind a blank.
UsualText inKanji(const QString &text);

/// Whether people are called so, such as けん and あきら.
bool mayBeNameInKana(const QString &text);

}  // namespace dev
