#include "findings.h"
#include "domain/scan/preview_ranking.h"

Findings findingsAmong(const QStringList &candidates, const QSet<QString> &owned,
    const WordLookup &lookup, const QStringList &lines, const QList<TermSpan> &spans) {
    QList<ExtractedWord> all;
    QHash<QString, QStringList> origins;  // terms in the text by word
    for (const QString &term : candidates) {
        for (const ExtractedWord &word : lookup.wordsOf(term)) {
            all += owned.contains(word.term) ? ExtractedWord{.term = word.term} : word;
            origins[word.term] += term;
        }
    }
    Findings found{.words = dropUnresolved(rerankWords(all, owned), owned),
        .candidates = candidates,
        .owned = owned,
        .notChecked = lookup.notChecked()};

    QStringList sought;
    for (const ExtractedWord &word : found.words) sought += origins[word.term];
    const SourceSpanIndex index = buildSourceSpans(lines, sought, spans);
    for (int line = 0, begin = 0; line < lines.size(); begin += int(lines[line++].size()) + 1)
        for (const auto &[start, end] : index.lines[line])
            found.places += {begin + start, begin + end};
    for (const ExtractedWord &word : found.words)
        if (std::ranges::all_of(origins[word.term],
                [&](const QString &term) { return index.unmatched.contains(term); }))
            found.unmatched += word.term;
    return found;
}
