#pragma once
#include "handwriting_model.h"
#include "writing_canvas_controller.h"

/// Reads the word that was written on a canvas.
class HandwritingReader : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(HandwritingModelReady *model READ model CONSTANT FINAL)
    Q_PROPERTY(bool reading READ reading NOTIFY readingChanged FINAL)
public:
    /// What it reads with. It may have to be fetched first.
    HandwritingModelReady *model() const { return AppEngine::of(this).provided<HandwritingModelReady>(); }
    bool reading() const { return reading_; }
    Q_INVOKABLE void read(WritingCanvasController *canvas) { if (!reading_ && !canvas->isEmpty()) recognize(canvas->strokes()).start(); }

signals:
    void readingChanged();
    void recognized(const QString &text);
    void unreadable();

private:
    Task<> recognize(QList<InkStroke> strokes) {
        setReading(true);
        const auto result = co_await model()->recognizer.recognize(strokes);
        setReading(false);
        const auto *read = std::get_if<HandwritingCandidates>(&result);
        if (read && !read->candidates.isEmpty()) emit recognized(read->candidates.first());
        else emit unreadable();
    }
    void setReading(bool reading) {
        reading_ = reading;
        emit readingChanged();
    }

    bool reading_ = false;
};
