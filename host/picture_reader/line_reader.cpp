#include "line_reader.h"
#include <QRegularExpression>

LineReader::Engine::Engine(const char *language) {
    [[maybe_unused]] static const bool silent = SetVariable("debug_file", "/dev/null");  // for all engines
    if (Init(nullptr, language, tesseract::OEM_LSTM_ONLY)) throw std::runtime_error("Tesseract lacks the language " + std::string(language));
    SetPageSegMode(tesseract::PSM_SINGLE_LINE);
    SetVariable("tessedit_do_invert", "0");
}

LineReader::Engine &LineReader::engineFor(bool column) {
    std::unique_ptr<Engine> &engine = column ? columns_ : rows_;
    if (!engine) engine = std::make_unique<Engine>(column ? "jpn_vert" : "jpn");
    return *engine;
}

/// Takes out the blanks that Tesseract puts between Japanese letters, and between single digits.
static QString joined(const QString &text) {
    static const QRegularExpression blanks("(?<=[\\x{3000}-\\x{9FFF}!?])\\s+(?=[\\x{3000}-\\x{9FFF}!?])|(?<=\\b[0-9]) (?=[0-9]\\b)");
    return text.normalized(QString::NormalizationForm_KC).simplified().remove(blanks);
}

ReadLine LineReader::read(const QImage &strip, bool column) {
    Engine &engine = engineFor(column);
    engine.SetImage(strip.constBits(), strip.width(), strip.height(), 1, int(strip.bytesPerLine()));
    engine.SetSourceResolution(300);
    const std::unique_ptr<char[]> text(engine.GetUTF8Text());
    return {joined(text.get()), engine.MeanTextConf() / 100.0};
}
