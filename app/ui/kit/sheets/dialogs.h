#pragma once
#include "core/router.h"

/// Options of a confirmation dialog. Empty ones have defaults.
struct ConfirmDialogOptions {
    QString title, message, confirmLabel;
    QString cancelLabel = {}, confirmKey = {};
    QString iconName = {};
    bool destructive = false;
    bool calm = false;           // shows the icon in the accent colour instead of as a warning
    bool typingCancels = false;  // somebody who doesn't look may be typing into another page
    // identifies the dialog, to close it from outside: `router.close(about)`
    QObject *about = nullptr;
};

/// Returns false if the dialog was cancelled or dismissed.
Task<bool> confirm(Router &router, ConfirmDialogOptions question);

/// Options of a dialog with a text field.
struct PromptDialogOptions {
    QString title, hint, initialValue, confirmLabel, confirmKey, fieldKey;
    int maximumLength = 100;
    QString cancelKey = "quelta-prompt-cancel";
};

/// Returns the trimmed text, or nothing if the dialog was cancelled.
Task<std::optional<QString>> prompt(Router &router, PromptDialogOptions question);
