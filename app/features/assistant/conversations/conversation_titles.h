#pragma once
#include "core/json/json.h"
#include "domain/assistant/chat_scope.h"
#include "l10n/app_locale.h"

// Names of conversations.

/// The name without a title, which depends on the kind.
QString defaultTitle(ChatScopeKind kind, AppLocale language);
/// Translates such a name with its number. Returns nothing if it is a real title.
std::optional<QString> translatedDefaultTitle(AppLocale language, const Json &about);
/// Whether the conversation still has its first name, and whether a title was `attempted`.
bool canGenerateTitle(const Json &about, bool attempted);
/// A generated title. The date of a quiz comes first.
QString withQuizDate(const Json &about, const QString &title);
