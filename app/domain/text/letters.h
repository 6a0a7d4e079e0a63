#pragma once
#include <QStringList>
#include <QTextBoundaryFinder>

/// How many letters a reader sees: an emoji is one.
inline int letterCount(const QString &text) {
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, text);
    int count = 0;
    while (letters.toNextBoundary() > 0) ++count;
    return count;
}

/// Gives `most` when the text has more letters than that, as a reader counts them, and otherwise 0.
inline int exceeded(const QString &text, int most) { return letterCount(text) > most ? most : 0; }

/// The beginning of a text that has more characters than `most`. None is cut in half.
inline QString firstCharacters(const QString &text, qsizetype most) {
    qsizetype end = 0;
    for (; end < text.size() && most > 0; --most)
        end += text[end].isHighSurrogate() && end + 1 < text.size() ? 2 : 1;
    return text.first(end);
}

/// The same without half a word at its end, unless that is all there is.
inline QString firstWords(const QString &text, qsizetype most) {
    const QString beginning = firstCharacters(text, most);
    QTextBoundaryFinder words(QTextBoundaryFinder::Word, text);
    words.setPosition(beginning.size());
    const qsizetype end = words.isAtBoundary() ? 0 : words.toPreviousBoundary();
    return end > 0 ? text.first(end).trimmed() : beginning;
}

/// Cuts a text into pieces of so many characters. None is cut in half.
inline QStringList piecesOf(const QString &text, int characters) {
    QStringList pieces;
    qsizetype from = 0;
    int length = 0;
    for (qsizetype at = 0; at < text.size(); ++length) {
        if (length == characters) {
            pieces += text.sliced(from, at - from);
            from = at;
            length = 0;
        }
        at += text[at].isHighSurrogate() && at + 1 < text.size() && text[at + 1].isLowSurrogate()
            ? 2
            : 1;
    }
    return pieces << text.sliced(from);
}
