#pragma once
#include "domain/scan/segment_refiner.h"
#include "domain/scan/source_spans.h"
#include "word_lookup.h"
#include <QSet>

/// The words found in a text, sorted by relevance, with their positions.
struct Findings {
    QList<ExtractedWord> words = {};
    QList<SourceRange> places = {};  // positions in the whole text
    QStringList unmatched = {};      // words that don't occur literally
    QStringList candidates = {};     // terms that may be words
    QSet<QString> owned = {};        // terms that the learner already has
    int notChecked = 0;              // number of failed lookups
    std::optional<int> level = {};   // the learner's JLPT level
    std::optional<SegmentRefineFailure> refineFailure = {};
};

Findings findingsAmong(const QStringList &candidates, const QSet<QString> &owned,
    const WordLookup &lookup, const QStringList &lines, const QList<TermSpan> &spans);
