#pragma once
#include "core/task.h"
#include <stop_token>

/// Why terms could not be refined: the key was refused, the account can't pay, or anything else.
enum class SegmentRefineFailure { Key, Billing, Other };

struct SegmentRefineResult {
    // the candidates themselves when they could not be refined
    QStringList terms;
    std::optional<SegmentRefineFailure> failure = {};
};

/// An assistant that tidies the terms into which a text was cut. The session keeps the one that the
/// learner has set up; until then it is nobody, and terms stay as they are.
struct SegmentRefiner {
    using Refine = Task<SegmentRefineResult>(
        QStringList candidates, QString sourceText, std::stop_token cancelled);

    // the assistant and its company, by the names that learners know
    QString label, vendor;
    // never fails, and ends soon once it is cancelled
    std::function<Refine> refine = nullptr;
};

/// What an assistant is asked.
QString buildSegmentRefineInput(const QString &sourceText, const QStringList &candidates);

/// What counts of its answer: it may drop, join and sort terms, but not add words that are not in
/// the text.
QStringList applyContainmentFilter(
    QStringList refined, const QString &sourceText, const QStringList &candidates);
