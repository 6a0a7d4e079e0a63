#pragma once
#include <QQuickPaintedItem>
#include <QQuickTextDocument>
#include <QTextObjectInterface>

/// Displays Japanese text in a text field, underlines kanji with dots, and signals clicks on them.
class KanjiMarks : public QQuickPaintedItem, public QTextObjectInterface {
    Q_OBJECT
    Q_INTERFACES(QTextObjectInterface)
    QML_ELEMENT
    Q_PROPERTY(QQuickTextDocument *document MEMBER document_ REQUIRED FINAL)
    Q_PROPERTY(QString text MEMBER text_ NOTIFY textChanged FINAL)
    Q_PROPERTY(qreal lineHeight MEMBER lineHeight_ NOTIFY textChanged FINAL)
    Q_PROPERTY(QString placeholder MEMBER placeholder_ NOTIFY textChanged FINAL)
    Q_PROPERTY(QQmlComponent *gap MEMBER gap_ NOTIFY textChanged FINAL)
    Q_PROPERTY(QColor color MEMBER color_ NOTIFY looksChanged FINAL)
    Q_PROPERTY(QColor litColor MEMBER litColor_ NOTIFY looksChanged FINAL)
    Q_PROPERTY(QString reached READ reached NOTIFY looksChanged FINAL)
    Q_PROPERTY(QRectF reachedAt READ reachedAt NOTIFY looksChanged FINAL)
public:
    KanjiMarks();
    /// The kanji with the keyboard focus, and its rectangle.
    QString reached() const {
        return hasActiveFocus() && reached_ >= 0 ? QString(marks_[reached_].kanji) : QString();
    }
    QRectF reachedAt() const {
        return hasActiveFocus() && reached_ >= 0 ? marks_[reached_].box : QRectF();
    }

    /// Opens the kanji with the focus, otherwise the first one.
    Q_INVOKABLE void open();

    void paint(QPainter *painter) override;

signals:
    void textChanged();
    void looksChanged();
    /// A kanji was clicked at `x`. `top` and `bottom` are those of its line.
    void chosen(const QString &kanji, qreal x, qreal top, qreal bottom);

protected:
    void componentComplete() override;
    void geometryChange(const QRectF &now, const QRectF &before) override;
    void updatePolish() override;
    void hoverEnterEvent(QHoverEvent *event) override { light(kanjiAt(event->position())); }
    void hoverMoveEvent(QHoverEvent *event) override { light(kanjiAt(event->position())); }
    void hoverLeaveEvent(QHoverEvent *) override { light(-1); }
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void mouseUngrabEvent() override { pressed_ = -1; }
    void focusInEvent(QFocusEvent *event) override;
    void focusOutEvent(QFocusEvent *) override { emit looksChanged(); }
    void keyPressEvent(QKeyEvent *event) override;
    QSizeF intrinsicSize(QTextDocument *document, int, const QTextFormat &gap) override;
    void drawObject(
        QPainter *, const QRectF &, QTextDocument *, int, const QTextFormat &) override {}

private:
    struct Mark {
        QChar kanji;
        QRectF box;
        qreal baseline;
    };
    void write();
    void makeGaps(qsizetype number);
    void relayout(qreal width);
    QQuickItem *gapAt(int position) const;
    void measure(const QTextBlock &block);
    int kanjiAt(QPointF point) const;
    void light(int mark);
    void reach(int mark);
    void choose(int mark, qreal x) {
        emit chosen(marks_[mark].kanji, x, marks_[mark].box.top(), marks_[mark].box.bottom());
    }

    QQuickTextDocument *document_ = nullptr;
    QString text_, placeholder_;
    qreal lineHeight_ = 0;
    QQmlComponent *gap_ = nullptr;
    std::vector<std::unique_ptr<QQuickItem>> gaps_;  // one per placeholder
    QColor color_, litColor_;
    QList<Mark> marks_;
    int lit_ = -1, pressed_ = -1, reached_ = -1;
};
