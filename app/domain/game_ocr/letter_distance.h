#pragma once
#include <QRegularExpression>
#include <algorithm>

/// The letters of a text, and these marks. Other marks are often misread.
inline QString lettersOf(const QString &text, const char *marks = "") {
    return text.normalized(QString::NormalizationForm_KC).removeIf([marks](QChar letter) {
        return !letter.isLetterOrNumber() && !QString(marks).contains(letter);
    });
}

/// Whether these letters may be a sign that blinks behind the text, such as a triangle. That looks
/// like katakana or a digit.
inline bool looksLikeIcon(const QString &letters) {
    static const QRegularExpression icon("^[^ぁ-んー一-龠]{0,2}$");
    return letters.contains(icon);
}

/// Whether lines with these letters are different ones. Numbers, directions and people aren't
/// mistaken for each other.
inline bool tellsApart(QChar letter, QChar other) {
    static const QString telling =
        "0123456789一二三四五六七八九十百千万上下左右前後東西南北男女父母兄姉弟妹朝昼夜";
    return telling.contains(letter) && telling.contains(other);
}

/// How many letters the texts have in common, in the same order.
inline int lettersInCommon(QStringView a, QStringView b) {
    QList<int> common(b.size() + 1);  // of what was compared of the first, and each part of `b`
    for (const QChar letter : a) {
        int before = 0;
        for (qsizetype i = 0; i < b.size(); ++i)
            before = std::exchange(
                common[i + 1], letter == b[i] ? before + 1 : std::max(common[i], common[i + 1]));
    }
    return common.last();
}

/// Whether the edit distance is at most `letters`.
inline bool isWithin(int letters, QStringView a, QStringView b) {
    while (!a.isEmpty() && !b.isEmpty() && a.front() == b.front()) a = a.sliced(1), b = b.sliced(1);
    if (a.isEmpty() || b.isEmpty()) return std::max(a.size(), b.size()) <= letters;
    return letters > 0 &&
        (isWithin(letters - 1, a.sliced(1), b.sliced(1)) || isWithin(letters - 1, a.sliced(1), b) ||
            isWithin(letters - 1, a, b.sliced(1)));
}
