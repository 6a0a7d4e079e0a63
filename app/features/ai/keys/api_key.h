#pragma once
#include "ai_models.h"
#include <variant>

/// Why a typed text can't be a key.
enum class ApiKeyFormatIssue { empty, whitespace, tooLong, notAKey, adminKey, otherProvider };

/// How the keys of a provider begin, and those that manage a whole organisation: they are never
/// kept.
QString keyPrefix(AiProvider provider);
QString adminKeyPrefix(AiProvider provider);

/// The key that was typed, without the white space around it, or what is wrong with it.
std::variant<QString, ApiKeyFormatIssue> parseApiKey(AiProvider provider, const QString &typed);
/// What may be shown of a key, as "sk-ant-…1234".
QString maskedKey(AiProvider provider, const QString &key);
