#pragma once
#include "assistant_view_model.h"
#include "core/single_shot_timer.h"
#include "features/ai/setup/ai_setup.h"
#include "features/assistant/replies/reply_feedback.h"
#include "features/assistant/replies/reply_readings.h"
#include "features/assistant/sources/commons_pictures.h"
#include "ui/assistant/assistant_prefill.h"

struct AssistantScreenState {
    VALUE(AssistantScreenState)
    QML_VALUE_TYPE(assistantScreenState)
    FIELD(bool, ready) = false;  // the requested conversation is open
    // looks for the one that another page has asked for, while the last one is still open
    FIELD(bool, searching) = false;
};

/// The page or sheet around a conversation: setup, navigation, drafts, and actions on replies.
class AssistantScreen : public ViewModel {
    VIEW_MODEL(AssistantScreenState)
    Q_PROPERTY(AssistantViewModel *conversation READ conversation CONSTANT FINAL)
    Q_PROPERTY(AiSetup *setup READ setup CONSTANT FINAL)
    Q_PROPERTY(ReplyReadings *readings READ readings CONSTANT FINAL)
    Q_PROPERTY(ReplyFeedback *feedback READ feedback CONSTANT FINAL)
    Q_PROPERTY(CommonsPictures *commons READ commons CONSTANT FINAL)
public:
    /// The assistant's tab. Receives the questions of other pages.
    explicit AssistantScreen(Session &session);
    /// A sheet about the subject of the page below. `fresh` starts a new conversation.
    AssistantScreen(Session &session, AssistantHandoff about, bool fresh);
    ~AssistantScreen() override;

    AssistantViewModel *conversation() { return &conversation_; }
    AiSetup *setup();
    ReplyReadings *readings();
    ReplyFeedback *feedback();
    CommonsPictures *commons() { return &commons_; }

    /// Opens the list of conversations.
    Q_INVOKABLE void chooseConversation() { choose().detach(); }
    /// Completes the setup, or replaces the API key, and resends the last question.
    Q_INVOKABLE void setUpAndResend(bool replaceKey) { setUp(replaceKey).detach(); }
    Q_INVOKABLE void showEntry(const DictionaryEvidence &entry);

    /// Saves the draft.
    Q_INVOKABLE void saveDraft(const QString &text, const QList<QUrl> &files);

signals:
    /// Puts a question into the composer, without sending it. Empty if another page only asks for a
    /// conversation.
    void asked(const QString &question);
    /// Puts the saved draft into the composer.
    void restored(const QString &text, const QList<QUrl> &files);
    /// The learner switched to this tab.
    void entered();
    /// The learner opened another conversation.
    void chosen();

private:
    Task<> load(Run run) override;
    Task<> choose();
    Task<> setUp(bool replaceKey);
    bool canOpen();
    Task<> openInSheet(Run run);
    Task<> openInTab(AssistantHandoff about, Run run);
    Task<std::optional<QString>> keyFor(ChatScope scope, bool fresh);
    QString draftKey() const;
    void restoreDraft();
    void takeDraftOfSheet();
    void storeDraft();

    Session &session_;
    const std::unique_ptr<AssistantViewModel> own_;  // of a sheet, independent of that in the tab
    AssistantViewModel &conversation_;
    CommonsPictures commons_;
    const AssistantHandoff subject_;  // what a sheet was opened for
    const bool fresh_ = false;
    LatestOnly handoffs_;  // from other pages to the tab
    ChatDraft draft_;
    // throttles storing, so that a crash costs only what was typed in the last moment
    SingleShotTimer storeSoon_{std::chrono::milliseconds(500), [this] { storeDraft(); }};
};
