#pragma once
#include <stdexcept>

// A request or the result of a tool may lack anything. Reading a missing key from a constant
// throws, as conversions do, also in release builds, where it would be undefined behaviour.
#define JSON_ASSERT(condition) \
    ((condition) ? void() : throw std::out_of_range("The JSON lacks what is read."))
#include <nlohmann/json.hpp>
