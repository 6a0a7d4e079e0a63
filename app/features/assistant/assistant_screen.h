#pragma once
#include "ai_setup.h"
#include "assistant_view_model.h"
#include "commons_pictures.h"
#include "reply_feedback.h"
#include "reply_readings.h"
#include "ui/assistant/assistant_prefill.h"

struct AssistantScreenState {
    VALUE(AssistantScreenState)
    QML_VALUE_TYPE(assistantScreenState)
    FIELD(bool, ready) = false;  // the conversation that was asked for is open
};

/// What stands around the conversation with the assistant: the steps before it, the way to it, and
/// what can be done with its replies.
class AssistantScreen : public ViewModel {
    VIEW_MODEL(AssistantScreenState)
    Q_PROPERTY(AssistantViewModel *conversation READ conversation CONSTANT FINAL)
    Q_PROPERTY(AiSetup *setup READ setup CONSTANT FINAL)
    Q_PROPERTY(ReplyReadings *readings READ readings CONSTANT FINAL)
    Q_PROPERTY(ReplyFeedback *feedback READ feedback CONSTANT FINAL)
    Q_PROPERTY(CommonsPictures *commons READ commons CONSTANT FINAL)
public:
    /// In its tab. What other pages would like to ask arrives here.
    explicit AssistantScreen(Session &session);
    /// Above another page, about what stands there. `fresh`: in a conversation of its own.
    AssistantScreen(Session &session, AssistantHandoff about, bool fresh);
    ~AssistantScreen() override;

    AssistantViewModel *conversation() { return &conversation_; }
    AiSetup *setup();
    ReplyReadings *readings();
    ReplyFeedback *feedback();
    CommonsPictures *commons() { return &commons_; }

    /// Shows the learner's conversations.
    Q_INVOKABLE void chooseSession() { choose().start(); }
    /// Asks for what is missing, or for another key, and sends the last question again.
    Q_INVOKABLE void setUpAndResend(bool replaceKey) { setUp(replaceKey).start(); }
    Q_INVOKABLE void showEntry(const DictionaryEvidence &entry);

    /// Keeps what the learner has begun to write, until they come back.
    Q_INVOKABLE void keepDraft(const QString &text, const QList<QUrl> &files);

signals:
    /// A question for the composer. The learner sends it.
    void asked(const QString &question);
    /// Files that go with it.
    void attached(const QList<QUrl> &files);
    /// The learner comes from another tab.
    void entered();
    /// Another conversation is open, and the learner goes on there.
    void chosen();

private:
    struct Wish {
        AssistantHandoff about;
        bool fresh = false;
    };
    Task<> load(Run run) override;
    Task<> choose();
    Task<> setUp(bool replaceKey);
    bool mayBegin();
    Task<> takeUp(Wish wish, Run run);
    Task<std::optional<QString>> keyFor(ChatScope scope, bool fresh);
    QString composer() const;
    void keepDrafts();
    void bringDraft();
    void storeDraft();

    Session &session_;
    const std::unique_ptr<AssistantViewModel> own_;  // of the sheet: the tab stays where it is
    AssistantViewModel &conversation_;
    CommonsPictures commons_;
    std::optional<Wish> wish_;  // of the sheet
    LatestOnly wishes_;
    ChatDraft draft_;
    QTimer draftSaveTimer_;
};
