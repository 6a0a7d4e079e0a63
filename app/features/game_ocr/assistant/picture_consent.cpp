/*
 * Asks the learner before game pictures go to the selected AI provider, once for a single picture
 * or for a whole region. Both questions differ only in their texts and key, and share `agree` for
 * the button, the look and the final check. Nothing is stored here; the caller gets only the
 * answer.
 */
#include "picture_consent.h"
#include "dialogs.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "game_ocr_texts.h"
#include "session.h"
#include "ui.h"

/// The consent only applies to the provider named in the question.
static Task<bool> agree(Session &session, ConfirmDialogOptions question) {
    auto &settings = session.service<AiChatSettings>();
    const AiProvider provider = settings.provider.value();
    question.confirmLabel = GameOcrTexts(session.ui.texts).aiConfirmAction();
    question.iconName = "sparkles";
    question.calm = true;
    const bool agreed = co_await confirm(session.ui.router, question);
    // The settings are read again after the wait, because the provider may change while the dialog
    // is open. A yes to the former provider then counts as a no.
    co_return agreed &&provider == settings.provider.value();
}

Task<bool> agreeToSendPicture(Session &session) {
    const GameOcrTexts t(session.ui.texts);
    const AiProvider provider = session.service<AiChatSettings>().provider.value();
    return agree(session,
        {.title = t.aiConfirmTitle(),
            .message = t.aiConfirmMessage(labelOf(provider), vendorOf(provider)),
            .confirmKey = "game-ocr-ai-confirm"});
}

Task<bool> agreeToSendPictures(Session &session, QString region) {
    const GameOcrTexts t(session.ui.texts);
    const AiProvider provider = session.service<AiChatSettings>().provider.value();
    return agree(session,
        {.title = t.profileAiEnable(),
            .message = t.profileAiEnableMessage(labelOf(provider), region, vendorOf(provider)),
            .confirmKey = "game-profile-ai-enable"});
}
