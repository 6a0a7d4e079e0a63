#pragma once
#include <QImage>
#include <functional>

struct OcrLine {
    QString text;
    double confidence = 0;    // from 0 to 1
    QRectF box = {};          // position in the image
    bool column = false;      // vertical text
    QStringList others = {};  // alternative texts, the likeliest first
    double leastSure = 1;     // lowest confidence of a character
    QString unclear = {};     // characters that may be misread
    bool goesOn = false;      // the next row of the same text
    bool isRest = false;      // of a row with an emoji before it
    bool isUnread = false;    // found, but there was no time to read it

    /// Whether none of the characters is likely to be hallucinated.
    bool isSure() const { return leastSure >= 0.96; }
};

/// Normalizes full-width and half-width characters. Keeps an ellipsis as one character.
inline QString plainLetters(const QString &text) {
    return text.normalized(QString::NormalizationForm_KC).replace("...", "…");
}

/// The Japanese models of Tesseract, which are separate packages, aren't installed.
struct JapaneseUnavailable : std::runtime_error {
    using std::runtime_error::runtime_error;
};

enum class OcrMode {
    Japanese,
    WithMeanings,  // also reads the meanings beside Japanese words
    Alternatives,  // includes lines with a low confidence and alternative texts, but takes longer
};

/// Recognizes Japanese text in images. A library of its own, since its models take half a second to
/// load, and hundreds of megabytes.
class OcrEngine {
public:
    virtual ~OcrEngine() = default;
    /// Loads what it needs for rows.
    virtual void prepare() = 0;
    /// Returns the lines in reading order. Once `isOver` returns true, it returns those that it
    /// has, and `WithMeanings` those behind them that are unread.
    virtual QList<OcrLine> read(
        const QImage &picture, const std::function<bool()> &isOver = [] { return false; },
        OcrMode mode = OcrMode::Japanese) = 0;
};
