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
    try {
        co_await send_(choice, note);
    } catch (const std::exception &) {
        const auto answer = apiFailureOf(std::current_exception());
        change([](auto &s) { s.sending = false; });
        emit refused(answer && answer->statusCode == 429 ? notices_.tooMany : notices_.failed);
        co_return;
    }
    emit sent();
}
