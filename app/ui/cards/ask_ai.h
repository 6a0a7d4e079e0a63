#pragma once
#include "core/app_engine.h"
#include "core/router.h"
#include "session.h"
#include "ui.h"
#include "ui/assistant/assistant_access.h"

/// Opens the assistant with a question from another page, after its setup if necessary.
class AskAi : public QObject {
    Q_OBJECT
public:
    AskAi(const std::unique_ptr<Session> &session, const Ui &ui) : session_(session), ui_(ui) {}
    /// Cancelled if the button is destroyed.
    Q_INVOKABLE void ask(QObject *button, const QVariant &handoff) {
        lead(*button, *this, handoff.value<AssistantHandoff>()).detach();
    }
    /// Opens the assistant in a sheet above the current page. The button is `asking` until that is
    /// closed.
    Q_INVOKABLE void askHere(QObject *button, const QVariant &handoff) {
        show(*button, *this, handoff.value<AssistantHandoff>()).detach();
    }

private:
    static Task<> show(QObject &button, AskAi &self, AssistantHandoff handoff);
    static Task<> lead(QObject &button, AskAi &self, AssistantHandoff handoff);
    static Task<bool> ready(QObject &button, AskAi &self);
    const std::unique_ptr<Session> &session_;
    const Ui &ui_;
};

REGISTER_QML_SINGLETON(AskAi, AskAi)
