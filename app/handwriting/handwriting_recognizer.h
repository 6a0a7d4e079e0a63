#pragma once
#include "core/task.h"
#include <variant>

/// Where the pen was, in the canvas's own coordinates, and when, in milliseconds.
struct InkPoint {
    double x = 0, y = 0;
    qint64 t = 0;
    bool operator==(const InkPoint &) const = default;
};

/// What was written without lifting the pen.
struct InkStroke {
    QList<InkPoint> points;
    bool operator==(const InkStroke &) const = default;
};

/// What the writing may say: at most five texts, the likeliest first.
struct HandwritingCandidates {
    QStringList candidates;
};
struct HandwritingFailed {};
struct HandwritingUnsupported {};
using HandwritingResult =
    std::variant<HandwritingCandidates, HandwritingFailed, HandwritingUnsupported>;

/// A written answer counts by what it most likely says.
inline bool gradesAsCorrect(const QString &expected, const QStringList &candidates) {
    return !candidates.isEmpty() && candidates.first().trimmed() == expected.trimmed();
}

/// Reads Japanese handwriting.
class HandwritingRecognizer : public QObject {
public:
    /// Whether it can read without a download.
    virtual Task<bool> isModelReady() = 0;
    /// True when it can read afterwards.
    virtual Task<bool> downloadModel() = 0;
    virtual Task<HandwritingResult> recognize(QList<InkStroke> strokes) = 0;
};
