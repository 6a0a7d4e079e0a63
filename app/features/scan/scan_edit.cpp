#include "scan_edit.h"
#include "core/router.h"

ScanEdit::ScanEdit(ScanViewModel &scan, Router &router)
    : ViewModel(Ready), scan_(scan), router_(router) {
    for (const CreateWordRequest &word : scan.selectedWords())
        words_ += {.dictionaryEntryId = word.dictionaryEntryId,
            .term = word.term,
            .reading = word.reading,
            .meaning = word.meaning,
            .jlptLevel = word.jlptLevel};
    advance(0);
}

void ScanEdit::save(const WordFormValues &word, int step) {
    words_[index_] = word;
    skipped_.remove(index_);
    advance(step);
}

void ScanEdit::skip() {
    skipped_ += index_;
    advance(+1);
}

void ScanEdit::advance(int step) {
    if (index_ + step == words_.size()) return finish().start();
    index_ += step;
    publish({.word = words_[index_],
        .index = index_,
        .total = int(words_.size()),
        .skipped = int(skipped_.size())});
}

Task<> ScanEdit::finish() {
    QList<CreateWordRequest> wanted;
    for (int i = 0; i < words_.size(); ++i)
        if (!skipped_.contains(i)) wanted += words_[i].request();
    co_await failureOf(scan_.add(wanted, int(skipped_.size())));
    router_.close(this);
}
