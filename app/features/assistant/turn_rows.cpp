/*
 * Creates messages and derives the state of proposed changes from the rows alone, without a
 * separate flag for the decision. An answer is the range from a question to the next user message,
 * which `answerIn` finds for the other functions. Within it, `isProposal` finds tool results with
 * proposals, and the number of assistant messages tells whether they were decided. The functions
 * that change rows work on their own copy and return it.
 */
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
    // Blank parts would leave extra gaps: "A", " " and "B" become two paragraphs, not three.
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

/// The messages after a question, up to the next one.
static auto answerIn(auto &rows, const QString &question) {
    const auto from = std::ranges::find(rows, question, &ChatMessage::id);
    const auto next = [](const ChatMessage &row) { return row.role == ChatRole::user; };
    // An unknown question gives an empty range, since `from + 1` would lie beyond the end.
    return from == rows.end()
        ? std::ranges::subrange(from, from)
        : std::ranges::subrange(from + 1, std::find_if(from + 1, rows.end(), next));
}
static auto answerIn(auto &rows) { return answerIn(rows, newestQuestion(rows)); }

QString newestQuestion(const QList<ChatMessage> &rows) {
    const auto found =
        std::ranges::find(rows.rbegin(), rows.rend(), ChatRole::user, &ChatMessage::role);
    return found == rows.rend() ? QString() : found->id;
}

bool isProposal(const ChatMessage &row) {
    return std::ranges::any_of(row.content, [](const ChatContentBlock &block) {
        const auto *call = std::get_if<ToolResultBlock>(&block);
        return call && call->proposed;
    });
}

bool isDecided(const QList<ChatMessage> &rows, const QString &question) {
    // The first assistant message is the reply that came with the proposals, so only a second one
    // shows that they were decided.
    return std::ranges::count(answerIn(rows, question), ChatRole::assistant, &ChatMessage::role) >
        1;
}
static bool isDecided(const QList<ChatMessage> &rows) {
    return isDecided(rows, newestQuestion(rows));
}

QString lastAnswer(const QList<ChatMessage> &rows, const QString &question) {
    QString last;
    for (const ChatMessage &row : answerIn(rows, question))
        if (row.role == ChatRole::assistant) last = row.id;
    return last;
}

bool hasUndecidedProposals(const QList<ChatMessage> &rows) {
    // `last()` needs a row, which the first condition guarantees: an empty list has no proposal.
    return std::ranges::any_of(answerIn(rows), isProposal) && !isDecided(rows) &&
        rows.last().status != ChatMessageStatus::cancelled;
}

bool hasConfirmedProposals(const QList<ChatMessage> &rows) {
    // Discards all proposals in a copy and compares. If nothing differs, all of them had already
    // been discarded; a single other result is enough to count as confirmed.
    return std::ranges::any_of(answerIn(rows), isProposal) && isDecided(rows) &&
        rows != withDiscardedProposals(rows, newestQuestion(rows));
}

QList<ChatMessage> withoutProposals(QList<ChatMessage> rows) {
    const auto answer = answerIn(rows);
    // Only the newest answer loses its proposals; those of earlier questions stay. Without any
    // question the range is empty and nothing is erased.
    rows.erase(std::remove_if(answer.begin(), answer.end(), isProposal), answer.end());
    return rows;
}

QList<ChatMessage> withDiscardedProposals(QList<ChatMessage> rows, const QString &question) {
    // Only the result is replaced. `proposed` stays set, so `isProposal` still recognizes the row,
    // and discarding twice changes nothing more.
    for (ChatMessage &row : answerIn(rows, question))
        for (ChatContentBlock &block : row.content)
            if (auto *call = std::get_if<ToolResultBlock>(&block); call && call->proposed)
                call->result = {{"status", "discarded"}};
    return rows;
}
