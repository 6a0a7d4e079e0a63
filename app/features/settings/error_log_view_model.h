#pragma once
#include "core/view_model.h"
#include "ui.h"

class ErrorLog;

struct ErrorLogState {
    VALUE(ErrorLogState)
    QML_VALUE_TYPE(errorLogState)
    FIELD(QStringList, entries);  // the newest first
};

/// The error log, for support requests.
class ErrorLogViewModel : public ViewModel {
    VIEW_MODEL(ErrorLogState)
public:
    ErrorLogViewModel(const ErrorLog &log, const Ui &ui);
    /// Copies all entries to the clipboard.
    Q_INVOKABLE void copy() const;

private:
    const Ui &ui_;
};
