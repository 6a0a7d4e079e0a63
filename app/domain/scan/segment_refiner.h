#pragma once
#include "core/task.h"
#include <stop_token>

/// Why the refinement failed: API key rejected, billing problem, or something else.
enum class SegmentRefineFailure { Key, Billing, Other };

struct SegmentRefineResult {
    // unchanged candidates after a failure
    QStringList terms;
    std::optional<SegmentRefineFailure> failure = {};
};

/// A language model that corrects the segmentation of text. Empty until the learner has set up an
/// assistant; terms then stay unchanged.
struct SegmentRefiner {
    using Refine = Task<SegmentRefineResult>(
        QStringList candidates, QString sourceText, std::stop_token cancelled);

    // display names of the assistant and its provider
    QString label, vendor;
    // never throws, and returns soon after a cancellation
    std::function<Refine> refine = nullptr;
};

/// The prompt for the language model.
QString buildSegmentRefineInput(const QString &sourceText, const QStringList &candidates);

/// Validates the response: the model may remove, join and reorder terms, but not add words that
/// aren't in the text.
QStringList applyContainmentFilter(
    QStringList refined, const QString &sourceText, const QStringList &candidates);
