#pragma once
#include "data/api/account_api.h"
#include "l10n/app_locale.h"

/// What the server of the demonstration answers, by method and path.
QHash<QByteArray, QByteArray> demoData(const AuthUserResponse &learner, AppLocale language);
