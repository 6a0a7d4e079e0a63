/*
 * Declares the sheets for feedback and reports, and the generic report that one of them takes. C++
 * callers await a Task<bool>, while QML calls reportEntry and gets no answer. A ContentReport
 * carries typed reasons, which showContentReportSheet turns into plain labels for the form and
 * back into a typed value on sending.
 */
#pragma once
#include "core/app_engine.h"
#include "data/repositories/dictionary_repository.h"
#include "data/repositories/feedback_repository.h"
#include "data/repositories/wordbook_repository.h"
#include "option_picker.h"
#include "report_form.h"
#include "ui.h"

/// An error report with possible reasons and a note.
template <class Detail>
struct ContentReport {
    QString title, description;
    QList<SegmentOption<Detail>> details;
    // Receives the chosen value itself, not its place in `details`.
    std::function<Task<>(Detail, QString note)> onSubmit;
    QString keyPrefix;
    QString initialNote = {};
};

/// Sheets for feedback and reports. They return whether something was sent.
class ReportSheets : public QObject {
    Q_OBJECT
public:
    ReportSheets(QueltaApiClient &api, const Ui &ui)
        : ui_(ui), feedback_(api), wordbooks_(api), dictionary_(api) {}

    Task<bool> showFeedbackSheet();
    /// Reports a shared wordbook.
    Task<bool> showWordbookReportSheet(QString wordbookId);
    /// Reports an error in a dictionary entry or kanji.
    Task<bool> showDictionaryErrorSheet(QList<SubmitErrorReportRequestDetail> details,
        std::optional<QString> dictionaryEntryId, std::optional<QString> kanjiCharacter = {},
        QString initialNote = {});
    /// The same for QML. `details` are "meaning", "example" and "reading".
    Q_INVOKABLE void reportEntry(
        const QString &dictionaryEntryId, const QStringList &details, const QString &note = {});
    // Works for whatever type the reasons have, since only their labels go to the form. The report
    // is copied into the lambda and so lasts as long as the form can send.
    template <class Detail>
    Task<bool> showContentReportSheet(ContentReport<Detail> report) {
        // The labels must stay in the order of `details`, because the form answers with an index.
        // Leaving one out would shift all the reasons after it.
        QStringList choices;
        for (const auto &detail : report.details) choices += detail.label;
        return askWhatIsWrong({.title = report.title,
                                  .description = report.description,
                                  .choices = choices,
                                  .initialNote = report.initialNote,
                                  .choiceKey = report.keyPrefix + "-detail",
                                  .keyPrefix = report.keyPrefix},
            [report](int choice, QString note) {
                // With the details meaning, example and reading, choice 2 submits the value of
                // reading.
                return report.onSubmit(report.details[choice].value, note);
            });
    }

private:
    Task<bool> askWhatIsWrong(ReportQuestion question, ReportForm::Send send);
    Task<bool> ask(ReportQuestion question, ReportNotices notices, ReportForm::Send send);
    Task<bool> arrived(QString note, Moment since);
    QString labelOf(SubmitErrorReportRequestDetail detail) const;

    // Kept as a reference, so the Ui must outlive this object. The repositories below are its own,
    // each built on the API client from the constructor.
    const Ui &ui_;
    FeedbackRepository feedback_;
    WordbookRepository wordbooks_;
    DictionaryRepository dictionary_;
};

REGISTER_QML_SINGLETON(Reports, ReportSheets)
