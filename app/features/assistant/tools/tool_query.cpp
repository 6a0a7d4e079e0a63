/*
 * Reads tool arguments that the model wrote, so a paging number that is missing or isn't an
 * integer gets a default instead of an error.
 */
#include "tool_query.h"
#include "core/json/codec.h"
#include "features/assistant/prompts/scope_blocks.h"

QString ToolQuery::text(const char *name) const {
    return decode<std::optional<QString>>(args.value(name, Json())).value_or("");
}

int ToolQuery::limit(int most) const {
    const Json limit = args.value("limit", Json());
    // With `most` 100, 500 gives 100, 0 gives 1 and 2.5 gives 100.
    return limit.is_number_integer() ? int(std::clamp<qint64>(limit, 1, most)) : most;
}

int ToolQuery::offset() const {
    const Json offset = args.value("offset", Json());
    return offset.is_number_integer() ? int(std::clamp<qint64>(offset, 0, 1'000'000'000)) : 0;
}

Json promptText(const QString &text, int most) { return encode(sanitizeForPrompt(text, most)); }

Json promptText(const std::optional<QString> &text, int most) {
    return text ? promptText(*text, most) : Json();
}
