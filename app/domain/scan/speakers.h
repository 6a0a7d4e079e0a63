#pragma once
#include <QStringList>

/// Blanks out the names in kana of those who speak in a dialogue, which would be taken for words,
/// without moving the rest.
QStringList withoutSpeakers(QStringList lines);
