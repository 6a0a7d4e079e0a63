#pragma once
#include "scan_view_model.h"
#include "word_draft.h"

struct ScanEditState {
    VALUE(ScanEditState)
    QML_VALUE_TYPE(scanEditState)
    FIELD(WordFormValues, word);
    FIELD(int, index) = 0;
    FIELD(int, total) = 0;
    FIELD(int, skipped) = 0;
};

/// Leads through the chosen words of a scan: each can be changed or left out before they are added.
class ScanEdit : public ViewModel {
    VIEW_MODEL(ScanEditState)
    Q_PROPERTY(int mode READ mode CONSTANT FINAL)
public:
    ScanEdit(ScanViewModel &scan, Router &router);
    ScanEntryMode::Value mode() const { return scan_.mode(); }
    /// Keeps the word as it was written, and leads to the one after or before it.
    Q_INVOKABLE void keep(const WordFormValues &word, int step);
    Q_INVOKABLE void skip();
    /// Leads on without keeping what was written. After the last word all are added.
    Q_INVOKABLE void advance(int step);

private:
    Task<> finish();
    ScanViewModel &scan_;  // of the page below
    Router &router_;
    QList<WordFormValues> words_;
    QSet<int> skipped_;
    int index_ = 0;
};
