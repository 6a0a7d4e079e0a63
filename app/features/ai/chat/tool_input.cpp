#include "tool_input.h"

Json parseToolInput(const std::string &text) {
    try {
        const Json input = parseJson(QByteArray::fromStdString(text));
        return input.is_object() ? input : Json();
    } catch (const JsonError &) { return {}; }
}

Json withoutOptionalNulls(const Json &schema, const Json &input) {
    const Json &required = entryOf(schema, "required");
    Json kept = Json::object();
    for (const auto &[name, value] : input.items()) {
        if (value.is_null() &&
            std::find(required.begin(), required.end(), Json(name)) == required.end())
            continue;
        const Json &items = entryOf(entryOf(entryOf(schema, "properties"), name), "items");
        Json &whole = kept[name] = value;
        if (value.is_array() && entryOf(items, "type") == "object")
            for (Json &item : whole)
                if (item.is_object()) item = withoutOptionalNulls(items, item);
    }
    return kept;
}

Json toolResultJson(const ToolResultBlock *result) {
    if (!result) return {{"status", "cancelled"}, {"note", "Not executed."}};
    return result->error ? Json{{"error", result->error->toStdString()}} : result->result;
}
