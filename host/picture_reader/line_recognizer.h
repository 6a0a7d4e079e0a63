#pragma once
#include "picture_reader.h"
#include <tesseract/baseapi.h>

/// Recognizes single lines with Tesseract. Each thread needs its own instance.
class TextLineRecognizer {
public:
    /// `strip` must be horizontal. The characters of a column are rotated with it. Tesseract
    /// detects the text area itself and sometimes finds nothing, unless `allText` is set.
    OcrLine read(
        const QImage &strip, bool column, bool includeUnlikely = false, bool allText = false);

private:
    struct Engine : tesseract::TessBaseAPI {
        explicit Engine(const char *language);
    };
    /// An engine needs many megabytes and a third of a second to start, so each is created on first
    /// use.
    Engine &engineFor(bool column);
    std::unique_ptr<Engine> rows_, columns_;
};
