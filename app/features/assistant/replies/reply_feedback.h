#pragma once
#include "core/view_model.h"

class Session;

struct ReplyFeedbackState {
    VALUE(ReplyFeedbackState)
    QML_VALUE_TYPE(replyFeedbackState)
    FIELD(QStringList, helpful);  // the replies that the learner rated so
    FIELD(QStringList, unhelpful);
    FIELD(QString, saving);  // the one whose rating is on its way
};

/// What the learner thinks of the assistant's replies, and does with them.
class ReplyFeedback : public ViewModel {
    VIEW_MODEL(ReplyFeedbackState)
public:
    explicit ReplyFeedback(Session &session) : session_(session) {}

    /// Rates a reply, or takes the same rating back.
    Q_INVOKABLE void rate(const QString &messageId, bool helpful);
    Q_INVOKABLE void copy(const QString &text);
    /// Hands the text to the desktop's mail program: Linux has no other place for a text to go.
    Q_INVOKABLE void share(const QString &text);
    /// Asks what is wrong with a reply. `engine` is "openai", "claude" or empty.
    Q_INVOKABLE void report(QObject *button, const QString &messageId, const QString &engine,
        const QString &question, const QString &reply);

private:
    Task<> load(Run run) override;
    Task<> save(QString messageId, std::optional<bool> helpful);
    Session &session_;
};
