#pragma once
#include "domain/scan/segment_refiner.h"
#include "domain/scan/source_spans.h"
#include "word_lookup.h"
#include <QSet>

/// The words that were found in a text, the most useful first, and where they stand.
struct Findings {
    QList<ExtractedWord> words = {};
    QList<SourceRange> places = {};  // in the whole text
    QStringList unmatched = {};      // words that stand nowhere in the text as they are
    QStringList candidates = {};     // terms of the text that may be words
    QSet<QString> owned = {};        // those that the learner has already
    int notChecked = 0;              // for how many nobody answered
    std::optional<int> level = {};   // of the learner
    std::optional<SegmentRefineFailure> refineFailure = {};
};

Findings findingsAmong(const QStringList &candidates, const QSet<QString> &owned,
    const WordLookup &lookup, const QStringList &lines, const QList<TermSpan> &spans);
