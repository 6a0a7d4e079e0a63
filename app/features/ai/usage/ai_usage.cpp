/*
 * Reads usage counters from stored JSON and answers two questions about them. The type of each
 * field picks a readField overload, so a damaged or negative entry leaves its own default and
 * doesn't spoil the others.
 */
#include "ai_usage.h"
#include "core/for_each_field.h"

bool AiUsage::hasActivity() const {
    return messagesSent || requestCount || inferenceCount || inputTokens || outputTokens ||
        errorCount || cancelledCount || !toolCalls.isEmpty() || !toolFailures.isEmpty();
}

QStringList AiUsage::topTools() const {
    QStringList names = toolCalls.keys();
    // Negated counts put the most used tool first, and the name decides between equals: b 2, a 2,
    // c 5 gives c, a, b.
    std::ranges::sort(
        names, {}, [this](const QString &name) { return std::pair(-toolCalls[name], name); });
    return names;
}

static bool isCount(const Json &json) { return json.is_number_integer() && json >= 0; }

static void readField(const Json &, int &) {}  // the version is always the current one

static void readField(const Json &json, qint64 &count) {
    if (isCount(json)) count = json;
}

static void readField(const Json &json, AiUsage::Counts &counts) {
    if (!json.is_object()) return;
    for (const auto &[name, count] : json.items())
        if (isCount(count)) counts[QString::fromStdString(name)] = count;
}

AiUsage AiUsage::read(const Json &json) {
    AiUsage usage;
    if (!json.is_object()) return usage;
    forEachField<AiUsage>([&](auto place) {
        const auto field = AiUsage::field(place);
        readField(json.value(field.name, Json()), usage.*field.in);
    });
    return usage;
}
