#pragma once
#include <QStringList>
#include <QTextBoundaryFinder>

/// Number of grapheme clusters: an emoji counts as one.
inline int letterCount(const QString &text) {
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, text);
    int count = 0;
    while (letters.toNextBoundary() > 0) ++count;
    return count;
}

/// Returns `most` if the text has more grapheme clusters than that, otherwise 0.
inline int limitIfExceeded(const QString &text, int most) {
    return letterCount(text) > most ? most : 0;
}
/// The same for a form. A text that was `saved` before may stay: it must not block other changes.
inline int limitIfExceeded(const QString &text, int most, const QString &saved) {
    return text == saved.trimmed() ? 0 : limitIfExceeded(text, most);
}

/// The first `most` code points of a text.
inline QString firstCharacters(const QString &text, qsizetype most) {
    qsizetype end = 0;
    for (; end < text.size() && most > 0; --most)
        end += text[end].isHighSurrogate() && end + 1 < text.size() ? 2 : 1;
    return text.first(end);
}

/// Like `firstCharacters`, but without a truncated word at the end, unless that is all there is.
inline QString firstWords(const QString &text, qsizetype most) {
    const QString beginning = firstCharacters(text, most);
    QTextBoundaryFinder words(QTextBoundaryFinder::Word, text);
    words.setPosition(beginning.size());
    const qsizetype end = words.isAtBoundary() ? 0 : words.toPreviousBoundary();
    return end > 0 ? text.first(end).trimmed() : beginning;
}

/// Splits a text into chunks of that many code points.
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
