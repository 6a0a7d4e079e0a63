#pragma once
#include <QString>
#include <optional>

/// The full address of a learner's picture, which the server gives as a path or as an address.
/// Nothing when there is no picture.
std::optional<QString> resolveAvatarUrl(
    const std::optional<QString> &stored, const QString &baseUrl);
