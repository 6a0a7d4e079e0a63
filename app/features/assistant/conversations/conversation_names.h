#pragma once
#include "core/json/json.h"
#include "domain/assistant/chat_scope.h"
#include "l10n/app_locale.h"

// What a conversation is called, told by what the store keeps about it.

/// Until somebody or a model gives it a title, it is called by its kind.
QString firstNameOf(ChatScopeKind kind, AppLocale language);
/// Such a name in another language, with its number. Nothing for a title.
std::optional<QString> plainNameIn(AppLocale language, const Json &about);
/// Whether it still has its first name, and a model has, or hasn't yet, `attempted` a title.
bool mayBeTitled(const Json &about, bool attempted);
/// The title of a model. The date of a quiz stays in front.
QString withDate(const Json &about, const QString &title);
