#pragma once
#include "core/japanese.h"
#include <QQuickTextDocument>

/// Text edits that QML can't do.
class TextEdits : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    Q_INVOKABLE static QString visible(const QString &text) { return withoutInvisible(text); }
    /// Replaces a selection by the clipboard. Truncates very long text, whose layout would take
    /// seconds.
    Q_INVOKABLE static void paste(QQuickTextDocument *text, int from, int to, int length);
    /// Removes the latest input before `caret` until the text has at most `length` characters. Undo
    /// doesn't restore it.
    Q_INVOKABLE static void truncate(QQuickTextDocument *text, int caret, int length);
    /// Sets a fixed line height.
    Q_INVOKABLE static void setLineHeight(QQuickTextDocument *text, qreal lineHeight);
};
