#pragma once
#include <QQuickItem>

class QTextDocument;

/// Selects Japanese words in a TextEdit: a double click takes the one under it, and who draws on
/// from there takes whole words. Qt takes for a word whatever stands between two spaces.
class WordSelection : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *of MEMBER edit_ WRITE setEdit FINAL)
public:
    void setEdit(QQuickItem *edit);

private:
    struct Stretch {
        int from, to;
    };
    bool eventFilter(QObject *, QEvent *event) override;
    int letterAt(QPointF place) const;
    Stretch wordAt(QPointF place) const;
    void select(Stretch letters);

    QQuickItem *edit_ = nullptr;
    const QTextDocument *text_ = nullptr;
    std::optional<int> begin_;      // where the button went down in a text that is only read
    std::optional<Stretch> first_;  // the word of the double click, until the button is released
};
