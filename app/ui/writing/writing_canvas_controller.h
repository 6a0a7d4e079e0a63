#pragma once
#include "handwriting/handwriting_recognizer.h"
#include <QtQml/qqmlregistration.h>

/// The strokes on a canvas.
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
    /// Ignored if the stroke was undone before the pen was lifted.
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
    /// A point was added to the last stroke.
    void extended();
    /// Strokes were removed.
    void shortened();

private:
    QList<InkStroke> strokes_;
};
