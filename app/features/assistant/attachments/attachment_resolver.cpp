#include "attachment_resolver.h"
#include "core/background.h"
#include "features/assistant/conversations/chat_session_store.h"

static AttachmentContent contentOf(const ChatContentBlock &block, const QByteArray &bytes) {
    if (const auto *image = std::get_if<ImageBlock>(&block))
        return AttachedImage{
            .mimeType = image->mimeType.value_or("image/jpeg"), .data = bytes.toBase64()};
    const auto &file = std::get<FileBlock>(block);
    if (file.isPdf()) return AttachedPdf{.name = file.name.value_or(""), .data = bytes.toBase64()};
    return AttachedText{.name = file.name.value_or(""), .text = QString::fromUtf8(bytes)};
}

Task<QHash<QString, AttachmentContent>> resolveAttachments(
    ChatSessionStore &store, QString sessionKey, QList<ChatMessage> rows) {
    QHash<QString, AttachmentContent> contents;
    for (const ChatMessage &row : rows)
        for (const ChatContentBlock &block :
            row.role == ChatRole::user ? row.content : QList<ChatContentBlock>()) {
            const QString id = attachmentId(block);
            const auto bytes =
                id.isEmpty() ? std::nullopt : co_await store.attachment(sessionKey, id);
            if (bytes)
                contents.insert(id, co_await inBackground([block, bytes = *bytes] {
                    return contentOf(block, bytes);
                }));
        }
    co_return contents;
}
