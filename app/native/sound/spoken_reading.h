#pragma once
#include <QString>

/// Replaces kanji by kana where the voice would not pronounce them as in `reading`. `analysis` is
/// the morphological analysis of Open JTalk.
QString textReadAs(const QString &reading, const QString &text, const QString &analysis);
