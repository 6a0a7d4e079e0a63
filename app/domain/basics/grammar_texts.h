#pragma once
#include "l10n/app_locale.h"
#include <optional>

// Grammar comes in English, with Korean texts where somebody has written them.

/// The level that a location names, as in n5, N5 or 5.
std::optional<int> jlptLevelFromParam(const QString &text);

/// The Korean text for those who read Korean, if there is one.
QString grammarLocalized(const QString &text, const QString &textKo, AppLocale language);

/// The same for a title. The English one loses what only repeats it in Latin letters: 〜てから (te
/// kara) is shown as 〜てから.
QString grammarDisplayTitle(const QString &title, const QString &titleKo, AppLocale language);

/// How a sentence is read, in hiragana. The particles は, へ and を are written as such, not as
/// they sound.
QString grammarHiraganaReading(const QString &romaji);
