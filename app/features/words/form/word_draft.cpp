#include "word_draft.h"
#include "core/rebase.h"
#include "data/api/words_api.h"
#include "domain/text/letters.h"

CreateWordRequest WordFormValues::request() const {
    return {.dictionaryEntryId = dictionaryEntryId,
        .jlptLevel = jlptLevel,
        .meaning = meaning,
        .notes = nonEmpty(notes),
        .reading = reading,
        .tags = tags,
        .term = term};
}

void WordDraft::start(const WordFormValues &initial) {
    initial_ = values_ = initial;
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

void WordDraft::rebase(const WordFormValues &initial) {
    if (!dirty()) return start(initial);
    if (initial == initial_) return;
    values_ = rebaseWord(values_, initial_, initial);
    initial_ = initial;
    emit changed();
}

void WordDraft::write(const WordFormValues &values) {
    if (values == values_) return;
    if (values.reading != values_.reading) errors_.reading = 0;
    if (values.meaning != values_.meaning) errors_.meaning = 0;
    if (values.notes != values_.notes) errors_.notes = 0;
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
    word.reading = word.reading.trimmed();
    word.meaning = word.meaning.trimmed();
    word.notes = word.notes.trimmed();
    errors_ = {.reading = limitIfExceeded(word.reading, 100, initial_.reading),
        .meaning = limitIfExceeded(word.meaning, 100, initial_.meaning),
        .notes = limitIfExceeded(word.notes, 500, initial_.notes)};
    emit changed();
    if (errors_ == WordFormErrors()) emit submitted(word);
}
