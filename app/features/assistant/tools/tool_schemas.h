/*
 * The builders return plain JSON values and can be nested: a constant or bounded type can go into
 * `described` or `listOf`, and the result into the properties of `object`.
 */
#pragma once
#include "core/json/json.h"

/// Builders for JSON schemas of arguments.
namespace schema {

inline const Json text{{"type", "string"}}, flag{{"type", "boolean"}},
    offset{{"type", "integer"}, {"minimum", 0}};

inline Json textUpTo(int longest) { return {{"type", "string"}, {"maxLength", longest}}; }
inline Json integerUpTo(int most) { return {{"type", "integer"}, {"maximum", most}}; }
inline Json integer(int least, int most) {
    return {{"type", "integer"}, {"minimum", least}, {"maximum", most}};
}
inline Json listOf(const Json &items, const char *limit) {
    return {{"type", "array"}, {"description", limit}, {"items", items}};
}
inline Json described(Json property, const char *description) {
    // `property` is a copy, so describing a shared constant such as `text` leaves the constant
    // unchanged.
    return property["description"] = description, property;
}

/// Schema of all arguments, the required ones first; `object({})` has none.
inline Json object(const Json &required, const Json &properties) {
    Json schema{{"type", "object"}};
    if (!required.empty()) schema["required"] = required;
    // `object({})` passes null, which becomes an empty object here.
    schema["properties"] = properties.is_null() ? Json::object() : properties;
    return schema;
}
inline Json object(const Json &properties) { return object(Json::array(), properties); }

}  // namespace schema
