#include "picture_consent.h"
#include "ai_chat_settings.h"
#include "dialogs.h"
#include "l10n/texts.h"
#include "session.h"
#include "ui.h"

/// The question is about this provider: nothing goes to another one.
Task<bool> agreeToSendPicture(Session &session) {
    const GameOcrTexts t = session.ui.texts.gameOcr();
    auto &settings = session.the<AiChatSettings>();
    const AiProvider provider = settings.provider.value();
    const bool agreed = co_await confirm(session.ui.router, {.title = t.aiConfirmTitle(), .message = t.aiConfirmMessage(labelOf(provider), vendorOf(provider)),
                                                             .confirmLabel = t.aiConfirmAction(), .confirmKey = "game-ocr-ai-confirm", .iconName = "sparkles", .calm = true});
    co_return agreed && provider == settings.provider.value();
}
