#include "chat_turn.h"

QString missingAttachmentNote(const std::optional<QString> &fileName) {
    return fileName
        ? "[The attached file \"" + *fileName + "\" is no longer available on this device.]"
        : "[An attached image is no longer available on this device.]";
}

std::optional<QString> ChatTurnRequest::questionId() const {
    const auto asked = std::find_if(messages.rbegin(), messages.rend(),
        [](const ChatMessage &message) { return message.role == ChatRole::user; });
    return asked == messages.rend() ? std::nullopt : std::optional(asked->id);
}

std::optional<ChatContinuation> ChatTurnRequest::continued(AiProvider by) const {
    return continuation && continuation->from == by && continuation->userMessageId == questionId()
        ? continuation
        : std::nullopt;
}
