#include "writing_exam.h"

void WritingExam::grade(WritingCanvasController *canvas, const QString &term) {
    if (!grading_) read(canvas->strokes(), term, readings_.start()).start();
}

void WritingExam::forget() {
    readings_.start();
    setGrading(false);
}

Task<> WritingExam::read(QList<InkStroke> strokes, QString term, Run) {
    setGrading(true);
    HandwritingResult result;
    try {
        result = co_await model()->recognizer.recognize(strokes);
    } catch (const std::exception &) {
        result = HandwritingFailed();
    }
    setGrading(false);
    if (const auto *found = std::get_if<HandwritingCandidates>(&result)) emit graded(found->candidates.value(0), gradesAsCorrect(term, found->candidates));
    else emit failed();
}
