#pragma once
#include "features/ai/chat/chat_message.h"
#include "l10n/app_locale.h"

/// Replacement text for attachments, for readers that only support text.
struct AttachmentLabels {
    QString image, file;
};
AttachmentLabels attachmentLabelsIn(AppLocale language);
/// Translates the text that has replaced an attachment, as in restored conversations.
QString withTranslatedLabel(const QString &text, const AttachmentLabels &labels);
/// Whether it stands for an attachment that only another device has.
bool isAttachmentLabel(const ChatContentBlock &block);

/// Converts a message for storage and backups. A streaming reply becomes a cancelled one.
Json chatMessageToPlainJson(
    const ChatMessage &message, const AttachmentLabels &labels, bool includeLocalMetadata = true);
/// Drops messages before the first question, except for a marker with the word of a quiz card.
QList<ChatMessage> fromFirstQuestion(const QList<ChatMessage> &messages);
/// The messages to store: from the first question on, without old tool results.
Json storedMessages(const QList<ChatMessage> &messages, const AttachmentLabels &labels);
/// Throws a `JsonError` for an invalid message. Skips invalid extras, such as sources.
ChatMessage chatMessageFromPlainJson(const Json &json);

/// Removes local metadata from conversations, {"sessions": […]}.
void sanitizeChatBackup(Json &backup, const AttachmentLabels &labels);
/// IDs of the attachments in a stored message.
QSet<QString> attachmentIdsOf(const Json &content);

/// The enum value with this name, if any.
template <WireEnum E>
std::optional<E> enumFromName(const Json &name) {
    const auto names = wireNames(E());
    const auto found = name.is_string()
        ? std::ranges::find(names, std::string_view(name.get_ref<const std::string &>()))
        : names.end();
    return found == names.end() ? std::nullopt : std::optional(E(found - names.begin()));
}
