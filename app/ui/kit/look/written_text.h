#pragma once
#include <QQuickTextDocument>

/// Changes to a text that is being written which its field can't make itself.
class WrittenText : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    /// Puts what was copied in the place of a selection. Of a whole book only the beginning comes:
    /// laying it out would take seconds.
    Q_INVOKABLE static void paste(QQuickTextDocument *text, int from, int to, int length);
    /// Takes away what was written last, up to the caret, until the text is no longer than
    /// `length`. Undo brings none of it back.
    Q_INVOKABLE static void shorten(QQuickTextDocument *text, int caret, int length);
    /// Gives all lines the same height.
    Q_INVOKABLE static void spread(QQuickTextDocument *text, qreal lineHeight);
};
