#pragma once
#include <QStringList>

namespace dev {

/// The smallest part of a text that means something, as UniDic has it: 食べ|まし|た.
struct Morpheme {
    QString written;
    qsizetype start;
    QString part, kind, detail;   // 名詞, 普通名詞, サ変可能
    QString inflection, form;     // 五段-カ行, 連用形-イ音便; empty if it has none
    QString base, baseReading;    // つく for つい
    QString reading;              // in hiragana
    QString lemma, lemmaReading;  // the same for all spellings and for what is able to: 付く
    bool isInKana = false;        // what somebody has written so is read so
    bool isUnknown() const { return lemma.isEmpty(); }
};

/// No morpheme goes on behind the `breaks`, as ははは　いしゃです has no はいしゃ, and one does at
/// each of the `joins`.
std::vector<Morpheme> morphemesOf(
    const QString &text, const QList<qsizetype> &breaks = {}, const QList<qsizetype> &joins = {});

/// The same letters as they are read here: 降り is ふり from 降る, or おり from 降りる.
Morpheme readAs(const Morpheme &word, const QString &reading);

/// The likeliest ways to split a text, the best first.
std::vector<std::vector<Morpheme>> likelyMorphemesOf(const QString &text, int count);

/// How unusual a text is.
int costOf(const QString &text);

std::string hiragana(const QString &katakana);

/// Whether it says that somebody is able to do something: 使える has the lemma 使う.
bool isAbleTo(const Morpheme &verb);

/// Whether the whole text is one adjective.
bool isAdjective(const QString &text);

/// Whether the text consists of hiragana and katakana.
bool isKana(const QString &text);

}  // namespace dev
