/*
 * Builds the questions and notices for the sheets that send feedback, report a wordbook or report
 * an error in dictionary data. All of them end in ask(), which opens the form as a page, waits for
 * its result and thanks the learner if something was sent. Dictionary errors first pass through
 * showContentReportSheet and askWhatIsWrong, which add the labels and notices of such reports. The
 * sending itself is a lambda that calls a repository, so the form knows nothing of what it sends
 * to.
 */
#include "report_sheets.h"
#include "data_error_texts.h"
#include "feedback_texts.h"
#include "report_texts.h"

// The parameters are taken by value because they have to live in the coroutine while the page is
// open. The form calls back into this object through arrived(), so this object must outlive the
// form.
Task<bool> ReportSheets::ask(
    ReportQuestion question, ReportNotices notices, ReportForm::Send send) {
    const QVariant sent = co_await ui_.router.ask("Reports/ReportPage", {},
        std::make_unique<ReportForm>(question, notices, send,
            [this](QString note, Moment since) { return arrived(note, since); }));
    // A page that closes without a result gives an invalid QVariant, which reads as false. Then
    // nothing is said and the caller gets false.
    if (sent.toBool()) ui_.say(notices.sent);
    co_return sent.toBool();
}

// Looks for a note in the feedback history by its text and time. A failed request counts as not
// arrived, so no exception gets from here to the form.
Task<bool> ReportSheets::arrived(QString note, Moment since) {
    try {
        // Only this one page of the history is searched.
        const AuthoredFeedbackHistoryPage newest = co_await feedback_.history({}, {}, {});
        co_return std::ranges::any_of(newest.items, [&](const auto &item) {
            // The same text alone is not enough, since an older note may read the same. The
            // tolerance still accepts a note that is stamped slightly before `since`.
            return item.note == note && item.createdAt.moment() > since - clockTolerance;
        });
    } catch (const std::exception &) { co_return false; }
}

Task<bool> ReportSheets::showFeedbackSheet() {
    using Category = FeedbackRequestCategory;
    const FeedbackTexts texts(ui_.texts);
    // The order here is the order on the sheet, and the index of the chosen label leads back to
    // its value. The send lambda keeps its own copy of the list, because this function returns
    // before the learner answers.
    const QList<SegmentOption<Category>> categories{
        {Category::wordsWordbooks, texts.catWordsWordbooks()}, {Category::quiz, texts.catQuiz()},
        {Category::assistant, texts.catAssistant()}, {Category::dictionary, texts.catDictionary()},
        {Category::ttsWriting, texts.catTtsWriting()}, {Category::other, texts.catOther()}};
    QStringList choices;
    for (const auto &category : categories) choices += category.label;
    return ask({.title = texts.title(),
                   .description = texts.description(),
                   .choiceLabel = texts.categoryLabel(),
                   .choices = choices,
                   .hint = texts.placeholder(),
                   .submitLabel = texts.send(),
                   .choiceKey = "feedback-sheet-category",
                   .keyPrefix = "feedback-sheet",
                   .maximumLength = 2000,
                   .maximumLines = 5,
                   .choiceNeeded = false},
        {.noNote = texts.empty(),
            .sent = texts.sent(),
            .failed = texts.failed(),
            .tooMany = texts.failed()},
        [=, this](int choice, QString message) {
            // The category is optional, so a negative choice is sent as no category. Choice 1, for
            // example, sends Category::quiz.
            return feedback_.send(
                message, choice < 0 ? std::nullopt : std::optional(categories[choice].value));
        });
}

// This sheet offers no choices, so the lambda ignores the index and passes on only the note as the
// reason.
Task<bool> ReportSheets::showWordbookReportSheet(QString wordbookId) {
    const ReportTexts texts(ui_.texts);
    return ask({.title = texts.title(),
                   .description = texts.description(),
                   .hint = texts.placeholder(),
                   .submitLabel = texts.submit(),
                   .keyPrefix = "feedback-sheet",
                   .maximumLength = 2000,
                   .maximumLines = 5,
                   .choiceNeeded = false},
        {.noNote = FeedbackTexts(ui_.texts).empty(),
            .sent = texts.done(),
            .failed = texts.failed(),
            .tooMany = texts.failed()},
        [this, wordbookId](int, QString reason) { return wordbooks_.report(wordbookId, reason); });
}

// Overwrites the choice label, hint and submit label of the question. What a caller puts there is
// lost, while title, choices and keys stay as they were given.
Task<bool> ReportSheets::askWhatIsWrong(ReportQuestion question, ReportForm::Send send) {
    const DataErrorTexts texts(ui_.texts);
    question.choiceLabel = texts.detailLabel();
    question.hint = texts.placeholder();
    question.submitLabel = texts.submit();
    return ask(question,
        {.noChoice = texts.emptyDetail(),
            .noNote = texts.emptyNote(),
            .sent = texts.done(),
            .failed = texts.failed(),
            .tooMany = texts.tooMany()},
        send);
}

Task<bool> ReportSheets::showDictionaryErrorSheet(QList<SubmitErrorReportRequestDetail> details,
    std::optional<QString> dictionaryEntryId, std::optional<QString> kanjiCharacter,
    QString initialNote) {
    ContentReport<SubmitErrorReportRequestDetail> report{.title = DataErrorTexts(ui_.texts).title(),
        .description = DataErrorTexts(ui_.texts).description()};
    for (const auto detail : details) report.details.append({detail, labelOf(detail)});
    // The ids are captured by copy, since the report is sent long after this function has
    // returned.
    report.onSubmit = [=, this](auto detail, QString note) {
        return dictionary_.reportError(detail, dictionaryEntryId, kanjiCharacter, note);
    };
    report.keyPrefix = "data-error-sheet";
    report.initialNote = initialNote;
    return showContentReportSheet(report);
}

void ReportSheets::reportEntry(
    const QString &dictionaryEntryId, const QStringList &details, const QString &note) {
    using Detail = SubmitErrorReportRequestDetail;
    QList<Detail> offered;
    // The offered reasons follow this order and not that of `details`. Names that match none of
    // the three are ignored: "reading", "meaning" and "other" give meaning, then reading.
    for (const Detail detail : {Detail::meaning, Detail::example, Detail::reading})
        if (details.contains(wireName(detail))) offered += detail;
    // QML gets no result, so the task is detached and whether something was sent is dropped.
    showDictionaryErrorSheet(offered, nonEmpty(dictionaryEntryId), {}, note).detach();
}

// The default case takes in `reading` and whatever has no case of its own. A new detail needs a
// case here, or it appears under the label for readings.
QString ReportSheets::labelOf(SubmitErrorReportRequestDetail detail) const {
    const DataErrorTexts texts(ui_.texts);
    switch (detail) {
    case SubmitErrorReportRequestDetail::meaning: return texts.detailMeaning();
    case SubmitErrorReportRequestDetail::example: return texts.detailExample();
    case SubmitErrorReportRequestDetail::kanjiReading: return texts.detailKanjiReading();
    default: return texts.detailReading();
    }
}
