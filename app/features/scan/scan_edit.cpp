#include "scan_edit.h"
#include "core/router.h"
#include "l10n/texts.h"

ScanEdit::ScanEdit(ScanViewModel &scan, const Ui &ui)
    : ViewModel(Ready), scan_(scan), ui_(ui), words_(scan.selectedWords()) {
    // the form translates its own word
    connect(&ui.texts, &Texts::changed, this, [this] {
        for (WordFormValues &word : words_)
            word.inEntry.translate(word.meaning, ui_.texts.isKorean());
    });
    advance(0);
}

void ScanEdit::save(const WordFormValues &word, int step) {
    words_[index_] = word;
    if (step > 0) skipped_.remove(index_);
    advance(step);
}

void ScanEdit::skip() {
    skipped_ += index_;
    advance(+1);
}

void ScanEdit::advance(int step) {
    int next = index_ + step;
    while (step > 0 && skipped_.contains(next)) ++next;
    if (next == words_.size()) return finish().detach();
    index_ = next;
    publish({.word = words_[index_],
        .index = index_,
        .total = int(words_.size()),
        .skipped = int(skipped_.size())});
}

Task<> ScanEdit::finish() {
    QList<WordFormValues> wanted;
    for (int i = 0; i < words_.size(); ++i)
        if (!skipped_.contains(i)) wanted += words_[i];
    co_await failureOf(scan_.addWords(wanted, int(skipped_.size())));
    ui_.router.close(this);
}
