#pragma once
#include "core/scoped_stop_source.h"
#include "data/repositories/profile_repository.h"
#include "domain/scan/listed_words.h"
#include "domain/scan/segment_refiner.h"
#include "findings.h"
#include "scan_state.h"
#include "word_lookup.h"

class Session;

/// Finds words to learn in a text. Destroying it cancels the requests.
class WordFinder : public QObject {
    Q_OBJECT
public:
    WordFinder(Session &session, ScanEntryMode::Value mode);
    const SegmentRefiner &refiner() const { return refiner_; }
    /// Accepts lines from an image or a text. `unclear` are the characters that may be misread.
    Task<Findings> find(QStringList lines, QString unclear = {});

signals:
    void reached(ScanPhase::Value phase);

private:
    using WordsByTerm = QHash<QString, QList<ExtractedWord>>;
    /// The terms of a text, and how it reads them.
    struct TextTerms {
        QStringList terms = {};
        SaidTerms said = {};
        ListedWords listed;
        QList<TermSpan> spans = {};
    };
    Task<TextTerms> termsIn(QStringList lines, QString unclear);
    Task<SegmentResponse> segment(QStringList lines);
    Task<SegmentRefineResult> refine(QStringList terms, QString text);
    Task<WordsByTerm> wordsFor(QStringList terms, QStringList doubtful, SaidTerms said);
    Task<WordsByTerm> lookUp(QStringList terms, QStringList doubtful, SaidTerms said);
    QStringList doubtfulAmong(QStringList terms) const;

    Session &session_;
    ProfileRepository &profile_;
    DictionaryRepository dictionary_;
    WordLookup lookup_;
    const ScanEntryMode::Value mode_;
    const SegmentRefiner refiner_;  // at the start of the search
    std::exception_ptr unsplit_;    // why the lines of an image are only searched as a whole
    ScopedStopSource closing_;
};
