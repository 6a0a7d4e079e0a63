/*
 * Gathers the words looked up for the candidates, ranks them and locates them in the text. Each
 * word gets a key of term and reading, under which the candidates that led to it are remembered;
 * these, not the dictionary forms, are sought in the lines.
 */
#include "findings.h"
#include "domain/scan/preview_ranking.h"

Findings findingsAmong(const QStringList &candidates,
    const QHash<QString, QList<ExtractedWord>> &words, const QStringList &lines,
    const QList<TermSpan> &spans) {
    QList<ExtractedWord> all;
    QHash<QString, QStringList> origins;  // terms in the text by word
    for (const QString &term : candidates) {
        for (ExtractedWord word : words[term]) {
            word.key = word.term + '/' + word.reading;
            all += word;
            origins[word.key] += term;
        }
    }
    Findings found{.words = dropUnresolved(rerankWords(all)), .candidates = candidates};

    QStringList sought;
    for (const ExtractedWord &word : found.words) sought += origins[word.key];
    const SourceSpanIndex index = buildSourceSpans(lines, sought, spans);
    // Each line is followed by one line break, so with lines of 3 and 4 characters the second
    // begins at 4.
    for (int line = 0, begin = 0; line < lines.size(); begin += int(lines[line++].size()) + 1)
        for (const auto &[start, end] : index.lines[line])
            found.places += {begin + start, begin + end};
    // One candidate found in the lines is enough to count as literal.
    for (const ExtractedWord &word : found.words)
        if (std::ranges::all_of(origins[word.key],
                [&](const QString &term) { return index.unmatched.contains(term); }))
            found.unmatched += word.term;
    return found;
}
