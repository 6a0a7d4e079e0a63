#include "handwriting_reader.h"

void HandwritingReader::expect(const QString &word) {
    if (word == expected_) return;
    expected_ = word;
    readings_.cancel();
    setReading(false);
    emit expectedChanged();
}

Task<> HandwritingReader::recognize(QList<InkStroke> strokes, Run) {
    setReading(true);
    HandwritingResult result;
    try {
        result = co_await model()->recognizer.recognize(strokes);
    } catch (const std::exception &) { result = HandwritingFailed(); }
    setReading(false);
    if (const auto *read = std::get_if<HandwritingCandidates>(&result))
        emit recognized(read->candidates.value(0), gradesAsCorrect(expected_, read->candidates));
    else emit unreadable();
}

void HandwritingReader::setReading(bool reading) {
    reading_ = reading;
    emit readingChanged();
}
