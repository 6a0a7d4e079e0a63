#pragma once
#include <QSet>
#include <QStringList>

/// Those who speak in a dialogue. Nobody in a list.
QSet<QString> speakersIn(const QStringList &lines);

/// Blanks out the names in kana of those who speak in a dialogue, which would be taken for words,
/// without moving the rest.
QStringList withoutSpeakers(QStringList lines);
