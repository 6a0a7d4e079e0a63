#pragma once
#include "features/ai/ai_models.h"
#include <variant>

/// Why the input can't be an API key.
enum class ApiKeyFormatIssue { empty, whitespace, tooLong, notAKey, adminKey, otherProvider };

/// Prefixes of normal keys, and of admin keys, which are never stored.
QString keyPrefix(AiProvider provider);
QString adminKeyPrefix(AiProvider provider);

/// Returns the trimmed key, or why it is invalid.
std::variant<QString, ApiKeyFormatIssue> parseApiKey(AiProvider provider, const QString &typed);
/// A masked key such as "sk-ant-…1234".
QString maskedKey(AiProvider provider, const QString &key);
