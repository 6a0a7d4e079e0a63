/*
 * Hands out one shared Conversation for each session key, so everyone who displays it sees the
 * same state, and passes on its signals.
 */
#include "open_conversations.h"
#include "session.h"

OpenConversations::OpenConversations(Session &session) : session_(session) {
    // created first and so destroyed last, since conversations save their state at the end
    session.service<ChatSessionStore>();
}

ChatScope OpenConversations::scopeOf(const ChatSessionMeta &meta) const {
    const auto open = std::ranges::find(all_, meta.key, [](const auto &each) { return each->key; });
    return open == all_.end() ? scopeForSessionMeta(meta) : (*open)->scope();
}

std::shared_ptr<Conversation> OpenConversations::at(const ChatScope &scope, const QString &key) {
    // A use count of 1 means that only this list still holds it. One that isn't idle is kept even
    // when nobody displays it.
    std::erase_if(all_, [](const auto &each) { return each.use_count() == 1 && each->isIdle(); });
    const auto open = std::ranges::find(all_, key, [](const auto &each) { return each->key; });
    // An open conversation keeps its own scope; the one passed in is ignored.
    if (open != all_.end()) return *open;
    const auto &made = all_.emplace_back(std::make_shared<Conversation>(session_, scope, key));
    connect(made.get(), &Conversation::asked, this, [this, key] { emit asked(key); });
    connect(made.get(), &Conversation::progressed, this, &OpenConversations::progressed);
    return made;
}

Task<> OpenConversations::finish() {
    // All are told to stop before the wait begins, rather than one after another.
    for (const auto &each : all_) each->stop();
    return idle();
}

bool OpenConversations::isAnyBusy() const {
    return std::ranges::any_of(all_, [](const auto &each) { return each->isBusy(); });
}
