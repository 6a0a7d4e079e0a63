#pragma once
#include <QString>
#include <optional>

/// The full URL of an avatar, which the server returns as a path or URL. Empty if there is none.
std::optional<QString> resolveAvatarUrl(
    const std::optional<QString> &stored, const QString &baseUrl);
