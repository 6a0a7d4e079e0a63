#include "blurred_text.h"
#include "blurred_shape.h"
#include <QPainter>
#include <QQuickWindow>

void BlurredText::paint(QPainter *painter) {
    const qreal scale = window()->effectiveDevicePixelRatio();
    QImage shape((size() * scale).toSize(), QImage::Format_Grayscale8);
    shape.setDevicePixelRatio(scale);
    shape.fill(Qt::black);
    QPainter writer(&shape);
    writer.setFont(font_);
    writer.setPen(Qt::white);
    QTextOption wrapping;
    wrapping.setWrapMode(QTextOption::WrapAtWordBoundaryOrAnywhere);
    writer.drawText(
        boundingRect().marginsRemoved(QMarginsF(margin(), margin(), margin(), margin())), text_,
        wrapping);
    writer.end();

    QImage veiled = blurred(shape, int(margin() * scale), color_);
    veiled.setDevicePixelRatio(scale);
    painter->drawImage(QPointF(), veiled);
}
