#include "transfer_format.h"
#include "core/json/codec.h"
#include "data/api/ai_archive_api.h"
#include "domain/text/letters.h"

constexpr qsizetype largestMessage = 65535, largestPart = 98304;  // in bytes
constexpr int mostMessages = 50, fragmentLength = 4096, mostFragments = 1024;

static QStringList fragmentsOf(const Json &message, const QByteArray &text) {
    const QStringList pieces = piecesOf(QString::fromUtf8(text), fragmentLength);
    QStringList parts;
    for (int i = 0; i < pieces.size(); ++i) {
        const Json fragment{{"fragmentOf", message.at("id")}, {"index", i},
            {"total", pieces.size()}, {"text", encode(pieces[i])}};
        parts += jsonText(Json::array({fragment}));
    }
    return parts;
}

static QStringList partsOf(const Json &messages) {
    QStringList parts;
    QByteArray part = "[";
    int count = 0;
    const auto close = [&] {
        if (!count && (!parts.isEmpty() || !messages.empty())) return;
        if (count) part.chop(1);  // trailing comma
        parts += QString::fromUtf8(part + ']');
        part = "[";
        count = 0;
    };
    for (const Json &message : messages) {
        const QByteArray text = jsonBytes(message);
        if (text.size() > largestMessage) {
            close();
            parts += fragmentsOf(message, text);
            continue;
        }
        if (count == mostMessages || part.size() + text.size() + 2 > largestPart) close();
        part += text + ',';
        ++count;
    }
    close();
    return parts;
}

PackedConversation packed(const Json &conversation) {
    Json metadata = Json(nlohmann::json(conversation));  // converted for sorted keys
    const Json messages = metadata.at("messages");
    metadata.erase("messages");
    return {.metadataJson = jsonText(metadata),
        .messageCount = int(messages.size()),
        .parts = partsOf(messages)};
}

/// Rejects larger parts than clients send, so that a corrupt conversation doesn't block the
/// synchronization.
static Json read(const QString &json) {
    if (json.size() > largestPart) throw JsonFormatError("Archive part is too large");
    return parseJson(json);
}

ConversationAssembler::ConversationAssembler(const AiArchiveSession &announced)
    : conversation_(read(announced.metadataJson)), expected_(announced.messageCount) {
    if (entryOf(conversation_, "sessionKey") != encode(announced.sessionKey))
        throw JsonFormatError("Archive session key mismatch");
    conversation_["messages"] = Json::array();
}

void ConversationAssembler::add(const QString &messagesJson) {
    const Json messages = read(messagesJson);
    for (const Json &message : itemsOf(messages)) {
        if (message.contains("fragmentOf")) addFragment(message);
        else if (fragments_) throw JsonFormatError("Incomplete message fragment");
        else conversation_["messages"].push_back(message);
    }
}

void ConversationAssembler::addFragment(const Json &fragment) {
    const QString of = decodeText(entryOf(fragment, "fragmentOf"));
    const int total = decode<int>(entryOf(fragment, "total"));
    if (total > mostFragments) throw JsonFormatError("Message is too large");
    if (!fragments_) {
        cut_ = of;
        text_.clear();
        fragments_ = total;
        next_ = 0;
    }
    if (of != cut_ || total != fragments_ || decode<int>(entryOf(fragment, "index")) != next_)
        throw JsonFormatError("Message fragment changed");
    text_ += decodeText(entryOf(fragment, "text"));
    if (++next_ < fragments_) return;
    fragments_ = 0;
    const Json message = parseJson(text_);
    if (entryOf(message, "id") != encode(cut_)) throw JsonFormatError("Message identity changed");
    conversation_["messages"].push_back(message);
}

Json ConversationAssembler::conversation() const {
    if (fragments_ || conversation_["messages"].size() != expected_)
        throw JsonFormatError("Archive session is incomplete");
    return conversation_;
}
