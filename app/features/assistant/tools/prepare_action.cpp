#include "change_validator.h"
#include "core/json/codec.h"
#include "session.h"

constexpr qsizetype mostChanges = 100;

static QString quoted(const std::string &text) { return '"' + QString::fromStdString(text) + '"'; }

/// Describes why an argument violates its schema, or returns nothing.
static std::optional<QString> unmet(const Json &property, const Json &value) {
    const Json &type = property.at("type"), types = type.is_array() ? type : Json::array({type});
    if (value.is_null() && std::ranges::find(types, "null") != types.end()) return {};
    if (types[0] == "string") {
        const int longest = property.value("maxLength", 2000);
        const QString text = value.is_string() ? decodeText(value) : QString();
        return text.trimmed().isEmpty() || text.size() > longest
            ? std::optional(
                  "a non-empty string of at most " + QString::number(longest) + " characters")
            : std::nullopt;
    }
    if (types[0] == "boolean")
        return value.is_boolean() ? std::nullopt : std::optional(QString("true or false"));
    const int least = property.value("minimum", 0), most = property.value("maximum", 5);
    const bool fits = value.is_number_integer() && value >= least && value <= most;
    return fits ? std::nullopt
                : std::optional(QString("an integer from %1 to %2").arg(least).arg(most));
}

static void checkArguments(const QString &tool, const Json &schema, const Json &args) {
    const Json &properties = schema.at("properties");
    for (const auto &[name, value] : args.items())
        if (!properties.contains(name))
            throw ToolError("Unknown argument " + quoted(name) + ": call " + tool +
                " again with only the arguments in its schema.");
    for (const std::string name : schema.value("required", Json::array()))
        if (!args.contains(name))
            throw ToolError(
                "Missing argument " + quoted(name) + ": call " + tool + " again with it set.");
    for (const auto &[name, value] : args.items())
        if (const auto requirement = unmet(properties[name], value))
            throw ToolError("Invalid argument " + quoted(name) + ": must be " + *requirement +
                ". Call " + tool + " again with a corrected value.");
}

Task<PreparedChatAction> prepareAction(
    Session &session, QString tool, Json args, QList<PreparedChatAction> earlier) {
    if (earlier.size() >= mostChanges)
        throw ToolError(
            "at most 100 changes per turn. Tell the user which items are left and offer to propose "
            "them in the next message.");
    const ChangeTool &change = changeTool(tool);
    checkArguments(tool, change.schemaOfOne(), args);
    for (Json &value : args)
        if (value.is_string()) value = encode(decodeText(value).trimmed());
    ChangeValidator check(session, tool, args, earlier);
    co_await change.check(check);
    co_return check.action;
}
