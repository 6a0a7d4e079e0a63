#pragma once
#include "handwriting/handwriting_recognizer.h"
#include <QtQml/qqmlregistration.h>

/// The strokes on a canvas. It belongs to the view that shows the canvas.
class WritingCanvasController : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool isEmpty READ isEmpty NOTIFY changed FINAL)
public:
    WritingCanvasController() {
        connect(this, &WritingCanvasController::extended, this, &WritingCanvasController::changed);
        connect(this, &WritingCanvasController::shortened, this, &WritingCanvasController::changed);
    }
    const QList<InkStroke> &strokes() const { return strokes_; }
    bool isEmpty() const { return strokes_.isEmpty(); }

    void beginStroke(InkPoint point) {
        strokes_.append({{point}});
        emit extended();
    }
    /// Nothing happens when the stroke was undone while the pen was still down.
    void extendStroke(InkPoint point) {
        if (isEmpty()) return;
        strokes_.last().points.append(point);
        emit extended();
    }
    Q_INVOKABLE void undo() {
        if (isEmpty()) return;
        strokes_.removeLast();
        emit shortened();
    }
    Q_INVOKABLE void clear() {
        if (isEmpty()) return;
        strokes_.clear();
        emit shortened();
    }

signals:
    void changed();
    /// There is one more point at the end of the last stroke.
    void extended();
    /// Strokes were taken away.
    void shortened();

private:
    QList<InkStroke> strokes_;
};
