#pragma once
#include "handwriting_model.h"
#include "writing_canvas_controller.h"

/// Recognizes the word on a canvas.
class HandwritingReader : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(HandwritingModelReady *model READ model CONSTANT FINAL)
    Q_PROPERTY(bool reading READ reading NOTIFY readingChanged FINAL)
    Q_PROPERTY(QString expected READ expected WRITE expect NOTIFY expectedChanged FINAL)
public:
    /// The model, which may have to be downloaded first.
    HandwritingModelReady *model() const {
        return AppEngine::of(this).provided<HandwritingModelReady>();
    }
    bool reading() const { return reading_; }
    /// The correct word, if any. Changing it cancels a running recognition.
    QString expected() const { return expected_; }
    void expect(const QString &word);
    Q_INVOKABLE void read(WritingCanvasController *canvas) {
        if (!reading_) recognize(canvas->strokes(), readings_.start()).detach();
    }

signals:
    void readingChanged();
    void expectedChanged();
    /// `text` is empty if nothing was recognized.
    void recognized(const QString &text, bool correct);
    void unreadable();

private:
    Task<> recognize(QList<InkStroke> strokes, Run run);
    void setReading(bool reading);

    LatestOnly readings_;
    QString expected_;
    bool reading_ = false;
};
