#pragma once
#include <QQuickItem>

/// Lets the arrow keys of a scrolling page also reach its texts, so that screen readers say them.
/// Without a screen reader, they only move between the controls.
class ReadingOrder : public QObject {
    Q_OBJECT
    QML_ELEMENT
    QML_SINGLETON
public:
    /// The text or control after or before `item`, or null. Begins at the top if `item` is not in
    /// the `column`.
    Q_INVOKABLE QQuickItem *beside(QQuickItem *column, QQuickItem *item, bool after) const;
};
