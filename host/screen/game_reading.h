#pragma once
#include "host/ocr_service.h"

/// What was read in the picture of a game, or why nothing was.
struct GameReading {
    QString code = "recognized";  // or "no_text", or what came between, such as "ocr_timeout"
    QList<OcrLine> lines = {};
    QImage picture = {};

    QString text() const {
        QStringList texts;
        for (const OcrLine &line : lines) texts += line.text;
        return texts.join('\n').trimmed();
    }
    /// "ok", "empty", "cancelled", "permission_required" or "error".
    QString status() const;
    bool hasFailed() const { return status() != "ok" && status() != "empty"; }
};

/// What is told to whoever asked for it. The source is "screen", or "image" for a picture of the
/// learner's.
QVariantMap toMessage(const GameReading &reading, const QString &source);

/// The file of a picture, as an assistant takes it.
QByteArray pngOf(const QImage &picture);

/// Reads the lines that a game shows, also letters with an outline, which nobody could read among
/// the colours behind them.
Task<GameReading> readGame(OcrService &reader, QImage picture, std::stop_token stop = {});
Task<GameReading> readGame(OcrService &reader, QByteArray file, std::stop_token stop = {});
