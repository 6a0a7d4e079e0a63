/*
 * Rewrites the parameters of a tool into the subset of JSON Schema that strict mode accepts.
 * `objectSchema` passes each property to `strictValue`, which handles lists itself and leaves
 * scalars to `strictProperty`; a list of objects leads back to `objectSchema`. Since every
 * property becomes required, an optional one is expressed by also allowing null. An unknown
 * keyword on a property or list throws instead of being dropped, so a new one must be handled here
 * before a tool can use it.
 */
#include "strict_tools.h"

namespace {

using Path = std::string;  // name of a property for error messages

/// A schema in our own tool tables can't be converted.
[[noreturn]] void refuse(const char *rule, const Path &path) {
    throw std::logic_error(rule + path);
}

// A missing type yields a list with a JSON null, which `strictProperty` refuses.
Json typesOf(const Json &schema) {
    const Json &type = entryOf(schema, "type");
    return type.is_array() ? type : Json::array({type});
}

/// Converts a scalar argument.
Json strictProperty(const Path &path, const Json &schema, bool optional) {
    const char *rule = "Strict tools take flat scalar parameters only: ";
    Json types = typesOf(schema), strict = Json::object();
    for (const Json &type : types)
        if (type != "null" && type != "string" && type != "integer" && type != "number" &&
            type != "boolean")
            refuse(rule, path);
    // This is the name of a type, a string, unlike the real null that is added to `enum` below.
    const Json null = "null";
    if (optional && std::find(types.begin(), types.end(), null) == types.end()) types += null;
    for (const auto &[name, value] : schema.items()) {
        if (name == "type") strict[name] = optional ? types : value;
        else if (name == "enum" || name == "description" || name == "minimum" || name == "maximum")
            strict[name] = value;
        else if (name != "maxLength") refuse(rule, path);
    }
    // Both the type and the enum must allow null. An optional string with the values "a" and "b"
    // gets the types "string" and "null" and the values "a", "b" and null.
    if (optional && strict.contains("enum")) strict["enum"] += nullptr;
    // The limit is told in words instead of a keyword: "The title." with a `maxLength` of 40
    // becomes "The title. At most 40 characters." This must follow the loop, which would otherwise
    // overwrite it with the original description.
    if (const Json &length = entryOf(schema, "maxLength"); !length.is_null()) {
        const std::string told = schema.value("description", "");
        strict["description"] =
            told + (told.empty() ? "" : " ") + "At most " + length.dump() + " characters.";
    }
    return strict;
}

// Declared early because it and `strictValue` call each other.
Json objectSchema(const Path &path, const Json &schema);

Json strictValue(const Path &path, const Json &schema, bool optional) {
    if (entryOf(schema, "type") != "array") return strictProperty(path, schema, optional);
    const Json &items = entryOf(schema, "items");
    // A list can't be made nullable here, so it must be required.
    if (optional || !items.is_object()) refuse("Strict lists are required and flat: ", path);
    Json strict{{"type", "array"}};
    for (const auto &[name, value] : schema.items()) {
        if (name == "description") strict[name] = value;
        else if (name != "type" && name != "items")
            refuse("Strict lists are required and flat: ", path);
    }
    // A list directly inside a list is refused, because `strictProperty` doesn't accept the type
    // "array".
    strict["items"] = entryOf(items, "type") == "object"
        ? objectSchema(path + "[]", items)
        : strictProperty(path + "[]", items, false);
    return strict;
}

Json objectSchema(const Path &path, const Json &schema) {
    const Json &required = entryOf(schema, "required");
    Json properties = Json::object(), names = Json::array();
    for (const auto &[name, value] : entryOf(schema, "properties").items()) {
        // A property is optional if `required` doesn't name it; without any `required`, all of
        // them are.
        properties[name] = strictValue(path + "." + name, value,
            std::find(required.begin(), required.end(), Json(name)) == required.end());
        names += name;
    }
    return {{"type", "object"}, {"properties", properties}, {"required", names},
        {"additionalProperties", false}};
}

}  // namespace

Json toStrictResponsesTool(const ChatToolDef &tool) {
    return {{"type", "function"}, {"name", tool.name.toStdString()},
        {"description", tool.description.toStdString()}, {"strict", true},
        {"parameters", objectSchema(tool.name.toStdString(), tool.parameters)}};
}
