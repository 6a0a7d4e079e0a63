/*
 * Finds the question that a request answers and what belongs to it: the continuation of earlier
 * responses and the content of its attachments. The question is the last message from the user,
 * even if replies and tool results follow it.
 */
#include "chat_turn.h"

std::optional<QString> ChatTurnRequest::questionId() const {
    const auto asked = std::find_if(messages.rbegin(), messages.rend(),
        [](const ChatMessage &message) { return message.role == ChatRole::user; });
    return asked == messages.rend() ? std::nullopt : std::optional(asked->id);
}

std::optional<ChatContinuation> ChatTurnRequest::continued(AiProvider by) const {
    // Without a question, questionId() is empty and equals no ID, so there is no continuation
    // either.
    return continuation && continuation->from == by && continuation->userMessageId == questionId()
        ? continuation
        : std::nullopt;
}

static QString missingNote(const ChatContentBlock &attachment) {
    const auto *file = std::get_if<FileBlock>(&attachment);
    return file && file->name
        ? "[The attached file \"" + *file->name + "\" is no longer available on this device.]"
        : "[An attached image is no longer available on this device.]";
}

QList<std::variant<AttachedImage, AttachedPdf, QString>> ChatTurnRequest::attachmentsOf(
    const ChatMessage &question) const {
    QList<std::variant<AttachedImage, AttachedPdf, QString>> all;
    for (const ChatContentBlock &block : question.content) {
        const QString id = attachmentId(block);
        if (id.isEmpty()) continue;
        const auto found = attachments.find(id);
        // A note takes the place of the missing content, in the order of the blocks, so the model
        // can tell that something was attached.
        if (found == attachments.end()) all += missingNote(block);
        else if (const auto *image = std::get_if<AttachedImage>(&*found)) all += *image;
        else if (const auto *pdf = std::get_if<AttachedPdf>(&*found)) all += *pdf;
        else all += std::get<AttachedText>(*found).rendered();
    }
    return all;
}
