#pragma once
#include "handwriting/handwriting_recognizer.h"
#include <QThreadPool>
#include <mutex>

class WordReader;

/// Recognizes handwriting locally, in a thread pool. A new request doesn't wait for the previous
/// ones.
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
    std::unique_ptr<WordReader> reader_;  // loaded by the first request
    // last: waits for the threads before the other members are destroyed
    QThreadPool threads_;
};
