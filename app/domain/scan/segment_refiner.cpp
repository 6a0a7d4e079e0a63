/*
 * Builds the prompt from text and candidates, and keeps those returned terms that occur in either.
 */
#include "segment_refiner.h"
#include "core/json/codec.h"

QString buildSegmentRefineInput(const QString &sourceText, const QStringList &candidates) {
    return "OCR text:\n" + sourceText + "\n\nCandidates: " + jsonText(encode(candidates));
}

QStringList applyContainmentFilter(
    QStringList refined, const QString &sourceText, const QStringList &candidates) {
    refined.removeIf([&](const QString &term) {
        return !sourceText.contains(term) && !candidates.contains(term);
    });
    // If no term is left, the candidates stand as they were.
    return refined.isEmpty() ? candidates : refined;
}
