#pragma once
#include "features/ai/setup/ai_setup.h"
#include "features/assistant/assistant_error.h"
#include "features/assistant/assistant_state.h"
#include "l10n/texts.h"

/// Error message for a failed reply.
struct FailureCopy {
    QString title, detail;
};
/// `stoppedEarly` if changes proposed before the failure still need confirmation.
FailureCopy failureCopy(const Texts &texts, const TranscriptRow &reply, bool stoppedEarly);

/// Actions for an incomplete reply.
namespace ReplyAction {
Q_NAMESPACE
QML_ELEMENT
enum Value {
    None,
    Resend,
    EnterKey,
    ChangeKey,
    ReviewConsent,
    OpenSettings,
    EditQuestion,
    AskInNewChat,
    ContinueReply
};
Q_ENUM_NS(Value)
WIRE_NAMES(Value, "", "resend", "enterKey", "changeKey", "reviewConsent", "openSettings",
    "editQuestion", "askInNewChat", "continueReply")
}  // namespace ReplyAction
QList<int> replyActionsFor(const TranscriptRow &reply, const AiSetupState &setup);

/// Error message and actions of an incomplete reply, for QML.
class ReplyFailure : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(TranscriptRow reply MEMBER reply_ NOTIFY changed FINAL)
    Q_PROPERTY(AiSetupState setup MEMBER setup_ NOTIFY changed FINAL)
    Q_PROPERTY(bool stoppedEarly MEMBER stoppedEarly_ NOTIFY changed FINAL)
    // updates the texts when the language changes
    Q_PROPERTY(bool korean MEMBER korean_ NOTIFY changed FINAL)
    Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
    Q_PROPERTY(QString detail READ detail NOTIFY changed FINAL)
    Q_PROPERTY(QList<int> actions READ actions NOTIFY changed FINAL)  // each a `ReplyAction`
public:
    QString title() const { return copy().title; }
    QString detail() const { return copy().detail; }
    QList<int> actions() const { return replyActionsFor(reply_, setup_); }
    /// By which tests and tours know its button.
    Q_INVOKABLE QString nameOf(int action) const { return wireName(ReplyAction::Value(action)); }

signals:
    void changed();

private:
    FailureCopy copy() const;
    TranscriptRow reply_;
    AiSetupState setup_;
    bool stoppedEarly_ = false, korean_ = false;
};
