#pragma once
#include "handwriting/handwriting_recognizer.h"
#include <QThreadPool>
#include <mutex>

class WordReader;

/// Reads handwriting on this machine. Requests run side by side: a new one does not wait for the
/// old.
class StrokeRecognizer : public HandwritingRecognizer {
public:
    StrokeRecognizer();
    ~StrokeRecognizer() override;
    Task<bool> isModelReady() override { co_return true; }
    Task<bool> downloadModel() override { co_return true; }
    Task<HandwritingResult> recognize(QList<InkStroke> strokes) override;

private:
    QStringList read(const QList<InkStroke> &strokes);
    std::once_flag loaded_;
    std::unique_ptr<WordReader> reader_;  // from the first request on
    QThreadPool threads_;                 // last: they end before what they use
};
