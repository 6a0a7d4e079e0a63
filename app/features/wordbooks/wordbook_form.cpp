#include "wordbook_form.h"
#include "common_texts.h"
#include "core/rebase.h"
#include "dialogs.h"
#include "domain/text/letters.h"
#include "ui.h"
#include "wordbook_failures.h"
#include "wordbooks_texts.h"

static constexpr int longest = 100;  // name or description

static CreateWordbookRequest valuesOf(const WordbookResponse &wordbook) {
    return {.description = wordbook.description.value_or(QString()),
        .name = wordbook.name,
        .shared = wordbook.shared,
        .tags = wordbook.tags};
}

bool WordbookForm::differs(
    const QString &name, const QString &description, bool shared, const QStringList &tags) const {
    return valuesOf(before_) !=
        CreateWordbookRequest{
            .description = description, .name = name, .shared = shared, .tags = tags};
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
        next.nameTooLong = limitIfExceeded(wordbook.name, longest, before_.name);
        next.descriptionTooLong =
            limitIfExceeded(*wordbook.description, longest, before_.description.value_or(""));
    });
    if (!state_.nameTooLong && !state_.descriptionTooLong) save(wordbook).detach();
}

/// Keeps what another device has written since the form was opened.
Task<> WordbookForm::send(CreateWordbookRequest wordbook) {
    const CreateWordbookRequest newest = valuesOf(co_await wordbooks_.get(before_.id));
    CreateWordbookRequest before = editedSince(valuesOf(before_), sent_, newest);
    before.description = before_.description.value_or("");
    for (const CreateWordbookRequest &each : std::as_const(sent_))
        before.description =
            textEditedSince(*before.description, *each.description, *newest.description);
    CreateWordbookRequest merged = rebase(wordbook, before, newest);
    merged.tags = rebaseTags(wordbook.tags, before.tags, newest.tags);
    const QString both =
        rebaseText(*wordbook.description, *before.description, *newest.description);
    if (!limitIfExceeded(both, longest)) merged.description = both;
    sent_ += merged;
    co_await wordbooks_.update(before_.id,
        {.description = ifChanged(*merged.description, *newest.description),
            .name = ifChanged(merged.name, newest.name),
            .shared = ifChanged(merged.shared, newest.shared),
            .tags = ifChanged(merged.tags, newest.tags)});
    sent_.clear();
}

Task<> WordbookForm::save(CreateWordbookRequest wordbook) {
    const WordbooksTexts texts(ui_.texts);
    const bool isNew = before_.id.isEmpty();
    if (isNew) wordbook.description = nonEmpty(*wordbook.description);
    if (isNew && firstName_.isEmpty()) firstName_ = wordbook.name;
    const auto failure = isNew ? co_await failureOf(wordbooks_.create(wordbook, firstName_))
                               : co_await failureOf(send(wordbook));
    if (!isNew && isNotFound(failure)) co_return;  // its page shows that
    if (failure)
        co_return ui_.warn(failure,
            wordbookErrorMessage(
                ui_.texts, failure, isNew ? texts.createFailed() : texts.updateFailed()));
    ui_.say(isNew ? texts.wordbookCreated() : texts.wordbookUpdated());
    emit saved();
}

Task<> WordbookForm::askAndRemove() {
    const WordbooksTexts texts(ui_.texts);
    const QString others = before_.shared ? "\n\n" + texts.deleteSharedMessage() : QString();
    const bool agreed = co_await confirm(ui_.router,
        {.title = texts.deleteConfirmTitle(),
            .message = texts.deleteConfirmMessage() + others,
            .confirmLabel = CommonTexts(ui_.texts).delete_(),
            .iconName = "trash-2",
            .destructive = true});
    if (!agreed) co_return;
    const auto failure = co_await failureOf(wordbooks_.remove(before_.id));
    if (!failure) ui_.say(texts.wordbookDeleted());
    else if (!isNotFound(failure)) ui_.warn(failure, texts.deleteFailed());
}
