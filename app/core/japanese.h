#pragma once
#include <QHash>
#include <QString>

// Character classes of Japanese. Which characters count as kanji depends on the purpose.

constexpr bool isHiragana(QChar c) { return c >= QChar(0x3040) && c <= QChar(0x309F); }
// includes ー and ・
constexpr bool isKatakana(QChar c) { return c >= QChar(0x30A0) && c <= QChar(0x30FF); }

constexpr bool isCommonKanji(QChar c) { return c >= QChar(0x4E00) && c <= QChar(0x9FAF); }
constexpr bool isRareKanji(QChar c) { return c >= QChar(0x3400) && c <= QChar(0x4DBF); }

/// All kanji, for finding them in text.
constexpr bool isKanji(QChar c) {
    return (c >= QChar(0x4E00) && c <= QChar(0x9FFF)) || isRareKanji(c);
}
/// `isKanji` as the content of a regex character class.
inline constexpr auto kanjiRange = "一-鿿㐀-䶿";

/// Kanji that learners can look up and practise writing.
constexpr bool isKanjiToLearn(QChar c) { return isCommonKanji(c) || isRareKanji(c); }

/// Characters that need furigana.
constexpr bool needsReading(QChar c) { return isCommonKanji(c) || c == u'々' || c == u'〆'; }
/// The characters of words with furigana, as the content of a regex character class.
inline constexpr auto readableRange = "一-\\x{9FAF}々〆ヵヶぁ-ゖァ-ヺー";

constexpr bool isJapanese(QChar c) { return isHiragana(c) || isKatakana(c) || isKanji(c); }
inline bool hasKanji(QStringView text) { return std::ranges::any_of(text, isKanji); }
inline bool hasKanjiToLearn(QStringView text) { return std::ranges::any_of(text, isKanjiToLearn); }

/// Drops the invisible characters with which web pages and documents say where a word may be
/// broken, or in which direction it is written. Joiners stay, since emoji consist of them.
inline QString withoutInvisible(QString text) {
    return text.removeIf([](QChar c) {
        return c.category() == QChar::Other_Format && c != QChar(0x200C) && c != QChar(0x200D);
    });
}

/// Normalizes full-width letters to ASCII, half-width kana to full width, and the radicals that PDF
/// documents contain in place of some kanji, without invisible characters.
inline QString nfkc(const QString &text) {
    static constexpr QStringView radicals = u"⺠⻁⻄⻑⻘⻝⻣⻤⻨⻩⻫⻭⻯⻲戶",
                                 kanji = u"民虎西長青食骨鬼麦黄斉歯竜亀戸";
    QString plain = text.normalized(QString::NormalizationForm_KC);
    for (QChar &letter : plain)
        if (const auto radical = radicals.indexOf(letter); radical >= 0) letter = kanji[radical];
    return withoutInvisible(plain);
}

/// Converts katakana to hiragana, and leaves other characters unchanged.
inline QString kataToHira(QString text) {
    for (QChar &letter : text)
        if (letter >= QChar(0x30A1) && letter <= QChar(0x30F6))
            letter = QChar(letter.unicode() - 0x60);
    return text;
}

/// The reading of a day of the week: 月 is げつ. Empty for other text.
inline QString readingOfWeekday(const QString &day) {
    static const QHash<QString, QString> readings{{"月", "げつ"}, {"火", "か"}, {"水", "すい"},
        {"木", "もく"}, {"金", "きん"}, {"土", "ど"}, {"日", "にち"}};
    return readings.value(day);
}

/// Text as searches compare it: case, width, the kind of kana and of 〜 don't matter, nor the
/// blanks between Korean words, which many people leave out.
inline QString searchKey(const QString &text) {
    const auto isHangul = [](QChar c) { return c >= QChar(0xAC00) && c <= QChar(0xD7A3); };
    QString key = kataToHira(nfkc(text).toLower()).replace(u'〜', u'~');
    for (qsizetype i = key.size() - 2; i > 0; --i)
        if (key[i] == u' ' && isHangul(key[i - 1]) && isHangul(key[i + 1])) key.remove(i, 1);
    return key;
}

/// The vowel of a hiragana, such as お for こ, or null.
inline QChar vowelOf(QChar kana) {
    for (const QStringView column : {u"あかさたなはまやらわがざだばぱゃぁ",
             u"いきしちにひみりぎじびぴぃ", u"うくすつぬふむゆるぐずぶぷゅぅ",
             u"えけせてねへめれげぜでべぺぇ", u"おこそとのほもよろごぞどぼぽょぉ"})
        if (column.contains(kana)) return column[0];
    return {};
}

/// By which dictionaries sort readings: コーヒー is こおひい.
inline QString orderKey(const QString &reading) {
    QString key = kataToHira(reading);
    for (qsizetype i = 1; i < key.size(); ++i)
        if (const QChar vowel = vowelOf(key[i - 1]); key[i] == u'ー' && !vowel.isNull())
            key[i] = vowel;
    return key;
}

/// A reading in hiragana as people may write it who can't tell long vowels from short ones, nor づ
/// from ず: コーヒー is こひ, and つづく つずく.
inline QString soundKey(const QString &reading) {
    QString sound;
    QChar last;
    for (QChar letter : reading) {
        if (letter == u'づ') letter = u'ず';
        if (letter == u'ぢ') letter = u'じ';
        const QChar vowel = vowelOf(last);
        const bool isLong = letter == u'ー' || (!vowel.isNull() && letter == vowel) ||
            (letter == u'う' && vowel == u'お');
        if (!isLong) sound += letter;
        last = letter;
    }
    return sound;
}

/// Converts hiragana to katakana, and leaves other characters unchanged.
inline QString hiraToKata(QString text) {
    for (QChar &letter : text)
        if (letter >= QChar(0x3041) && letter <= QChar(0x3096))
            letter = QChar(letter.unicode() + 0x60);
    return text;
}
