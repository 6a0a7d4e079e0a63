/*
 * Colours the given ranges of a text document, counted in characters from its start.
 */
#pragma once
#include "domain/scan/source_spans.h"
#include <QQuickTextDocument>
#include <QTextCursor>

/// Highlights found words in a text.
class TextHighlighter : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static void highlight(
        QQuickTextDocument *text, const QList<SourceRange> &words, const QColor &color) {
        QTextCharFormat bright;
        bright.setForeground(color);
        QTextCursor cursor(text->textDocument());
        // Groups the changes into one edit, so that the document isn't laid out again for each
        // word.
        cursor.beginEditBlock();
        for (const auto &[start, end] : words) {
            cursor.setPosition(start);
            cursor.setPosition(end, QTextCursor::KeepAnchor);
            // Merging changes only the colour and keeps other formatting.
            cursor.mergeCharFormat(bright);
        }
        cursor.endEditBlock();
    }
};
