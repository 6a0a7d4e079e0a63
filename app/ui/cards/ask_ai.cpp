#include "ask_ai.h"
#include "ai_chat_texts.h"
#include "ai_gate_texts.h"
#include "dialogs.h"

Task<bool> AskAi::ready(QObject &, AskAi &self) {
    const auto &access = self.session_->service<AssistantAccess>();
    switch (access.gate()) {
    case AssistantGate::Chat:
    case AssistantGate::KeyChecking: co_return true;
    case AssistantGate::ConsentMissing:
    case AssistantGate::KeyMissing: co_return co_await access.runAiSetupFlow();
    case AssistantGate::Intro: break;
    }
    const bool agreed = co_await confirm(self.ui_.router,
        {.title = AiGateTexts(self.ui_.texts).askAiIntroTitle(),
            .message = AiGateTexts(self.ui_.texts).askAiIntroBody(),
            .confirmLabel = AiChatTexts(self.ui_.texts).introButton(),
            .iconName = "sparkles",
            .calm = true});
    if (agreed) self.ui_.router.push("/settings/ai-model");
    co_return false;
}

Task<> AskAi::lead(QObject &button, AskAi &self, AssistantHandoff handoff) {
    const bool mayAsk = co_await ready(button, self);
    if (!mayAsk || !self.session_) co_return;
    self.session_->service<AssistantPrefill>().offer(handoff);
    self.ui_.router.go("/assistant");
}

Task<> AskAi::show(QObject &button, AskAi &self, AssistantHandoff handoff) {
    button.setProperty("asking", true);
    co_await self.session_->service<AssistantAccess>().showAssistantSheet(handoff, false);
    button.setProperty("asking", false);
}
