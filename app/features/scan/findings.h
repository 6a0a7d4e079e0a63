#pragma once
#include "domain/scan/extracted_word.h"
#include "domain/scan/segment_refiner.h"
#include "domain/scan/source_spans.h"
#include <QHash>

/// The words found in a text, sorted by relevance, with their positions.
struct Findings {
    QList<ExtractedWord> words = {};
    QList<SourceRange> places = {};  // positions in the whole text
    QStringList unmatched = {};      // words that don't occur literally
    QStringList candidates = {};     // terms that may be words
    int notChecked = 0;              // number of failed lookups
    std::optional<int> level = {};   // the learner's JLPT level
    std::optional<SegmentRefineFailure> refineFailure = {};
};

/// `words` are those for each candidate.
Findings findingsAmong(const QStringList &candidates,
    const QHash<QString, QList<ExtractedWord>> &words, const QStringList &lines,
    const QList<TermSpan> &spans);
