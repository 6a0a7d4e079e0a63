#pragma once
#include "core/router.h"

/// A yes-or-no question. What is left empty is as in every other.
struct ConfirmDialogOptions {
    QString title, message, confirmLabel;
    QString cancelLabel = {}, confirmKey = {};
    QString iconName = {};
    bool destructive = false;
    bool calm = false;  // nothing to be afraid of: the icon takes the accent colour
    // names the question, for whoever may have to take it back: `router.close(about)`
    QObject *about = nullptr;
};

/// True only when the learner agreed.
Task<bool> confirm(Router &router, ConfirmDialogOptions question);

/// A question that is answered with a line of text.
struct PromptDialogOptions {
    QString title, hint, initialValue, confirmLabel, confirmKey, fieldKey;
    int maximumLength = 100;
    QString cancelKey = "quelta-prompt-cancel";
};

/// The text without white space around it, or nothing when the learner did not answer.
Task<std::optional<QString>> prompt(Router &router, PromptDialogOptions question);
