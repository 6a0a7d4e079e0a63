#pragma once
#include <QString>
#include <nlohmann/json.hpp>

/// Preserves the order of keys and 64-bit integers, and distinguishes 2.0 from 2.
using Json = nlohmann::ordered_json;
extern template class nlohmann::basic_json<nlohmann::ordered_map>;  // instantiated in json.cpp

/// Unexpected JSON. The message never contains user data.
struct JsonError : std::exception {
    explicit JsonError(std::string reason) : reason(std::move(reason)) {}
    const char *what() const noexcept override { return reason.c_str(); }
    std::string reason;
};
// a value is missing or has the wrong type
struct JsonTypeError : JsonError {
    using JsonError::JsonError;
};
struct JsonNullError : JsonError {
    using JsonError::JsonError;
};  // empty response
// the right type with invalid content
struct JsonFormatError : JsonError {
    using JsonError::JsonError;
};
/// The value can't be represented in JSON.
struct NotEncodable : std::logic_error {
    using std::logic_error::logic_error;
};

/// Parses JSON. Unpaired surrogates become replacement characters.
Json parseJson(const QByteArray &text);
Json parseJson(QStringView text);
/// The value of a key, or null if it is missing or `json` isn't an object.
const Json &entryOf(const Json &json, const std::string &key);
/// Serializes deterministically: equal values give equal text.
QString jsonText(const Json &json);
QByteArray jsonBytes(const Json &json);
