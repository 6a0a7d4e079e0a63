#include "claude_tools.h"

static Json objectOf(const Json &schema);

static Json typeOf(const Json &schema) {
    Json types = Json::array();
    const Json &given = entryOf(schema, "type");
    for (const Json &type : given.is_string() ? Json::array({given}) : given)
        if (type.is_string() && type != "null") types.push_back(type);
    return types.size() == 1 ? types[0] : types;
}

static std::string descriptionOf(const Json &schema) {
    QStringList parts;
    const auto add = [&](const char *limit, const char *before, const char *after) {
        if (schema.contains(limit)) parts += before + jsonText(schema[limit]) + after;
    };
    if (schema.contains("description") && schema["description"] != "")
        parts += QString::fromStdString(schema["description"]);
    // obvious for large ranges
    if (schema.value("maximum", 0) < 100) add("minimum", "At least ", ".");
    add("maximum", "At most ", ".");
    add("maxLength", "At most ", " characters.");
    return parts.join(' ').toStdString();
}

static Json valueOf(const Json &schema) {
    const Json type = typeOf(schema);
    if (type == "object") return objectOf(schema);
    Json value{{"type", type}};
    if (const std::string description = descriptionOf(schema); !description.empty())
        value["description"] = description;
    if (schema.contains("enum")) {
        value["enum"] = Json::array();
        for (const Json &each : schema["enum"])
            if (!each.is_null()) value["enum"].push_back(each);
    }
    if (schema.contains("items")) value["items"] = valueOf(schema["items"]);
    return value;
}

static Json objectOf(const Json &schema) {
    Json properties = Json::object(), required = Json::array();
    for (const auto &[name, property] : entryOf(schema, "properties").items())
        properties[name] = valueOf(property);
    for (const Json &name : entryOf(schema, "required")) required.push_back(name);
    return {{"type", "object"}, {"properties", properties}, {"required", required},
        {"additionalProperties", false}};
}

Json toClaudeTool(const ChatToolDef &tool) {
    return {{"name", tool.name.toStdString()}, {"description", tool.description.toStdString()},
        {"strict", tool.write}, {"input_schema", objectOf(tool.parameters)}};
}
