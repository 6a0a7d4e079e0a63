#pragma once
#include <QQuickPaintedItem>
#include <QVariantAnimation>

/// Base of the charts. Animates changes of the values for `duration` milliseconds.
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
    QList<qreal> shown_;  // interpolated values
    QList<QColor> colors_;

private:
    QList<qreal> values_;
    QVariantAnimation move_;
    int duration_ = 0;
};

/// Stacked bar chart. Each day has as many values as there are colours, from bottom to top,
/// relative to the height.
class StackedBars : public Chart {
    Q_OBJECT
    QML_ELEMENT
public:
    void paint(QPainter *painter) override;
};

/// Line chart with values from 0 to 1, dots and a filled area. The second colour is that of the
/// background.
class TrendLine : public Chart {
    Q_OBJECT
    QML_ELEMENT
    // space above and below, for the dots
    Q_PROPERTY(qreal margin MEMBER margin_ NOTIFY changed FINAL)
public:
    void paint(QPainter *painter) override;

private:
    qreal margin_ = 6;
};

/// Donut chart, starting at the top.
class RingChart : public Chart {
    Q_OBJECT
    QML_ELEMENT
public:
    void paint(QPainter *painter) override;
};
