#include "turn_rows.h"
#include <QUuid>

ChatMessage newMessage(
    ChatRole role, const QString &sessionKey, QList<ChatContentBlock> content, const QString &id) {
    return {.id = id.isEmpty() ? QUuid::createUuid().toString(QUuid::WithoutBraces) : id,
        .sessionId = sessionKey,
        .role = role,
        .content = std::move(content),
        .createdAt = DateTime::now()};
}

QString joinedReply(QStringList parts, const QString &last) {
    parts += last;
    parts.removeIf([](const QString &part) { return part.trimmed().isEmpty(); });
    return parts.join("\n\n");
}

QString wrapUpInstruction(qsizetype proposedChanges) {
    if (proposedChanges == 0)
        return "You cannot call tools any more in this reply. Answer the user now from the tool "
               "results above. Say plainly what is incomplete - for example how many "
               "items of a list you checked out of the total - and offer to continue in the next "
               "message.";
    return "You cannot call tools any more in this reply. " + QString::number(proposedChanges) +
        " changes are queued on a confirmation card below your reply. In one or "
        "two short sentences, say how many you queued and what is still left to do, and offer to "
        "continue in the next message. Do not list the changes.";
}

/// The messages after the latest question.
static auto answerIn(auto &rows) {
    return std::ranges::subrange(std::find_if(rows.rbegin(), rows.rend(),
                                     [](const auto &row) { return row.role == ChatRole::user; })
                                     .base(),
        rows.end());
}

bool isProposal(const ChatMessage &row) {
    return std::ranges::any_of(row.content, [](const ChatContentBlock &block) {
        const auto *call = std::get_if<ToolResultBlock>(&block);
        return call && call->proposed;
    });
}

/// A decision adds another message after the reply.
static bool isDecided(const QList<ChatMessage> &rows) {
    return std::ranges::count(answerIn(rows), ChatRole::assistant, &ChatMessage::role) > 1;
}

bool hasUndecidedProposals(const QList<ChatMessage> &rows) {
    return std::ranges::any_of(answerIn(rows), isProposal) && !isDecided(rows) &&
        rows.last().status != ChatMessageStatus::cancelled;
}

bool hasConfirmedProposals(const QList<ChatMessage> &rows) {
    return std::ranges::any_of(answerIn(rows), isProposal) && isDecided(rows) &&
        rows != withDiscardedProposals(rows);
}

QList<ChatMessage> withoutProposals(QList<ChatMessage> rows) {
    const auto answer = answerIn(rows);
    rows.erase(std::remove_if(answer.begin(), answer.end(), isProposal), answer.end());
    return rows;
}

QList<ChatMessage> withDiscardedProposals(QList<ChatMessage> rows) {
    for (ChatMessage &row : answerIn(rows))
        for (ChatContentBlock &block : row.content)
            if (auto *call = std::get_if<ToolResultBlock>(&block); call && call->proposed)
                call->result = {{"status", "discarded"}};
    return rows;
}
