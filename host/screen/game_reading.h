#pragma once
#include "host/text_recognition.h"

/// What was read in the picture of a game.
struct GameReading {
    QList<ReadLine> lines = {};
    QImage picture = {};
    QString text() const {
        QStringList texts;
        for (const ReadLine &line : lines) texts += line.text;
        return texts.join('\n').trimmed();
    }
};

/// Reads the lines that a game shows, also letters with an outline, which nobody could read among the colours behind them.
Task<GameReading> readGame(TextRecognition &reader, QImage picture);
