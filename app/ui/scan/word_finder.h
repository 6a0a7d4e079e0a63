#pragma once
#include "data/repositories/profile_repository.h"
#include "data/repositories/word_repository.h"
#include "findings.h"
#include "scan_state.h"

class Session;

/// Finds the words to learn in a text. It stops when it ends.
class WordFinder : public QObject {
    Q_OBJECT
public:
    WordFinder(Session &session, ScanEntryMode::Value mode);
    /// The lines were read in a picture or cut out of a text.
    Task<Findings> find(QStringList lines);

signals:
    void reached(ScanPhase::Value phase);

private:
    Task<SegmentResponse> segment(QStringList lines);
    QStringList candidatesAmong(QStringList terms) const;

    WordRepository &words_;
    ProfileRepository &profile_;
    DictionaryRepository dictionary_;
    WordLookup lookup_;
    const ScanEntryMode::Value mode_;
};
