#pragma once
#include "data/http/api_failure.h"

class Texts;

/// The error message after saving a wordbook: that the name is in use, or `otherwise`.
QString wordbookErrorMessage(
    const Texts &texts, std::exception_ptr failure, const QString &otherwise);
