#pragma once
#include <QTextBoundaryFinder>

/// Gives `most` when the text has more letters than that, as a reader counts them, and otherwise 0.
inline int exceeded(const QString &text, int most) {
    QTextBoundaryFinder letters(QTextBoundaryFinder::Grapheme, text);
    int count = 0;
    while (count <= most && letters.toNextBoundary() >= 0) ++count;
    return count > most ? most : 0;
}
