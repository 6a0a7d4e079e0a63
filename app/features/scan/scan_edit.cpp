/*
 * Walks through the selected words of a scan. words_ holds the latest version of each, skipped_
 * the indexes left out, and held_ those saved or changed, which are handed to the queue whenever
 * the learner moves or types. Moving past the last word adds all that aren't skipped and closes
 * the page.
 */
#include "scan_edit.h"
#include "core/convert.h"
#include "core/router.h"
#include "features/words/word_add_queue.h"
#include "l10n/texts.h"
#include "session.h"

ScanEdit::ScanEdit(Session &session, ScanViewModel &scan)
    : ViewModel(Ready),
      ui_(session.ui),
      queue_(session.service<WordAddQueue>()),
      scan_(scan),
      words_(scan.selectedWords()) {
    // the form translates its own word
    connect(&ui_.texts, &Texts::changed, this, [this] {
        for (WordFormValues &word : words_)
            word.inEntry.translate(word.meaning, ui_.texts.isKorean());
    });
    advance(0);
}

/// Leaving the page discards them.
ScanEdit::~ScanEdit() { queue_.hold({}); }

void ScanEdit::hold(const WordFormValues &word) {
    held_[index_] = word;
    // A running timer isn't restarted, so that steady typing can't put off storing.
    if (!storeSoon_.isActive()) storeSoon_.start();
}

void ScanEdit::storeHeld() {
    QList<CreateWordRequest> words;
    for (const WordFormValues &word : held_) words += convert<CreateWordRequest>(word);
    queue_.hold(words);
}

void ScanEdit::save(const WordFormValues &word, int step) {
    words_[index_] = word;
    if (step > 0) skipped_.remove(index_);
    // A skipped word that is only looked back at keeps its changes in words_ but isn't stored.
    if (!skipped_.contains(index_)) held_[index_] = word;
    advance(step);
}

void ScanEdit::skip() {
    skipped_ += index_;
    held_.remove(index_);
    advance(+1);
}

void ScanEdit::advance(int step) {
    // This ends at words_.size() at the latest, since no skipped index is that high.
    int next = index_ + step;
    while (step > 0 && skipped_.contains(next)) ++next;
    if (next == words_.size()) return finish().detach();
    index_ = next;
    storeHeld();
    publish({.word = words_[index_],
        .index = index_,
        .total = int(words_.size()),
        .skipped = int(skipped_.size())});
}

Task<> ScanEdit::finish() {
    QList<WordFormValues> wanted;
    for (int i = 0; i < words_.size(); ++i)
        if (!skipped_.contains(i)) wanted += words_[i];
    const auto adding = failureOf(scan_.addWords(wanted, int(skipped_.size())));
    // The timer has to stop first, or it would store the held words again.
    storeSoon_.stop();
    queue_.hold({});  // the queue has them all now
    co_await adding;
    ui_.router.close(this);
}
