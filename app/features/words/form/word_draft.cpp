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

static QStringList rebaseTags(QStringList tags, const QStringList &from, const QStringList &to) {
    tags.removeIf([&](const QString &tag) { return from.contains(tag) && !to.contains(tag); });
    for (const QString &tag : to)
        if (!from.contains(tag) && !tags.contains(tag)) tags += tag;
    return tags;
}

/// What was added to the notes stays behind what somebody else wrote meanwhile.
static QString rebaseNotes(const QString &notes, const QString &from, const QString &to) {
    if (notes == from || notes.trimmed() == to) return to;  // unchanged, or just saved
    if (from == to || !notes.startsWith(from)) return notes;
    return to + (from.isEmpty() ? " " : "") + notes.mid(from.size());
}

void WordDraft::rebase(const WordFormValues &initial) {
    if (!dirty()) return start(initial);
    if (initial == initial_) return;
    const QStringList tags = rebaseTags(values_.tags, initial_.tags, initial.tags);
    const QString notes = rebaseNotes(values_.notes, initial_.notes, initial.notes);
    values_ = ::rebase(values_, initial_, initial);
    values_.tags = tags;
    values_.notes = notes;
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

void WordDraft::take(const DictionarySelection &entry) {
    write({.dictionaryEntryId = entry.dictionaryEntryId,
        .term = entry.term,
        .reading = entry.reading,
        .meaning = entry.meaning,
        .tags = values_.tags.isEmpty() ? entry.tags : values_.tags,
        .notes = values_.notes,
        .jlptLevel = entry.jlptLevel});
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
    errors_ = {.reading = limitIfExceeded(word.reading, 100),
        .meaning = limitIfExceeded(word.meaning, 100),
        .notes = limitIfExceeded(word.notes, 500)};
    emit changed();
    if (errors_ == WordFormErrors()) emit submitted(word);
}
