#pragma once
#include "data/http/api_failure.h"

class Texts;

/// What the learner reads when the server did not save a wordbook: that the name is in use, or else
/// `otherwise`.
QString wordbookErrorMessage(
    const Texts &texts, std::exception_ptr failure, const QString &otherwise);
/// Somebody deleted the wordbook, perhaps on another device.
inline bool isWordbookGoneError(std::exception_ptr failure) { return answered(failure, 404); }
