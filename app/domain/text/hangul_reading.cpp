#include "hangul_reading.h"
#include "core/japanese.h"
#include <QRegularExpression>

// Hangul and kana are compared as plain kana that stand for all sounds which Korean spellings mix
// up: か for が and きゃ, too.
static constexpr QStringView vowels = u"あいうえお",
                             plainKana =
                                 u"あいうえおかきくけこさしすせそたちつてとなにぬねの"
                                 u"はひふへほまみむめもらりるれろ";

static QChar inRow(QChar kana, QChar vowel) {
    return plainKana[plainKana.indexOf(kana) / 5 * 5 + vowels.indexOf(vowel)];
}

/// Without long vowels, which many leave out.
static QString withShortVowels(QString kana) {
    static const QRegularExpression longE("(?<=[えけせてねへめれ])い");
    return soundKey(kana.remove(longE));
}

static QString plainSound(const QString &kana) {
    QString plain;
    for (const QChar letter : soundKey(kataToHira(kana)).normalized(QString::NormalizationForm_D)) {
        const QChar vowel = vowelOf(letter);
        if (QStringView(u"ゃゅょぁぃぅぇぉ").contains(letter) && !plain.isEmpty())
            plain.back() = plainKana.contains(plain.back()) ? inRow(plain.back(), vowel) : letter;
        else if (plainKana.contains(letter) || letter == u'ん') plain += letter;
        else if (!vowel.isNull()) plain += vowel;  // や, わ
        else if (letter == u'を') plain += u'お';
    }
    return withShortVowels(plain);
}

/// Empty if no kana sounds so.
static QString plainSoundOfHangul(const QString &hangul) {
    // by the first consonant of a syllable, from ㄱ to ㅎ, its vowel, from ㅏ to ㅣ, and its last
    // consonant, from none to ㅎ
    static constexpr QStringView rows = u"かかなたたらまははさたあさたたかたはは",
                                 columns = u"あえあ--え-えおあ--おう-えいうう-い",
                                 ends = u" っ--ん-----------んっ-っっん------";
    QString plain;
    for (const QChar syllable : hangul) {
        const int place = syllable.unicode() - 0xAC00;
        if (place < 0 || place >= 19 * 21 * 28) return {};
        const QChar vowel = columns[place / 28 % 21], end = ends[place % 28];
        if (vowel == u'-' || end == u'-') return {};
        plain += inRow(rows[place / 28 / 21], vowel);
        if (end == u'ん') plain += end;
    }
    return withShortVowels(plain);
}

bool isHangulReading(const QString &hangul, const QString &kana) {
    const QString sound = plainSoundOfHangul(hangul);
    return !sound.isEmpty() && sound == plainSound(kana);
}

bool soundAlikeInKorean(const QString &kana, const QString &other) {
    static const QRegularExpression mixedUp("[っ\u3099\u309a]");  // か and が, は and ぱ
    const auto sound = [](const QString &text) {
        QString letters = soundKey(kataToHira(text)).normalized(QString::NormalizationForm_D);
        for (QChar &letter : letters)
            if (QStringView(u"ゃゅょ").contains(letter)) letter = QChar(letter.unicode() + 1);
        return withShortVowels(letters.remove(mixedUp));
    };
    return sound(kana) == sound(other);
}
