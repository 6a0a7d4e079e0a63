#pragma once
#include <QQuickPaintedItem>
#include <QVariantAnimation>

/// Figures as a picture. When they change, the picture follows in `duration` milliseconds.
class Chart : public QQuickPaintedItem {
    Q_OBJECT
    QML_ELEMENT
    QML_UNCREATABLE("")
    Q_PROPERTY(QList<qreal> values READ values WRITE setValues NOTIFY changed FINAL)
    Q_PROPERTY(QList<QColor> colors MEMBER colors_ NOTIFY changed FINAL)
    Q_PROPERTY(int duration MEMBER duration_ NOTIFY changed FINAL)
public:
    Chart();
    const QList<qreal> &values() const { return values_; }
    void setValues(const QList<qreal> &values);

signals:
    void changed();

protected:
    QList<qreal> shown_;  // on the way from the old values to the new ones
    QList<QColor> colors_;

private:
    QList<qreal> values_;
    QVariantAnimation move_;
    int duration_ = 0;
};

/// A bar for each day, in as many parts as there are colours. The values tell the parts one after
/// the other, lowest first, in shares of the height.
class StackedBars : public Chart {
    Q_OBJECT
    QML_ELEMENT
public:
    void paint(QPainter *painter) override;
};

/// A dot for each day, from 0 to 1, joined by a line over a tinted area. The second colour is that
/// of the ground.
class TrendLine : public Chart {
    Q_OBJECT
    QML_ELEMENT
    // above 1 and below 0, for whole dots
    Q_PROPERTY(qreal margin MEMBER margin_ NOTIFY changed FINAL)
public:
    void paint(QPainter *painter) override;

private:
    qreal margin_ = 6;
};

/// The values as parts of a ring, which begins at the top.
class RingChart : public Chart {
    Q_OBJECT
    QML_ELEMENT
public:
    void paint(QPainter *painter) override;
};
