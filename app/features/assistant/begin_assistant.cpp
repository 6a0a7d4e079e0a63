#include "assistant_screen.h"
#include "chat_session_store.h"
#include "core/router.h"
#include "session.h"
#include "ui.h"

/// The assistant above the page that asks for it, until the learner closes it.
static Task<> showAssistantSheet(QObject &, Session &session, AssistantHandoff about, bool fresh) {
    co_await session.ui.router.ask("Assistant/AssistantSheet", {}, std::make_unique<AssistantScreen>(session, about, fresh));
}

/// Shows other pages the way to the assistant. The conversations leave this device with the learner.
void beginAssistant(Session &session) {
    session.finishFirst([&session] { return session.the<ChatSessionStore>().clear(); });
    auto &access = session.the<AssistantAccess>();
    access.busy = [&session] {
        const AssistantState &state = session.the<AssistantViewModel>().state();
        return state.streaming || state.running;
    };
    access.showAssistantSheet = [&session](AssistantHandoff about, bool fresh) { return showAssistantSheet(session, session, about, fresh); };
}
