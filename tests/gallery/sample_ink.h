#pragma once
#include "writing_canvas_controller.h"
#include <QPainterPath>

/// Simulates the first strokes of 木.
class SampleInk : public QObject {
    Q_OBJECT
    QML_ELEMENT
public:
    Q_INVOKABLE void write(WritingCanvasController *canvas, QPointF middle) {
        const auto trace = [&](QPointF from, QPointF bend, QPointF to) {
            QPainterPath path(middle + from);
            path.quadTo(middle + bend, middle + to);
            for (int i = 0; i <= 40; ++i) {
                const QPointF at = path.pointAtPercent(i / 40.0);
                i ? canvas->extendStroke({at.x(), at.y()}) : canvas->beginStroke({at.x(), at.y()});
            }
        };
        trace({-140, -62}, {0, -70}, {146, -64});
        trace({2, -152}, {-3, 0}, {1, 150});
        trace({-8, -52}, {-50, 46}, {-152, 100});
    }
};
