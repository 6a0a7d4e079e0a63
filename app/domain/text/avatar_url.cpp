/*
 * Joins a stored path to the base URL with exactly one slash, but returns full URLs as they are.
 */
#include "avatar_url.h"

std::optional<QString> resolveAvatarUrl(
    const std::optional<QString> &stored, const QString &baseUrl) {
    if (!stored || stored->isEmpty()) return std::nullopt;
    if (stored->startsWith("http://") || stored->startsWith("https://")) return stored;
    QString base = baseUrl, path = *stored;
    while (base.endsWith('/')) base.chop(1);
    while (path.startsWith('/')) path.remove(0, 1);
    return base + '/' + path;
}
