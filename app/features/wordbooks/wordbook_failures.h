#pragma once
#include "data/http/api_failure.h"

class Texts;

/// The error message after saving a wordbook: that the name is in use, or `otherwise`.
QString wordbookErrorMessage(
    const Texts &texts, std::exception_ptr failure, const QString &otherwise);
/// Whether the wordbook was deleted, possibly by another device.
inline bool isWordbookGoneError(std::exception_ptr failure) { return answered(failure, 404); }
