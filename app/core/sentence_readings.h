#pragma once
#include <QMap>
#include <QString>

struct SentenceReading {
    QString text, reading;
};

/// Readings that a word only has in its sentence, by position: 3本 さんぼん, 4月1日 ついたち,
/// 8日（木） もく, and in ドアが開く あ for 開. Empty where even the sentence doesn't tell.
QMap<qsizetype, SentenceReading> sentenceReadings(const QString &text);
