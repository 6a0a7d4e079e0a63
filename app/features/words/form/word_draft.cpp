#include "word_draft.h"
#include "core/rebase.h"
#include "domain/text/letters.h"

/// The texts that learners write, with their maximum lengths.
static constexpr struct {
    QString WordFormValues::*text;
    int WordFormErrors::*error;
    int limit;
} texts[]{{&WordFormValues::reading, &WordFormErrors::reading, 100},
    {&WordFormValues::meaning, &WordFormErrors::meaning, 100},
    {&WordFormValues::notes, &WordFormErrors::notes, 500}};

void WordDraft::start(const WordFormValues &initial) {
    initial_ = values_ = initial;
    sent_.clear();
    errors_ = {};
    emit changed();
}

WordFormValues rebaseWord(
    const WordFormValues &mine, const WordFormValues &from, const WordFormValues &to) {
    WordFormValues word = rebase(mine, from, to);
    word.tags = rebaseTags(mine.tags, from.tags, to.tags);
    word.notes = rebaseText(mine.notes, from.notes, to.notes);
    return word;
}

WordFormValues wordEditedSince(
    const WordFormValues &from, const QList<WordFormValues> &sent, const WordFormValues &now) {
    WordFormValues word = editedSince(from, sent, now);
    word.notes = from.notes;
    for (const WordFormValues &each : sent)
        word.notes = textEditedSince(word.notes, each.notes, now.notes);
    return word;
}

void WordDraft::rebase(const WordFormValues &initial) {
    if (initial == initial_) return;
    values_ = rebaseWord(values_, wordEditedSince(initial_, sent_, initial), initial);
    initial_ = initial;
    emit changed();
}

void WordDraft::write(const WordFormValues &values) {
    if (values == values_) return;
    for (const auto &[text, error, limit] : texts)
        if (values.*text != values_.*text) errors_.*error = 0;
    values_ = values;
    emit changed();
}

void WordDraft::translate(bool toKorean) {
    for (WordFormValues *each : {&initial_, &values_})
        each->inEntry.translate(each->meaning, toKorean);
    emit changed();
}

void WordDraft::take(const DictionarySelection &entry) {
    WordFormValues next = values_;
    next.dictionaryEntryId = entry.dictionaryEntryId;
    next.term = entry.term;
    next.reading = entry.reading;
    next.meaning = entry.meaning;
    next.inEntry = entry.inEntry;
    next.jlptLevel = entry.jlptLevel;
    if (next.tags.isEmpty()) next.tags = entry.tags;
    write(next);
}

void WordDraft::setLevel(const QVariant &level) {
    WordFormValues next = values_;
    next.jlptLevel = level.isNull() ? std::nullopt : std::optional(level.toInt());
    write(next);
}

void WordDraft::submit() {
    WordFormValues word = values_;
    word.term = word.term.trimmed();
    for (const auto &[text, error, limit] : texts) {
        word.*text = (word.*text).trimmed();
        errors_.*error = limitIfExceeded(word.*text, limit, initial_.*text);
    }
    emit changed();
    if (errors_ != WordFormErrors()) return;
    sent_ += word;
    emit submitted(word);
}
