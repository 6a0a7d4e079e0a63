#pragma once
#include <QString>
#include <stdexcept>

/// A lookup or save failed, with a code such as "invalidText".
struct GameDictionaryFailure : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Converts a failure to an error code.
QString gameCodeOf(std::exception_ptr failure, const char *otherwise);
