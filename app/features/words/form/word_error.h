#pragma once
#include "data/http/api_failure.h"

/// Whether a word was refused because the learner has it already.
inline bool isDuplicateWordError(std::exception_ptr failure) {
    return answered(failure, 409, "DUPLICATE_WORD");
}
