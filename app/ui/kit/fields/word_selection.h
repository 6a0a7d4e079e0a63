#pragma once
#include <QQuickItem>

class QTextDocument;

/// Selects Japanese words in a TextEdit: double click selects a word, and dragging extends the
/// selection by words. Qt's word boundaries are spaces.
class WordSelection : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *of MEMBER edit_ WRITE setEdit FINAL)
public:
    void setEdit(QQuickItem *edit);

private:
    struct Range {
        int from, to;
    };
    bool eventFilter(QObject *, QEvent *event) override;
    int letterAt(QPointF place) const;
    Range wordAt(QPointF place) const;
    void select(Range letters);

    QQuickItem *edit_ = nullptr;
    const QTextDocument *text_ = nullptr;
    std::optional<int> begin_;    // start of a drag in read-only text
    std::optional<Range> first_;  // the double-clicked word, until the button is released
};
