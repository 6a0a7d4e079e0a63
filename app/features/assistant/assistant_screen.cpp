#include "assistant_screen.h"
#include "common_texts.h"
#include "core/router.h"
#include "core/waiting.h"
#include "features/assistant/conversations/conversations_view_model.h"
#include "features/assistant/prompts/chat_context.h"
#include "features/assistant/sources/entry_examples.h"
#include "session.h"
#include "ui.h"
#include "ui/assistant/assistant_tab_entry.h"

using namespace std::chrono_literals;

AssistantScreen::AssistantScreen(Session &session)
    : ViewModel(Ready),
      session_(session),
      conversation_(session.service<AssistantViewModel>()),
      commons_(*session.platform.web, session.platform.server) {
    state_.ready = true;
    connect(&session.service<AssistantTabEntry>(), &AssistantTabEntry::entered, this,
        &AssistantScreen::entered);
    auto &prefill = session.service<AssistantPrefill>();
    const auto take = [this, &prefill] {
        if (const auto about = prefill.take()) openInTab(*about, handoffs_.start()).detach();
    };
    // asynchronous, since the navigation to this page would close a sheet that this opens
    connect(&prefill, &AssistantPrefill::offered, this, take, Qt::QueuedConnection);
    const auto begin = [this, take] {
        restoreDraft();
        connect(&conversation_, &ViewModel::changed, this, [this] {
            if (draft_.sessionKey != conversation_.state().sessionId)
                saveDraft(draft_.text, draft_.files);
        });
        take();
    };
    // after the construction of the page
    QMetaObject::invokeMethod(this, begin, Qt::QueuedConnection);
}

AssistantScreen::AssistantScreen(Session &session, AssistantHandoff about, bool fresh)
    : session_(session),
      own_(std::make_unique<AssistantViewModel>(
          session, GeneralScope(), newSessionKeyFor(GeneralScope(), momentNow()))),
      conversation_(*own_),
      commons_(*session.platform.web, session.platform.server),
      subject_(std::move(about)),
      fresh_(fresh) {
    connect(setup(), &ViewModel::changed, this, [this] {
        if (canOpen() && status() == Ready && !isBeingReplaced()) reload();
    });
}

AssistantScreen::~AssistantScreen() {
    if (storeSoon_.isActive()) storeDraft();
}

AiSetup *AssistantScreen::setup() { return &session_.service<AiSetup>(); }
ReplyReadings *AssistantScreen::readings() { return &session_.service<ReplyReadings>(); }
ReplyFeedback *AssistantScreen::feedback() { return &session_.service<ReplyFeedback>(); }

/// A sheet opens its conversation when the assistant is set up. The setup needs no server.
bool AssistantScreen::canOpen() { return !state_.ready && setup()->gate() == AssistantGate::Chat; }

Task<> AssistantScreen::load(Run run) {
    if (canOpen()) co_await openInSheet(run);
    finishLoading();
}

Task<> AssistantScreen::openInSheet(Run) {
    const ChatScope scope = co_await resolveScope(session_, subject_.scope);
    const auto key = co_await keyFor(scope, fresh_);
    if (!key) co_return session_.ui.router.close(this);  // the selection was cancelled
    conversation_.openSession(scope, *key);
    restoreDraft();
    emit asked(subject_.question.value_or(""));
    change([](AssistantScreenState &state) { state.ready = true; });
}

/// Opens the conversation for another page. Its question stays in the composer if the selection is
/// cancelled.
Task<> AssistantScreen::openInTab(AssistantHandoff about, Run) {
    const auto search = [this](bool on) {
        change([on](AssistantScreenState &state) { state.searching = on; });
    };
    const auto found = resolveScope(session_, about.scope);
    search(!co_await waitWithTimeout(*this, 300ms, found));
    std::optional<ChatScope> scope;
    try {
        scope = co_await found;
    } catch (const std::exception &) {
        session_.ui.warn(CommonTexts(session_.ui.texts).loadFailed());
    }
    search(false);
    if (!scope) co_return;
    const auto key = co_await keyFor(*scope, false);
    emit asked(about.question.value_or(""));
    if (!key) co_return;
    conversation_.openSession(*scope, *key);
    emit chosen();
}

static bool isAbout(const ChatSessionMeta &meta, const ChatScope &scope) {
    if (meta.scopeKind != wireName(kindOf(scope))) return false;
    const auto *quiz = std::get_if<QuizScope>(&scope);
    if (!quiz) return meta.entityId == sessionEntityIdFor(scope);
    return meta.entityId == quiz->sessionId ||
        (quiz->studyDate && quiz->studyDate == studyDateIn(meta.key));
}

/// Returns the conversation for a scope. A quiz has one; for other scopes the learner may choose
/// from several. Conversations without questions count as new, but may have a draft.
Task<std::optional<QString>> AssistantScreen::keyFor(ChatScope scope, bool fresh) {
    QList<ChatSessionMeta> others;
    QString newest, unused;
    for (const ChatSessionMeta &meta : session_.service<ChatSessionStore>().sessionIndex()) {
        if (fresh || !isAbout(meta, scope)) continue;
        if (newest.isEmpty()) newest = meta.key;
        if (meta.messageCount) others += meta;
        else if (unused.isEmpty()) unused = meta.key;
    }
    if (kindOf(scope) == ChatScopeKind::quiz)
        co_return newest.isEmpty() ? sessionKeyFor(scope) : newest;
    if (unused.isEmpty()) unused = newSessionKeyFor(scope, momentNow());
    if (others.isEmpty()) co_return unused;
    auto rows = std::make_unique<Rows<ChatSessionMeta>>(nullptr, &ChatSessionMeta::key);
    rows->show(others);
    const QVariant chosen =
        co_await session_.ui.router.ask("Assistant/ConversationPicker", {}, std::move(rows));
    if (!chosen.isValid()) co_return std::nullopt;
    co_return chosen.toString().isEmpty() ? unused : chosen.toString();
}

/// The tab has one draft, and sheets one per conversation.
QString AssistantScreen::draftKey() const { return own_ ? own_->state().sessionId : tabDraftKey; }

void AssistantScreen::restoreDraft() {
    draft_ = session_.service<ChatSessionStore>().draft(draftKey());
    if (draft_.isEmpty()) return;
    conversation_.open(draft_.sessionKey);
    emit restored(draft_.text, draft_.files);
}

/// At once if the former draft was sent, or is in another conversation now.
void AssistantScreen::saveDraft(const QString &text, const QList<QUrl> &files) {
    const ChatDraft before = std::exchange(draft_, {text, files, conversation_.state().sessionId});
    if (!before.text.isEmpty() && (draft_.isEmpty() || draft_.sessionKey != before.sessionKey))
        storeDraft();
    else if (!storeSoon_.isActive()) storeSoon_.start();
}

/// The conversation of a draft is in the list, even if it has no question yet.
void AssistantScreen::storeDraft() {
    auto &store = session_.service<ChatSessionStore>();
    const ChatScope &scope = conversation_.state().scope;
    if (own_ && !draft_.isEmpty())
        store.ensureSession(draft_.sessionKey, kindOf(scope), {}, sessionEntityIdFor(scope));
    store.saveDraft(draftKey(), draft_);
}

Task<> AssistantScreen::choose() {
    const QVariant key = co_await session_.ui.router.ask("Assistant/ConversationsSheet", {},
        std::make_unique<ConversationsViewModel>(session_, conversation_.state().sessionId));
    if (!key.isValid()) co_return;
    conversation_.open(key.toString());
    takeDraftOfSheet();
    emit chosen();
}

/// A draft that was written in a sheet, which may never open again.
void AssistantScreen::takeDraftOfSheet() {
    auto &store = session_.service<ChatSessionStore>();
    const QString key = conversation_.state().sessionId;
    const ChatDraft left = store.draft(key);
    if (left.isEmpty() || !draft_.isEmpty()) return;
    draft_ = left;
    storeDraft();
    store.saveDraft(key, {});
    emit restored(left.text, left.files);
}

Task<> AssistantScreen::setUp(bool replaceKey) {
    if (co_await setup()->run(replaceKey)) conversation_.resend();
}

void AssistantScreen::showEntry(const DictionaryEvidence &entry) {
    session_.ui.router
        .ask("Assistant/DictionaryEntrySheet", {}, std::make_unique<EntryExamples>(session_, entry))
        .detach();
}
