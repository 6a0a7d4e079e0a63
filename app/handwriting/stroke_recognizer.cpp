#include "stroke_recognizer.h"
#include "core/background.h"
#include "word_reader.h"

StrokeRecognizer::StrokeRecognizer() = default;
StrokeRecognizer::~StrokeRecognizer() = default;

/// Limits the input, since the recognition time grows quickly.
static bool canBeWritten(const QList<InkStroke> &strokes) {
    qsizetype points = 0;
    for (const InkStroke &stroke : strokes) {
        points += stroke.points.size();
        for (const InkPoint &point : stroke.points)
            // also false for NaN
            if (!(std::abs(point.x) <= 1'000'000 && std::abs(point.y) <= 1'000'000)) return false;
    }
    return strokes.size() <= 1000 && points <= 50'000;
}

Task<HandwritingResult> StrokeRecognizer::recognize(QList<InkStroke> strokes) {
    if (!canBeWritten(strokes)) co_return HandwritingFailed();
    strokes.removeIf([](const InkStroke &stroke) { return stroke.points.isEmpty(); });
    if (strokes.isEmpty()) co_return HandwritingCandidates();
    co_return HandwritingCandidates{
        co_await inBackground([this, strokes] { return read(strokes); }, threads_)};
}

QStringList StrokeRecognizer::read(const QList<InkStroke> &strokes) {
    std::call_once(loaded_, [this] {
        reader_ =
            std::make_unique<WordReader>(QCoreApplication::applicationDirPath() + "/handwriting");
    });
    return reader_->read(strokes);
}
