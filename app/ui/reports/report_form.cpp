#include "report_form.h"
#include "data/http/api_failure.h"

void ReportForm::submit(int choice, const QString &text) {
    const QString note = text.trimmed();
    if (choice < 0 && state_.question.choiceNeeded) emit refused(notices_.noChoice);
    else if (note.isEmpty()) emit refused(notices_.noNote);
    else if (!state_.sending) send(choice, note).start();
}

Task<> ReportForm::send(int choice, QString note) {
    change([](auto &s) { s.sending = true; });
    std::exception_ptr failure;
    try {
        co_await send_(choice, note);
    } catch (const std::exception &) {
        failure = std::current_exception();
    }
    if (!failure) {
        emit sent();
        co_return;
    }
    change([](auto &s) { s.sending = false; });
    const auto answer = apiFailureOf(failure);
    emit refused(answer && answer->statusCode == 429 ? notices_.tooMany : notices_.failed);
}
