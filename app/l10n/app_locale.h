#pragma once
#include <QString>

/// A language of the interface.
enum class AppLocale { ko, en };

inline QString languageCode(AppLocale locale) { return locale == AppLocale::en ? "en" : "ko"; }
