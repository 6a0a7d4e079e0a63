#pragma once
#include "core/single_shot_timer.h"
#include "scan_view_model.h"

class WordAddQueue;

struct ScanEditState {
    VALUE(ScanEditState)
    QML_VALUE_TYPE(scanEditState)
    FIELD(WordFormValues, word);
    FIELD(int, index) = 0;
    FIELD(int, total) = 0;
    FIELD(int, skipped) = 0;
};

/// Edits the selected words of a scan one by one before they are added. If the program is killed
/// meanwhile, its next start adds those that the learner has saved or changed.
class ScanEdit : public ViewModel {
    VIEW_MODEL(ScanEditState)
    Q_PROPERTY(int mode READ mode CONSTANT FINAL)
public:
    ScanEdit(Session &session, ScanViewModel &scan);
    ~ScanEdit() override;
    ScanEntryMode::Value mode() const { return scan_.mode(); }
    /// Saves the changes to the current word and moves by `step`. Going on from a skipped word
    /// includes it after all; looking back at it doesn't.
    Q_INVOKABLE void save(const WordFormValues &word, int step);
    Q_INVOKABLE void skip();
    /// Stores unsaved changes to the current word.
    Q_INVOKABLE void hold(const WordFormValues &word);
    /// Moves by `step` without saving changes, forward only to words that aren't skipped. Adds all
    /// words after the last one.
    Q_INVOKABLE void advance(int step);

private:
    Task<> finish();
    void storeHeld();
    const Ui &ui_;
    WordAddQueue &queue_;
    ScanViewModel &scan_;  // belongs to the page below
    QList<WordFormValues> words_;
    QSet<int> skipped_;
    QMap<int, WordFormValues> held_;
    // throttles storing, so that a crash costs only what was typed in the last moment
    SingleShotTimer storeSoon_{std::chrono::milliseconds(500), [this] { storeHeld(); }};
    int index_ = 0;
};
