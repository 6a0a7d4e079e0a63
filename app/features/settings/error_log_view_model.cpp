#include "error_log_view_model.h"
#include "data/local/error_log.h"
#include "settings_texts.h"
#include <QClipboard>
#include <QGuiApplication>

ErrorLogViewModel::ErrorLogViewModel(const ErrorLog &log, const Ui &ui)
    : ViewModel(Ready), ui_(ui) {
    publish({.entries = log.entries()});
}

void ErrorLogViewModel::copy() const {
    QGuiApplication::clipboard()->setText(state_.entries.join('\n'));
    ui_.say(SettingsTexts(ui_.texts).errorLogCopied());
}
