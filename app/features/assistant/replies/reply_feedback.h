#pragma once
#include "core/view_model.h"

class Session;

struct ReplyFeedbackState {
    VALUE(ReplyFeedbackState)
    QML_VALUE_TYPE(replyFeedbackState)
    FIELD(QStringList, helpful);  // IDs of replies with this rating
    FIELD(QStringList, unhelpful);
    FIELD(QString, saving);  // ID of the reply whose rating is being saved
};

/// Ratings, reports and sharing of replies.
class ReplyFeedback : public ViewModel {
    VIEW_MODEL(ReplyFeedbackState)
public:
    explicit ReplyFeedback(Session &session) : session_(session) {}

    /// Rates a reply, or removes the rating if it is the same.
    Q_INVOKABLE void rate(const QString &messageId, bool helpful);
    Q_INVOKABLE void copy(const QString &text);
    /// Opens an email with the text, since Linux desktops have no share dialog.
    Q_INVOKABLE void share(const QString &text);
    /// Opens a sheet to report a reply. `engine` is "openai", "claude" or empty.
    Q_INVOKABLE void report(QObject *button, const QString &messageId, const QString &engine,
        const QString &question, const QString &reply);

private:
    Task<> load(Run run) override;
    Task<> send(QString messageId, std::optional<bool> helpful);
    Task<> save(QString messageId, std::optional<bool> helpful);
    Session &session_;
};
