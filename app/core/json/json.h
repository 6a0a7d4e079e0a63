#pragma once
#include <QByteArray>
#include <nlohmann/json.hpp>

/// Keeps the order of keys, 2.0 apart from 2, and exact integers.
using Json = nlohmann::ordered_json;
extern template class nlohmann::basic_json<nlohmann::ordered_map>;  // json.cpp compiles it for all

/// JSON that is not what was expected. What a learner wrote is never part of the message.
struct JsonError : std::exception {
    explicit JsonError(std::string reason) : reason(std::move(reason)) {}
    const char *what() const noexcept override { return reason.c_str(); }
    std::string reason;
};
// a value is missing or of another kind
struct JsonTypeError : JsonError {
    using JsonError::JsonError;
};
struct JsonNullError : JsonError {
    using JsonError::JsonError;
};  // there is no JSON at all
// text or a number that says nothing
struct JsonFormatError : JsonError {
    using JsonError::JsonError;
};
/// A value that has no JSON form.
struct NotEncodable : std::logic_error {
    using std::logic_error::logic_error;
};

/// Reads JSON text. Halves of characters become replacement characters.
Json parseJson(const QByteArray &text);
/// What stands under a key. Null when that is nothing, or when this is no object at all.
const Json &entryOf(const Json &json, const std::string &key);
/// The same value always gives the same text.
QByteArray jsonText(const Json &json);
