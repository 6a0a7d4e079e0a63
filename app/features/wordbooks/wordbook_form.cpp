#include "wordbook_form.h"
#include "common_texts.h"
#include "dialogs.h"
#include "domain/text/letters.h"
#include "ui.h"
#include "wordbook_failures.h"
#include "wordbooks_texts.h"

bool WordbookForm::differs(
    const QString &name, const QString &description, bool shared, const QStringList &tags) const {
    return name != before_.name || description != before_.description.value_or(QString()) ||
        shared != before_.shared || tags != before_.tags;
}

void WordbookForm::submit(
    const QString &name, const QString &description, bool shared, const QStringList &tags) {
    const CreateWordbookRequest wordbook{.description = description.trimmed(),
        .name = name.trimmed(),
        .shared = shared,
        .tags = tags};
    if (busy() || wordbook.name.isEmpty()) return;
    forgive();
    change([&](auto &next) {
        next.nameTooLong = limitIfExceeded(wordbook.name, 100);
        next.descriptionTooLong = limitIfExceeded(*wordbook.description, 100);
    });
    if (!state_.nameTooLong && !state_.descriptionTooLong) save(wordbook).start();
}

UpdateWordbookRequest WordbookForm::changesTo(const CreateWordbookRequest &wordbook) const {
    return {
        .description = ifChanged(*wordbook.description, before_.description.value_or(QString())),
        .name = ifChanged(wordbook.name, before_.name),
        .shared = ifChanged(wordbook.shared, before_.shared),
        .tags = ifChanged(wordbook.tags, before_.tags)};
}

Task<> WordbookForm::save(CreateWordbookRequest wordbook) {
    const WordbooksTexts texts = ui_.texts.wordbooks();
    const bool isNew = before_.id.isEmpty();
    if (isNew) wordbook.description = nonEmpty(*wordbook.description);
    const auto failure = co_await failureOf(
        isNew ? wordbooks_.create(wordbook) : wordbooks_.update(before_.id, changesTo(wordbook)));
    if (!isNew && isWordbookGoneError(failure)) co_return;  // its page shows that
    if (failure)
        co_return ui_.warn(wordbookErrorMessage(
            ui_.texts, failure, isNew ? texts.createFailed() : texts.updateFailed()));
    ui_.say(isNew ? texts.wordbookCreated() : texts.wordbookUpdated());
    emit saved();
}

Task<> WordbookForm::askAndRemove() {
    const WordbooksTexts texts = ui_.texts.wordbooks();
    const bool agreed = co_await confirm(ui_.router,
        {.title = texts.deleteConfirmTitle(),
            .message = texts.deleteConfirmMessage(),
            .confirmLabel = ui_.texts.common().delete_(),
            .iconName = "trash-2",
            .destructive = true});
    if (!agreed) co_return;
    const auto failure = co_await failureOf(wordbooks_.remove(before_.id));
    if (!failure) ui_.say(texts.wordbookDeleted());
    else if (!isWordbookGoneError(failure)) ui_.warn(texts.deleteFailed());
}
