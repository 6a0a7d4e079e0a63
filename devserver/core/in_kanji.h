#pragma once
#include <QList>
#include <QString>

namespace dev {

/// A text as it is usually written, and where the original has each of its letters.
struct UsualText {
    QString text;
    QList<qsizetype> begins, ends;

    QString original(const QString &all, qsizetype start, qsizetype size) const {
        return all.sliced(begins[start], ends[start + size - 1] - begins[start]);
    }
};

/// Writes a text in kana with kanji, which tell words apart that sound alike: 庭に木がある for
/// にわに きがある. Of texts with kanji, this only changes sentences with blanks between the words,
/// as in textbooks. No word goes on behind the `breaks`: ははは　いしゃです has no はいしゃ.
UsualText inKanji(const QString &text, const QList<qsizetype> &breaks);

}  // namespace dev
