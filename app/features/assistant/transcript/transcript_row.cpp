#include "transcript_row.h"
#include "chat_session_store.h"

/// Nothing for what the model was told.
static std::optional<SentAttachment> sentAttachment(
    const ChatContentBlock &block, const QString &sessionKey, const ChatSessionStore &store) {
    SentAttachment sent;
    if (const auto *image = std::get_if<ImageBlock>(&block)) {
        sent.id = image->id;
        sent.mimeType = image->mimeType.value_or("");
        sent.source = QUrl::fromLocalFile(store.pathOf(sessionKey, image->id)).toString();
    } else if (const auto *file = std::get_if<FileBlock>(&block)) {
        sent.id = file->id;
        sent.name = file->name.value_or("");
        sent.mimeType = file->mimeType.value_or("");
    } else return {};
    return sent;
}

static TranscriptRow rowOf(const ChatMessage &message, const ChatSessionStore &store) {
    TranscriptRow row;
    row.id = message.id;
    row.kind = message.role == ChatRole::user ? TranscriptRowKind::Question
        : message.role == ChatRole::system    ? TranscriptRowKind::WordMarker
                                              : TranscriptRowKind::Reply;
    row.text = message.text();
    row.status = int(message.status);
    row.errorCode = message.errorCode.value_or("");
    row.engine = message.engine ? wireName(*message.engine) : QString();
    row.model = message.model.value_or("");
    row.webSearch = message.webSearch;
    row.webSources = message.webSources;
    row.dictionaryEvidence = message.dictionaryEvidence;
    for (const ChatContentBlock &block : message.content)
        if (const auto sent = sentAttachment(block, message.sessionId.value_or(""), store))
            row.attachments += *sent;
    return row;
}

QList<TranscriptRow> transcriptOf(
    const QList<ChatMessage> &messages, const ChatSessionStore &store) {
    QList<TranscriptRow> rows;
    QString question;
    for (const ChatMessage &message : dropStackedQuizWordMarkers(messages)) {
        if (message.role == ChatRole::user) question = message.text();
        if (message.role == ChatRole::tool || !isVisibleAssistantMessage(message)) continue;
        rows += rowOf(message, store);
        if (message.role == ChatRole::assistant) rows.last().question = question;
    }
    return rows;
}
