#pragma once
#include "assistant_error.h"
#include "assistant_state.h"
#include "l10n/texts_fwd.h"

/// Why a reply failed, in words.
struct FailureCopy {
    QString title, detail;
};
/// `stoppedEarly`: the changes that it had prepared until then still wait.
FailureCopy failureCopy(const Texts &texts, const TranscriptRow &reply, bool stoppedEarly);

/// What the learner can do about a reply that is not whole.
enum class ReplyAction {
    resend,
    enterKey,
    changeKey,
    reviewConsent,
    openSettings,
    editQuestion,
    askInNewChat,
    continueReply
};
WIRE_NAMES(ReplyAction, "resend", "enterKey", "changeKey", "reviewConsent", "openSettings",
    "editQuestion", "askInNewChat", "continueReply")
QList<ReplyAction> replyActionsFor(const TranscriptRow &reply, AssistantGate gate);

/// The same for QML.
class ReplyTrouble : public QObject {
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(TranscriptRow reply MEMBER reply_ NOTIFY changed FINAL)
    Q_PROPERTY(int gate MEMBER gate_ NOTIFY changed FINAL)  // an `AssistantGate`
    Q_PROPERTY(bool stoppedEarly MEMBER stoppedEarly_ NOTIFY changed FINAL)
    // the texts follow the language
    Q_PROPERTY(bool korean MEMBER korean_ NOTIFY changed FINAL)
    Q_PROPERTY(QString title READ title NOTIFY changed FINAL)
    Q_PROPERTY(QString detail READ detail NOTIFY changed FINAL)
    Q_PROPERTY(QStringList actions READ actions NOTIFY changed FINAL)
public:
    QString title() const { return copy().title; }
    QString detail() const { return copy().detail; }
    QStringList actions() const;

signals:
    void changed();

private:
    FailureCopy copy() const;
    TranscriptRow reply_;
    int gate_ = int(AssistantGate::Chat);
    bool stoppedEarly_ = false, korean_ = false;
};
