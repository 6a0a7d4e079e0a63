#pragma once
#include "domain/game_ocr/seen_text.h"
#include "host/ocr_service.h"

/// The result of recognizing an image of a game.
struct OcrResult {
    QString code = "recognized";  // or "no_text", or an error code such as "ocr_timeout"
    QList<OcrLine> lines = {};
    QImage picture = {};

    QString text() const {
        QStringList texts;
        for (const OcrLine &line : lines) texts += line.text;
        return texts.join('\n').trimmed();
    }
    SeenText seen() const;
    /// "ok", "empty", "cancelled", "permission_required" or "error".
    QString status() const;
    bool hasFailed() const { return status() != "ok" && status() != "empty"; }
};

/// The response for the caller. `source` is "screen", or "image" for a file.
QVariantMap toMessage(const OcrResult &result, const QString &source);

/// Encodes an image for a language model.
QByteArray pngOf(const QImage &picture);

/// Recognizes game text. Retries with a filter for outlined letters, which are hard to separate
/// from the background.
Task<OcrResult> readGame(OcrService &reader, QImage picture, std::stop_token stop = {});
Task<OcrResult> readGame(OcrService &reader, QByteArray file, std::stop_token stop = {});
