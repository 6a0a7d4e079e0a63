#pragma once
#include "picture_reader.h"

/// Corrects kanji that Tesseract doesn't know, and takes for others or leaves out, by their shapes.
/// `strip` is the same text as a row of black letters on white.
OcrLine withSeenKanji(const OcrLine &line, const QImage &strip);
