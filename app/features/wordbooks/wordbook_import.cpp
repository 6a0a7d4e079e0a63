#include "wordbook_import.h"
#include "dialogs.h"
#include "report_sheets.h"
#include "report_texts.h"
#include "session.h"
#include "ui.h"
#include "wordbook_failures.h"
#include "wordbooks_texts.h"

WordbookImport::WordbookImport(
    Session &session, ReportSheets &reports, const WordbookImportArgs &args)
    : wordbooks_(session.service<WordbookRepository>()),
      reports_(reports),
      ui_(session.ui),
      copy_{{"name", args.wordbook.name},
          {"description", args.wordbook.description.value_or(QString())}} {
    change([&](auto &next) {
        next.wordbook = args.wordbook;
        next.subscribed = args.isSubscribed;
    });
    connect(&wordbooks_, &WordbookRepository::removed, this, [this](const QString &id) {
        if (id != state_.wordbook.id) return;
        ui_.say(WordbooksTexts(ui_.texts).wordbookUnavailable());
        ui_.router.close(this);
    });
}

Task<WordbookImport::Page> WordbookImport::fetch(int offset, int wanted) {
    const WordListResponse page = co_await wordbooks_.words(state_.wordbook.id, wanted, offset);
    change([&](auto &next) { next.wordbook.wordCount = page.totalCount; });
    co_return {page.words, page.totalCount};
}

template <class T>
Task<std::exception_ptr> WordbookImport::run(
    Action action, Task<T> work, QString done, QString failed) {
    change([&](auto &next) { next.action = action; });
    const auto failure = co_await failureOf(work);
    if (isNotFound(failure)) co_return failure;  // the page has told it and closes
    if (failure) ui_.warn(failure, wordbookErrorMessage(ui_.texts, failure, failed));
    else ui_.say(done);
    co_return failure;
}

Task<> WordbookImport::takeSubscription() {
    const WordbooksTexts texts(ui_.texts);
    const auto failure = co_await run(Subscribe, wordbooks_.subscribe(state_.wordbook.id),
        texts.subscribeSuccess(), texts.subscribeFailed());
    if (!failure) ui_.router.close(this);
}

Task<> WordbookImport::endSubscription() {
    const WordbooksTexts texts(ui_.texts);
    const auto failure = co_await run(Subscribe, wordbooks_.unsubscribe(state_.wordbook.id),
        texts.unsubscribeSuccess(), texts.unsubscribeFailed());
    if (!failure) change([](auto &next) { next.subscribed = false; });
}

/// Asks again after a failure, such as a name that is taken, unless the learner has left.
Task<> WordbookImport::askAndCopy() {
    const WordbooksTexts texts(ui_.texts);
    const QString here = ui_.router.location();
    std::exception_ptr failure;
    do {
        const QVariant typed = co_await ui_.router.ask("Wordbooks/CopyWordbookSheet", copy_);
        if (!typed.isValid()) co_return;
        copy_ = typed.toMap();
        const auto copy = wordbooks_.copy(state_.wordbook.id, copy_["name"].toString(),
            nonEmpty(copy_["description"].toString()));
        failure = co_await run(Copy, copy, texts.copySuccess(), texts.copyFailed());
    } while (failure && !isNotFound(failure) && hasPage() && ui_.router.location() == here);
    if (!failure) ui_.router.close(this);
}

Task<> WordbookImport::askAndBlock() {
    const ReportTexts texts(ui_.texts);
    const QString nickname = state_.wordbook.ownerNickname.value_or(QString());
    const bool agreed = co_await confirm(ui_.router,
        {.title = nickname.isEmpty() ? texts.blockAction() : texts.blockTitle(nickname),
            .message = texts.blockDescription(),
            .confirmLabel = texts.blockConfirm(),
            .iconName = "ban",
            .destructive = true});
    if (!agreed) co_return;
    change([](auto &next) { next.action = Block; });
    const auto failure = co_await failureOf(wordbooks_.blockOwner(state_.wordbook.ownerId));
    if (failure) co_return ui_.warn(failure, texts.blockFailed());
    ui_.say(texts.blockDone());
    ui_.router.close(this);
}

Task<> WordbookImport::askAndReport() {
    const bool sent = co_await reports_.showWordbookReportSheet(state_.wordbook.id);
    if (sent) ui_.router.close(this);
}
