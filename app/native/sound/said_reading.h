#pragma once
#include <QString>

/// The text with kana wherever the voice would read it otherwise than `reading` shows. `analysis`
/// is how Open JTalk takes the text apart.
QString textReadAs(const QString &reading, const QString &text, const QString &analysis);
