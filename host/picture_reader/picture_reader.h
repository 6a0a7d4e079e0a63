#pragma once
#include <QImage>
#include <functional>

struct OcrLine {
    QString text;
    double confidence = 0;    // from 0 to 1
    QRectF box = {};          // where it stands in the picture
    bool column = false;      // read downwards
    QStringList others = {};  // what it may say instead, the likeliest first
    double leastSure = 1;     // the confidence of its least sure letter

    /// Whether no letter of it may be made up.
    bool isSure() const { return leastSure >= 0.96; }
};

/// The letters of a text in one form, however wide they were written. Dots stay as few as they are:
/// "……" are two.
inline QString plainLetters(const QString &text) {
    return text.normalized(QString::NormalizationForm_KC).replace("...", "…");
}

/// Tesseract has no Japanese data, which comes in packages of its own.
struct JapaneseUnavailable : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Recognizes Japanese text in images. It is in a library of its own because its models take half a
/// second to load, and hundreds of megabytes.
class OcrEngine {
public:
    virtual ~OcrEngine() = default;
    /// Returns the lines in reading order. Stops when `isOver` returns true, without the remaining
    /// ones. `includeUnlikely` adds what hardly looks like text and the alternatives for each line,
    /// which takes longer.
    virtual QList<OcrLine> read(const QImage &picture, const std::function<bool()> &isOver = {},
        bool includeUnlikely = false) = 0;
};
