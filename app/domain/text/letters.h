#pragma once
#include <QTextBoundaryFinder>

/// Gives `most` when the text has more letters than that, as a reader counts them, and otherwise 0.
inline int exceeded(const QString &text, int most) {
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, text);
    int count = 0;
    while (count <= most && letters.toNextBoundary() >= 0) ++count;
    return count > most ? most : 0;
}

/// The beginning of a text that has more characters than `most`. None is cut in half.
inline QString firstCharacters(const QString &text, qsizetype most) {
    qsizetype end = 0;
    for (; end < text.size() && most > 0; --most) end += text[end].isHighSurrogate() && end + 1 < text.size() ? 2 : 1;
    return text.first(end);
}
