#pragma once
#include "l10n/app_locale.h"
#include <optional>

// Grammar texts exist in English, and in part in Korean.

/// Parses "n5", "N5" or "5".
std::optional<int> jlptLevelFromParam(const QString &text);

/// The Korean text if the language is Korean and there is one.
QString grammarLocalized(const QString &text, const QString &textKo, AppLocale language);

/// Like `grammarLocalized`, for titles. Removes a romanization from the English title: 〜てから (te
/// kara) becomes 〜てから.
QString grammarDisplayTitle(const QString &title, const QString &titleKo, AppLocale language);

/// Converts the romaji of a sentence to hiragana. The particles は, へ and を keep their spelling.
QString grammarHiraganaReading(const QString &romaji);
