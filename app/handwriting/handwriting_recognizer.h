#pragma once
#include "core/task.h"
#include <variant>

/// A pen position in canvas coordinates, with its time in milliseconds.
struct InkPoint {
    double x = 0, y = 0;
    qint64 t = 0;
    bool operator==(const InkPoint &) const = default;
};

/// The points between pen down and pen up.
struct InkStroke {
    QList<InkPoint> points;
    bool operator==(const InkStroke &) const = default;
};

/// At most five texts, the most likely first.
struct HandwritingCandidates {
    QStringList candidates;
};
struct HandwritingFailed {};
struct HandwritingUnsupported {};
using HandwritingResult =
    std::variant<HandwritingCandidates, HandwritingFailed, HandwritingUnsupported>;

/// Only the most likely text counts as the answer.
inline bool gradesAsCorrect(const QString &expected, const QStringList &candidates) {
    return !candidates.isEmpty() && candidates.first().trimmed() == expected.trimmed();
}

/// Recognizes Japanese handwriting.
class HandwritingRecognizer : public QObject {
public:
    /// Whether recognition works without a download.
    virtual Task<bool> isModelReady() = 0;
    /// Returns whether recognition works now.
    virtual Task<bool> downloadModel() = 0;
    virtual Task<HandwritingResult> recognize(QList<InkStroke> strokes) = 0;
};
