#pragma once
#include "data/http/api_failure.h"

/// Whether the learner already has the word.
inline bool isDuplicateWordError(std::exception_ptr failure) {
    return answered(failure, 409, "DUPLICATE_WORD");
}
