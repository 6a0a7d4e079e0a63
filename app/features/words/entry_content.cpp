#include "entry_content.h"
#include "dialogs.h"
#include "ui.h"
#include "word_detail_texts.h"

void EntryContent::show(const QString &entryId) {
    if (std::exchange(entryId_, entryId) == entryId) return;
    change([](auto &next) { next = {}; });  // belongs to the previous entry
    reload();
}

Task<> EntryContent::load(Run) {
    if (entryId_.isEmpty()) co_return;  // the word hasn't loaded yet
    const auto examples = words_.examples(entryId_);
    const auto idioms = words_.idioms(entryId_);
    EntryContentState next{.siblings = co_await siblingsOf(entryId_)};
    const auto own =
        std::ranges::find(next.siblings, true, &DictionaryEntrySiblingResponse::current);
    next.selected = next.loaded = own == next.siblings.end() ? 0 : int(own - next.siblings.begin());
    next.examples = (co_await examples).examples;
    next.idioms = (co_await idioms).idioms;
    publish(next);
}

/// With meanings in the current language. Falls back to the entry alone.
Task<QList<DictionaryEntrySiblingResponse>> EntryContent::siblingsOf(QString entryId) {
    QList<DictionaryEntrySiblingResponse> siblings;
    try {
        siblings = (co_await words_.siblings(entryId)).siblings;
    } catch (const std::exception &) {}
    if (siblings.isEmpty()) co_return {{.current = true, .id = entryId}};
    for (auto &each : siblings)
        if (ui_.texts.currentLocale() == AppLocale::ko && each.meaningsKo &&
            !each.meaningsKo->isEmpty())
            each.meanings = *each.meaningsKo;
    co_return siblings;
}

void EntryContent::select(int sibling) {
    if (sibling == state_.selected || sibling < 0 || sibling >= state_.siblings.size()) return;
    change([&](auto &next) { next.selected = sibling; });
    turnTo(loads_.start(), sibling).detach();
}

/// Keeps the previous content until the new one has loaded, or if that fails.
Task<> EntryContent::turnTo(Run, int sibling) {
    const QString entryId = state_.siblings[sibling].id;
    const auto examples = words_.examples(entryId);
    const auto idioms = words_.idioms(entryId);
    try {
        const auto sentences = (co_await examples).examples;
        const auto sayings = (co_await idioms).idioms;
        change([&](auto &next) {
            next.examples = sentences;
            next.idioms = sayings;
            next.loaded = sibling;
        });
    } catch (const std::exception &) {
        change([](auto &next) { next.selected = next.loaded; });
        ui_.warn(WordDetailTexts(ui_.texts).siblingSwitchFailed());
    }
}

Task<> EntryContent::request(int sibling) {
    const WordDetailTexts texts(ui_.texts);
    const QString entryId = state_.siblings.value(sibling).id;
    const bool agreed = co_await confirm(ui_.router,
        {.title = texts.requestExampleConfirmTitle(),
            .message = texts.requestExampleConfirmMessage(),
            .confirmLabel = texts.requestConfirmButton(),
            .iconName = "quote",
            .calm = true});
    if (!agreed) co_return;
    const auto failure = co_await failureOf(
        words_.requestMissingContent(entryId, RequestContentRequestKind::example));
    if (failure) co_return ui_.warn(texts.requestContentFailed());
    change([&](auto &next) {
        for (auto &each : next.siblings) each.exampleRequested |= each.id == entryId;
    });
}
