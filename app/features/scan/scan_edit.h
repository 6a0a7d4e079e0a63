#pragma once
#include "scan_view_model.h"

struct ScanEditState {
    VALUE(ScanEditState)
    QML_VALUE_TYPE(scanEditState)
    FIELD(WordFormValues, word);
    FIELD(int, index) = 0;
    FIELD(int, total) = 0;
    FIELD(int, skipped) = 0;
};

/// Edits the selected words of a scan one by one before they are added.
class ScanEdit : public ViewModel {
    VIEW_MODEL(ScanEditState)
    Q_PROPERTY(int mode READ mode CONSTANT FINAL)
public:
    ScanEdit(ScanViewModel &scan, const Ui &ui);
    ScanEntryMode::Value mode() const { return scan_.mode(); }
    /// Saves the changes to the current word and moves by `step`. Going on from a skipped word
    /// includes it after all; looking back at it doesn't.
    Q_INVOKABLE void save(const WordFormValues &word, int step);
    Q_INVOKABLE void skip();
    /// Moves by `step` without saving changes, forward only to words that aren't skipped. Adds all
    /// words after the last one.
    Q_INVOKABLE void advance(int step);

private:
    Task<> finish();
    ScanViewModel &scan_;  // belongs to the page below
    const Ui &ui_;
    QList<WordFormValues> words_;
    QSet<int> skipped_;
    int index_ = 0;
};
