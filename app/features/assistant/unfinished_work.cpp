/*
 * Saves and restores the growing reply, the waiting questions and the proposed changes of one
 * conversation. The reply and the questions share one list of messages in the store, and
 * restoreUnanswered() tells them apart by role: a system message carries a quiz word, a user
 * message is a question, and the rest belongs to the reply. Proposed changes are stored separately
 * and come back either as pending changes or as ended ones.
 */
#include "unfinished_work.h"
#include "core/json/codec.h"
#include "session.h"
#include "turn_rows.h"

UnfinishedWork::UnfinishedWork(Session &session, const QString &key)
    : session_(session),
      store_(session.service<ChatSessionStore>()),
      key_(key),
      savedOriginals_(store_.originals(key)) {}

void UnfinishedWork::save() {
    sinceSaved_.start();
    store_.saveUnanswered(key_, unanswered());
    // Null without changes, which restoreChanges() takes as nothing to restore.
    store_.saveProposed(key_, changes ? changes->toJson() : Json());
    // pasted pictures are long
    if (const auto now = originals(); std::exchange(savedOriginals_, now) != now)
        store_.saveOriginals(key_, now);
}

void UnfinishedWork::saveEverySecond() {
    // Other saves restart the clock too, so they postpone the next one.
    if (sinceSaved_.hasExpired(1000)) save();
}

/// The reply as if it were interrupted now, and the questions, each after the word of its quiz
/// card.
QList<ChatMessage> UnfinishedWork::unanswered() const {
    QList<ChatMessage> unanswered;
    if (turn) unanswered += turn->interrupted();
    for (const QuestionQueue::Question &question : queue.all()) {
        if (const auto word = quizWordOf(question.scope))
            unanswered += newMessage(ChatRole::system, key_, {TextBlock{*word}});
        unanswered += question.message;
    }
    return unanswered;
}

QHash<QString, QList<QUrl>> UnfinishedWork::originals() const {
    QHash<QString, QList<QUrl>> originals;
    for (const QuestionQueue::Question &question : queue.all())
        if (!question.files.isEmpty()) originals[question.message.id] = question.files;
    return originals;
}

std::optional<UnfinishedWork::EndedChanges> UnfinishedWork::restoreChanges(
    const QList<ChatMessage> &messages) {
    // The newest question stands in until the stored one is decoded, so that a failure still names
    // a question.
    EndedChanges ended{.question = newestQuestion(messages)};
    const auto restored = std::make_shared<ProposedChanges>(session_);
    try {
        const Json kept = store_.proposed(key_);
        if (kept.is_null()) return {};
        ended.question = decodeText(entryOf(kept, "question"));
        // Applying had already started, so the changes are reported as ended instead of being
        // offered again.
        if (kept.contains("begun")) ended.outcome = decodeText(kept["begun"]);
        else restored->restore(kept);
    } catch (const std::exception &) { return ended; }
    if (ended.outcome) return ended;
    // The decision may be among the messages although the changes are still stored here; then they
    // are cleared.
    if (isDecided(messages, ended.question)) store_.saveProposed(key_, Json());
    else changes = restored;
    return {};
}

bool UnfinishedWork::restoreUnanswered(QList<ChatMessage> &messages, const ChatScope &scope) {
    bool replied = false;
    std::optional<QString> quizWord;
    for (const ChatMessage &message : store_.unanswered(key_)) {
        if (message.role == ChatRole::system) quizWord = message.text();
        // A message of the reply only replaces one with the same ID; it is never added.
        const auto kept = std::ranges::find(messages, message.id, &ChatMessage::id);
        const bool isQuestion = message.role == ChatRole::user;
        // the question may have been saved in both places
        if (kept == messages.end() && isQuestion)
            queue.append({message, scopeAbout(quizWord, scope), true, savedOriginals_[message.id]});
        else if (kept != messages.end() && !isQuestion) *kept = message, replied = true;
    }
    return replied;
}
