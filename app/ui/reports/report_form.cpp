#include "report_form.h"
#include "data/http/api_failure.h"

void ReportForm::submit(int choice, const QString &text) {
    const QString note = text.trimmed();
    if (choice < 0 && state_.question.choiceNeeded) emit refused(notices_.noChoice);
    else if (note.isEmpty()) emit refused(notices_.noNote);
    else if (!busy()) send(choice, note).start();
}

Task<> ReportForm::send(int choice, QString note) {
    const auto failure = co_await failureOf(send_(choice, note));
    if (!failure) co_return emit sent();
    emit refused(answered(failure, 429) ? notices_.tooMany : notices_.failed);
}
