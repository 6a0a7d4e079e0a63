#include "dialogs.h"

Task<bool> confirm(Router &router, ConfirmDialogOptions question) {
    QVariantMap properties{{"title", question.title}, {"message", question.message},
        {"confirmLabel", question.confirmLabel}, {"destructive", question.destructive},
        {"calm", question.calm}, {"typingCancels", question.typingCancels}};
    if (!question.cancelLabel.isEmpty()) properties["cancelLabel"] = question.cancelLabel;
    if (!question.confirmKey.isEmpty()) properties["confirmKey"] = question.confirmKey;
    if (!question.iconName.isEmpty()) properties["iconName"] = question.iconName;
    const QVariant answer = co_await router.ask(
        "Kit/ConfirmPage", properties, question.about ? PageModel(*question.about) : PageModel());
    co_return answer.toBool();
}

Task<std::optional<QString>> prompt(Router &router, PromptDialogOptions question) {
    const QVariantMap properties{{"title", question.title}, {"hint", question.hint},
        {"initialValue", question.initialValue}, {"confirmLabel", question.confirmLabel},
        {"confirmKey", question.confirmKey}, {"fieldKey", question.fieldKey},
        {"maximumLength", question.maximumLength}, {"cancelKey", question.cancelKey}};
    const QVariant answer = co_await router.ask("Kit/PromptPage", properties);
    if (!answer.isValid()) co_return std::nullopt;
    co_return answer.toString();
}
