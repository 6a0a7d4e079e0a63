#pragma once
#include "picture_reader.h"
#include <tesseract/baseapi.h>

/// Reads single lines with Tesseract. Each thread needs a reader of its own.
class TextLineRecognizer {
public:
    /// The text runs to the right. A column was turned for that, and so are its letters. Tesseract
    /// looks where in the strip they are, and now and then finds none of them, unless it is told
    /// that all is text.
    OcrLine read(const QImage &strip, bool column, bool guesses = false, bool allText = false);

private:
    struct Engine : tesseract::TessBaseAPI {
        explicit Engine(const char *language);
    };
    /// An engine takes a third of a second to begin, and many megabytes: there is none before its
    /// first line.
    Engine &engineFor(bool column);
    std::unique_ptr<Engine> rows_, columns_;
};
