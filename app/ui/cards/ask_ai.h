#pragma once
#include "core/app_engine.h"
#include "core/router.h"
#include "domain/assistant/assistant_gate.h"
#include "domain/assistant/assistant_prefill.h"
#include "ui.h"

/// Leads a question from another screen to the assistant, past what the assistant still needs.
class AskAi : public QObject {
    Q_OBJECT
public:
    using Prefill = std::function<AssistantPrefill &()>;
    AskAi(AssistantAccess &access, Prefill prefill, const Ui &ui) : access_(access), prefill_(prefill), ui_(ui) {}
    /// Nothing more happens once the button has gone.
    Q_INVOKABLE void ask(QObject *button, const QVariant &handoff) { lead(*button, *this, handoff.value<AssistantHandoff>()).start(); }

private:
    static Task<> lead(QObject &button, AskAi &self, AssistantHandoff handoff);
    static Task<bool> ready(QObject &button, AskAi &self);
    AssistantAccess &access_;
    const Prefill prefill_;
    const Ui &ui_;
};

REACHED_BY_NAME(AskAi, AskAi)
