#pragma once
#include "korean_text.h"
#include <tesseract/baseapi.h>

/// Recognizes single lines with Tesseract. Each thread needs its own instance.
class TextLineRecognizer {
public:
    /// Loads the model for rows, which is otherwise loaded for the first one.
    void prepare() { engineFor(false); }
    /// `strip` must be horizontal. The characters of a column are rotated with it. Tesseract
    /// detects the text area itself and sometimes finds nothing, unless `allText` is set.
    OcrLine read(
        const QImage &strip, bool column, bool includeUnlikely = false, bool allText = false);
    /// What the strips of a line were read as, since this was called before.
    QStringList takeAttempts() { return std::exchange(attempts_, {}); }
    /// Whether there is time to look for letters that were read beside others, as in a few lines.
    bool isThorough = false;
    KoreanText readKorean(const QImage &strip);
    /// The confidence is that of the least legible word.
    OcrLine readEnglish(const QImage &strip);

private:
    struct Engine : tesseract::TessBaseAPI {
        explicit Engine(const char *language);
        QString read(const QImage &strip, tesseract::PageSegMode mode);
    };
    /// An engine needs many megabytes and a third of a second to start, so each is created on first
    /// use.
    Engine &engineFor(bool column);
    std::unique_ptr<Engine> rows_, columns_;
    QStringList attempts_;

    /// For a language of meanings. Who learns in another one can do without.
    struct OptionalEngine {
        const char *language;
        std::unique_ptr<Engine> engine = {};
        bool isMissing = false;
        /// Null if the language isn't installed.
        Engine *get();
    };
    OptionalEngine korean_{"kor"}, english_{"eng"};
};
