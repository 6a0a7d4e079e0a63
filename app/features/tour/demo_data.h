#pragma once
#include "data/api/account_api.h"
#include "l10n/app_locale.h"

/// Responses of the `DemoServer`, by method and path.
QHash<QByteArray, QByteArray> demoData(const AuthUserResponse &learner, AppLocale language);
