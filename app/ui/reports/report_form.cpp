#include "report_form.h"
#include "data/http/api_failure.h"

void ReportForm::submit(int choice, const QString &text) {
    const QString note = text.trimmed();
    if (choice < 0 && state_.question.choiceNeeded) emit refused(notices_.noChoice, Choice);
    else if (note.isEmpty()) emit refused(notices_.noNote, Note);
    else if (!busy()) send(choice, note).detach();
}

Task<> ReportForm::send(int choice, QString note) {
    const auto failure = co_await failureOf(sendUnlessArrived(choice, note));
    if (!failure) co_return emit sent();
    emit refused(answered(failure, 429) ? notices_.tooMany : notices_.failed);
}

/// If the response to the same report got lost, first checks whether it has arrived.
Task<> ReportForm::sendUnlessArrived(int choice, QString note) {
    if (const Attempt attempt{choice, note}; lastAttempt_ != attempt)
        lastAttempt_ = attempt, lastAttemptAt_ = momentNow();
    else if (co_await arrived_(note, lastAttemptAt_)) co_return;
    co_await send_(choice, note);
}
