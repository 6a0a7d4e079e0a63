/*
 * Reads chat messages and tidies lists of them. Quiz words are messages with the role system, and
 * two functions keep such markers from standing next to each other. Others drop old tool results,
 * or judge whether a reply has anything to show.
 */
#include "chat_message.h"

/// Attachments that were sent on another device are blocks with a text such as "[Image]".
QString ChatMessage::text() const {
    QStringList texts;
    for (const ChatContentBlock &block : content)
        if (const auto *written = std::get_if<TextBlock>(&block)) texts += written->text;
    // The text blocks of a reply continue each other, so "Hel" and "lo" give "Hello", while those
    // of a question go on separate lines.
    return texts.join(role == ChatRole::user ? "\n" : "");
}

QString attachmentId(const ChatContentBlock &block) {
    if (const auto *image = std::get_if<ImageBlock>(&block)) return image->id;
    const auto *file = std::get_if<FileBlock>(&block);
    return file ? file->id : QString();
}

ChatMessage quizWordMarker(DateTime createdAt, QString id, QString sessionKey, QString term) {
    return {.id = std::move(id),
        .sessionId = std::move(sessionKey),
        .role = ChatRole::system,
        .content = {TextBlock{std::move(term)}},
        .createdAt = createdAt};
}

static bool isMarker(const ChatMessage &message) { return message.role == ChatRole::system; }

std::optional<QString> quizWordMarkerTerm(const ChatMessage &message) {
    return isMarker(message) ? std::optional(message.text()) : std::nullopt;
}

QList<ChatMessage> appendQuizWordMarker(QList<ChatMessage> messages, ChatMessage marker) {
    if (!messages.isEmpty() && isMarker(messages.last())) messages.removeLast();
    return messages << std::move(marker);
}

QList<ChatMessage> dropStackedQuizWordMarkers(const QList<ChatMessage> &messages) {
    QList<ChatMessage> kept;
    for (const ChatMessage &message : messages) {
        // Keeps the last of a run of markers: marker A, marker B, question becomes marker B,
        // question.
        if (isMarker(message) && !kept.isEmpty() && isMarker(kept.last())) kept.removeLast();
        kept += message;
    }
    return kept;
}

QList<ChatMessage> withoutOldToolRows(const QList<ChatMessage> &messages) {
    const auto asked = [](const ChatMessage &message) { return message.role == ChatRole::user; };
    const auto last = std::find_if(messages.rbegin(), messages.rend(), asked);
    if (last == messages.rend()) return messages;
    const auto recent = std::find_if(last + 1, messages.rend(), asked);
    if (recent == messages.rend()) return messages;
    // A reverse iterator's base() is one past its element, so the cut is at the second last
    // question itself. With Q1 T1 A1 Q2 T2 A2 Q3 it is at Q2: T1 goes and T2 stays. Rows before
    // the first question are kept as they are.
    const auto cut = recent.base() - 1,
               start = std::find_if(messages.begin(), messages.end(), asked);
    QList<ChatMessage> kept(messages.begin(), start);
    std::copy_if(start, cut, std::back_inserter(kept),
        [](const ChatMessage &message) { return message.role != ChatRole::tool; });
    return kept + QList<ChatMessage>(cut, messages.end());
}

bool isVisibleAssistantMessage(const ChatMessage &message) {
    // Only a complete reply can be hidden. An empty one that is streaming, cancelled or failed
    // counts as visible.
    return message.role != ChatRole::assistant || message.status != ChatMessageStatus::complete ||
        !message.text().trimmed().isEmpty();
}

bool isGenericAssistantFailure(const QString &text) {
    QString said = text.trimmed();
    // The prefix and suffix can't overlap, so a match has at least four characters and the length
    // isn't negative.
    if (said.startsWith("_(") && said.endsWith(")_")) said = said.sliced(2, said.size() - 4);
    return QStringList{"AI가 응답을 완성하지 못했어요. 다시 시도해주세요.",
        "The AI couldn't complete the response. Please try again.",
        "AIが応答を完了できませんでした。もう一度お試しください。"}
        .contains(said);
}
