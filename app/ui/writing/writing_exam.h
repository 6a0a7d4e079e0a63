#pragma once
#include "handwriting_model.h"
#include "writing_canvas_controller.h"

/// Reads what was written, and tells whether it is the word that was asked for.
class WritingExam : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(bool grading READ grading NOTIFY changed FINAL)
    Q_PROPERTY(HandwritingModelReady *model READ model CONSTANT FINAL)
public:
    bool grading() const { return grading_; }
    HandwritingModelReady *model() const { return AppEngine::of(this).provided<HandwritingModelReady>(); }
    Q_INVOKABLE void grade(WritingCanvasController *canvas, const QString &term);
    /// Another word is asked for: no verdict on the last one is given any more.
    Q_INVOKABLE void forget();

signals:
    void changed();
    /// `recognized` is empty when nothing was.
    void graded(const QString &recognized, bool correct);
    void failed();

private:
    Task<> read(QList<InkStroke> strokes, QString term, Run run);
    void setGrading(bool grading) { grading_ = grading; emit changed(); }
    Latest readings_;
    bool grading_ = false;
};
