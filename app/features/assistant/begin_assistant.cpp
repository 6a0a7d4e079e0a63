#include "chat_session_store.h"
#include "session.h"

/// The conversations leave this device with the learner.
void beginAssistant(Session &session) {
    session.finishFirst([&session] { return session.the<ChatSessionStore>().clear(); });
}
