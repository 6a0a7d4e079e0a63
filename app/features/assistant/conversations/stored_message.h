#pragma once
#include "chat_message.h"
#include "l10n/app_locale.h"

/// What stands in the place of an attachment for readers that know only text.
struct AttachmentLabels {
    QString image, file;
};
AttachmentLabels attachmentLabelsIn(AppLocale language);

/// The JSON in which a message is kept, on this device and elsewhere. A reply that is still being
/// written counts as stopped.
Json chatMessageToPlainJson(
    const ChatMessage &message, const AttachmentLabels &labels, bool includeLocalMetadata = true);
/// The first may be about the word of a quiz card, whose marker stands above it.
QList<ChatMessage> fromFirstQuestion(const QList<ChatMessage> &messages);
/// The messages of a conversation that are kept: from the first question on, without what was
/// looked up long ago.
Json storedMessages(const QList<ChatMessage> &messages, const AttachmentLabels &labels);
/// Throws a JsonError for what is no message. What hangs on a reply, as its sources, is left out
/// when it can't be read.
ChatMessage chatMessageFromPlainJson(const Json &json);

/// Takes out of conversations, {"sessions": […]}, what stays on this device.
void sanitizeChatBackup(Json &backup, const AttachmentLabels &labels);
/// Which attachments the content of a stored message refers to.
QSet<QString> attachmentIdsOf(const Json &content);

/// The member that bears this name, if any.
template <WireEnum E>
std::optional<E> enumFromName(const Json &name) {
    const auto names = wireNames(E());
    const auto found = name.is_string()
        ? std::ranges::find(names, std::string_view(name.get_ref<const std::string &>()))
        : names.end();
    return found == names.end() ? std::nullopt : std::optional(E(found - names.begin()));
}
