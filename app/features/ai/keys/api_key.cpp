#include "api_key.h"
#include <algorithm>

QString keyPrefix(AiProvider provider) {
    return provider == AiProvider::openai ? "sk-" : "sk-ant-";
}
QString adminKeyPrefix(AiProvider provider) {
    return keyPrefix(provider) + (provider == AiProvider::openai ? "admin-" : "admin");
}

std::variant<QString, ApiKeyFormatIssue> parseApiKey(AiProvider provider, const QString &typed) {
    const QString key = typed.trimmed(), prefix = keyPrefix(provider);
    const auto parts = [](QChar letter) {
        return letter.isSpace() || letter.category() == QChar::Other_Control;
    };
    const auto printable = [](QChar letter) { return letter > ' ' && letter <= '~'; };
    if (key.isEmpty()) return ApiKeyFormatIssue::empty;
    if (key.size() > 512) return ApiKeyFormatIssue::tooLong;
    if (std::ranges::any_of(key, parts)) return ApiKeyFormatIssue::whitespace;
    if (!key.startsWith(prefix) || key == prefix || !std::ranges::all_of(key, printable))
        return ApiKeyFormatIssue::notAKey;
    if (key.startsWith(adminKeyPrefix(provider))) return ApiKeyFormatIssue::adminKey;
    // OAuth token of another service
    if (key.startsWith("sk-ant-oat")) return ApiKeyFormatIssue::notAKey;
    // don't send keys to the wrong provider
    if (provider == AiProvider::openai && key.startsWith(keyPrefix(AiProvider::claude)))
        return ApiKeyFormatIssue::otherProvider;
    return key;
}

QString maskedKey(AiProvider provider, const QString &key) {
    const QString prefix = keyPrefix(provider);
    return prefix + "…" + key.mid(std::max(key.size() - 4, prefix.size()));
}
