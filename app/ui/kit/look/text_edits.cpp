#include "text_edits.h"
#include "core/clipboard.h"
#include <QClipboard>
#include <QGuiApplication>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>

void TextEdits::paste(QQuickTextDocument *text, int from, int to, int length) {
    QString copied = copiedText(*QGuiApplication::clipboard()->mimeData());
    if (copied.isEmpty()) return;
    const bool isCharacterCut = length < copied.size() && copied[length].isLowSurrogate();
    copied.truncate(length + isCharacterCut);
    QTextCursor cursor(text->textDocument());
    cursor.setPosition(from);
    cursor.setPosition(to, QTextCursor::KeepAnchor);
    cursor.beginEditBlock();
    cursor.insertText(copied);
    cursor.endEditBlock();
}

void TextEdits::truncate(QQuickTextDocument *text, int caret, int length) {
    QTextDocument *document = text->textDocument();
    const int end = document->characterCount() - 1, excess = end - length;
    if (excess <= 0) return;
    QTextCursor cursor(document);
    cursor.setPosition(caret < excess ? end : caret);
    cursor.setPosition(cursor.position() - excess, QTextCursor::KeepAnchor);
    cursor.movePosition(QTextCursor::NextCharacter, QTextCursor::KeepAnchor);
    // stay on a character boundary
    cursor.movePosition(QTextCursor::PreviousCharacter, QTextCursor::KeepAnchor);
    cursor.joinPreviousEditBlock();
    cursor.removeSelectedText();
    cursor.endEditBlock();
}

void TextEdits::setLineHeight(QQuickTextDocument *text, qreal lineHeight) {
    QTextDocument *document = text->textDocument();
    if (document->firstBlock().blockFormat().lineHeight() == lineHeight) return;
    QTextBlockFormat lines;
    lines.setLineHeight(lineHeight, QTextBlockFormat::FixedHeight);
    document->setUndoRedoEnabled(false);  // formatting isn't an undo step
    QTextCursor cursor(document);
    cursor.select(QTextCursor::Document);
    cursor.mergeBlockFormat(lines);
    document->setUndoRedoEnabled(true);
}
