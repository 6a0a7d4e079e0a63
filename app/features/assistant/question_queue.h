#pragma once
#include "domain/assistant/chat_scope.h"
#include "features/ai/chat/chat_message.h"
#include <QUrl>

/// The questions of a conversation that wait for the assistant.
class QuestionQueue {
public:
    struct Question {
        ChatMessage message;
        ChatScope scope;
        bool held = false;       // until the learner sends it, as after a restart
        QList<QUrl> files = {};  // the originals of its attachments
    };
    void append(const Question &question) { questions_ += question; }
    void prepend(const Question &question) { questions_.prepend(question); }
    /// Whether a question waits that isn't held.
    bool hasNext() const { return next() != questions_.end(); }
    Question takeNext() { return questions_.takeAt(next() - questions_.begin()); }
    void holdAll();
    /// Makes it the next one, if it still waits.
    bool release(const QString &id);
    std::optional<Question> take(const QString &id);
    const QList<Question> &all() const { return questions_; }

private:
    QList<Question>::const_iterator next() const {
        return std::ranges::find(questions_, false, &Question::held);
    }
    qsizetype indexOf(const QString &id) const;

    QList<Question> questions_;
};
