#pragma once
#include <QQuickPaintedItem>

/// Blurred text that is rendered on the CPU. Extends `margin` beyond the text on each side.
class BlurredText : public QQuickPaintedItem {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QString text MEMBER text_ NOTIFY changed FINAL)
    Q_PROPERTY(QFont font MEMBER font_ NOTIFY changed FINAL)
    Q_PROPERTY(QColor color MEMBER color_ NOTIFY changed FINAL)
    Q_PROPERTY(int margin READ margin NOTIFY changed FINAL)
public:
    BlurredText() {
        connect(this, &BlurredText::changed, this, [this] { update(); });
    }
    /// Grows with the text, so that it never becomes readable.
    int margin() const { return qRound(font_.pixelSize() * 0.43); }
    void paint(QPainter *painter) override;

signals:
    void changed();

private:
    QString text_;
    QFont font_;
    QColor color_;
};
