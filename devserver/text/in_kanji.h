#pragma once
#include <QList>
#include <QMap>
#include <QString>
#include <functional>

namespace dev {

/// A word that some letters of a text in kana could be.
struct Reading {
    qsizetype start, end;  // in the original
    QString written;
    double likelihood;  // of the whole text with it, a logarithm
    bool isParticle, isRatherInKana, isEveryday;
};

/// A text as it is usually written, and where the original has each of its letters.
struct UsualText {
    QString text;
    QList<qsizetype> begins, ends;
    QList<qsizetype> starts = {};        // of words that could go on from the last one
    QList<qsizetype> names = {};         // where somebody's name begins, such as 明 for あきら
    std::vector<Reading> readings = {};  // the likeliest ones

    QString original(const QString &all, qsizetype start, qsizetype size) const {
        return all.sliced(begins[start], ends[start + size - 1] - begins[start]);
    }
};

/// What grammar tells about a text.
struct Grammar {
    std::function<int(const QString &)> costOf;  // how unusual it is
    QList<qsizetype> endings = {};               // where words begin that only add to others
    QMap<qsizetype, qsizetype> words = {};       // long words in kana: begin, and end of the stem
    QMap<qsizetype, QString> meant = {};         // the base forms that a phrase tells: begin
};

/// Writes a text in kana with kanji, which tell words apart that sound alike: 庭に木がある for
/// にわに きがある. No word goes on behind the `breaks`: ははは　いしゃです has no はいしゃ.
UsualText inKanji(const QString &text, const QList<qsizetype> &breaks, const Grammar &grammar);

/// Whether people are called so, such as けん and あきら.
bool mayBeNameInKana(const QString &text);
/// Whether nothing else is, as with あきら.
bool isNameInKana(const QString &text);

}  // namespace dev
