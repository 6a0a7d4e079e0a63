#pragma once
#include "assistant_turn.h"
#include "core/single_shot_timer.h"
#include "features/assistant/conversations/chat_session_store.h"
#include "question_queue.h"
#include <QElapsedTimer>

/// What a conversation is in the middle of. It survives the end of the program, and is stored
/// beside the messages, so that the cost doesn't depend on the length of the conversation.
class UnfinishedWork {
public:
    UnfinishedWork(Session &session, const QString &key);

    std::unique_ptr<AssistantTurn> turn;  // generates the reply
    QuestionQueue queue;
    std::shared_ptr<ProposedChanges> changes;  // until the learner has decided and they are applied

    void save();
    /// Called while the reply grows.
    void saveEverySecond();
    /// Saves once for all that changes now: a single request may settle a hundred changes.
    void saveSoon() { soon_.start(); }

    /// Changes that the learner can't decide on after a restart.
    struct EndedChanges {
        QString question;
        std::optional<QString> outcome = {};  // if the program ended while they were applied
    };
    std::optional<EndedChanges> restoreChanges(const QList<ChatMessage> &messages);
    /// Restores the questions, which are only sent when the learner does so, and puts the reply
    /// among the messages. Returns whether there is one.
    bool restoreUnanswered(QList<ChatMessage> &messages, const ChatScope &scope);

private:
    QList<ChatMessage> unanswered() const;
    QHash<QString, QList<QUrl>> originals() const;

    Session &session_;
    ChatSessionStore &store_;
    const QString key_;
    QHash<QString, QList<QUrl>> savedOriginals_;  // those of the questions, by their ID
    QElapsedTimer sinceSaved_;
    SingleShotTimer soon_{{}, [this] { save(); }};
};
