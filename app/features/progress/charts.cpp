#include "charts.h"
#include <QPainter>
#include <QPainterPath>
#include <numbers>
#include <numeric>

Chart::Chart() {
    connect(this, &Chart::changed, this, [this] { update(); });
    move_.setStartValue(0.);
    move_.setEndValue(1.);
}

void Chart::setValues(const QList<qreal> &values) {
    if (values == values_) return;
    const auto before = std::exchange(shown_, values);
    values_ = values;
    move_.stop();
    move_.disconnect(this);
    if (before.size() == values.size() && duration_ > 0) {
        connect(
            &move_, &QVariantAnimation::valueChanged, this, [this, before](const QVariant &way) {
                for (qsizetype i = 0; i < shown_.size(); ++i)
                    shown_[i] = std::lerp(before[i], values_[i], way.toReal());
                update();
            });
        move_.setDuration(duration_);
        move_.start();
    }
    emit changed();
}

/// Rounded at the top.
static QPainterPath barShape(const QRectF &bar) {
    const qreal corner = std::min({bar.width() / 2, 3.0, bar.height()});
    QPainterPath shape(bar.bottomLeft());
    shape.lineTo(bar.left(), bar.top() + corner);
    shape.quadTo(bar.topLeft(), {bar.left() + corner, bar.top()});
    shape.lineTo(bar.right() - corner, bar.top());
    shape.quadTo(bar.topRight(), {bar.right(), bar.top() + corner});
    shape.lineTo(bar.bottomRight());
    return shape;
}

void StackedBars::paint(QPainter *painter) {
    const qsizetype parts = colors_.size();
    if (!parts || shown_.size() < parts) return;
    const qreal pitch = width() * qreal(parts) / qreal(shown_.size()),
                thickness = std::min(32., std::round(pitch * 0.6));
    painter->setRenderHint(QPainter::Antialiasing);
    for (qsizetype first = 0; first + parts <= shown_.size(); first += parts) {
        const qreal all = std::accumulate(&shown_[first], &shown_[first] + parts, 0.),
                    x = std::round(pitch * (qreal(first / parts) + 0.5) - thickness / 2);
        if (all <= 0) continue;
        const qreal top = std::min(height() - 2, std::round(height() * (1 - all)));
        painter->setClipPath(barShape({x, top, thickness, height() - top}));
        qsizetype head = parts - 1;
        while (shown_[first + head] <= 0) --head;
        qreal sum = 0;
        for (qsizetype part = 0; part <= head; ++part) {
            // one pixel between the parts
            const qreal from = sum > 0 ? std::round(height() * (1 - sum)) - 1 : height();
            sum += shown_[first + part];
            const qreal to = part == head ? top : std::round(height() * (1 - sum));
            if (to < from) painter->fillRect(QRectF(x, to, thickness, from - to), colors_[part]);
        }
    }
}

void TrendLine::paint(QPainter *painter) {
    if (shown_.isEmpty() || colors_.size() < 2) return;
    const qreal pitch = width() / qreal(shown_.size()), floor = height() - margin_;
    QPolygonF line;
    for (const qreal value : shown_)
        line += QPointF(pitch * (qreal(line.size()) + 0.5), floor - (floor - margin_) * value);
    QColor tint = colors_[0];
    tint.setAlphaF(0.12f);
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(Qt::NoPen);
    painter->setBrush(tint);
    painter->drawPolygon(
        line + QPolygonF{QPointF(line.last().x(), floor), QPointF(line.first().x(), floor)});
    painter->setBrush(Qt::NoBrush);
    painter->setPen(QPen(colors_[0], 2, Qt::SolidLine, Qt::RoundCap, Qt::RoundJoin));
    painter->drawPolyline(line);
    painter->setPen(QPen(colors_[1], 1.5));
    painter->setBrush(colors_[0]);
    const qreal dot = pitch > 40 ? 5 : 3.75;
    for (const QPointF &point : line) painter->drawEllipse(point, dot, dot);
}

void RingChart::paint(QPainter *painter) {
    const qreal all = std::accumulate(shown_.begin(), shown_.end(), 0.), thickness = 18;
    if (all <= 0) return;
    const QRectF ring =
        boundingRect().adjusted(thickness / 2, thickness / 2, -thickness / 2, -thickness / 2);
    const bool whole = std::ranges::count_if(shown_, [](qreal value) { return value > 0; }) == 1;
    // a gap of 2.5 pixels
    const qreal gap = whole ? 0 : 360 * 2.5 / (std::numbers::pi * ring.width());
    painter->setRenderHint(QPainter::Antialiasing);
    qreal at = 90;
    for (qsizetype i = 0; i < std::min(shown_.size(), colors_.size()); ++i) {
        const qreal span = 360 * shown_[i] / all;
        if (span <= 0) continue;
        painter->setPen(QPen(colors_[i], thickness, Qt::SolidLine, Qt::FlatCap));
        painter->drawArc(ring, int((at - gap / 2) * 16), -int(std::max(1., span - gap) * 16));
        at -= span;
    }
}
