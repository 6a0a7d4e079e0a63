#include "pending_review_store.h"
#include "core/json/codec.h"
#include "data/http/api_failure.h"
#include <QLoggingCategory>

Q_LOGGING_CATEGORY(studyLog, "quelta.study", QtWarningMsg)

bool isReplayableIdentifiedReviewFailure(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const ReviewAccountInactive &) { return true; } catch (const std::exception &) {
        return isWorthRetrying(failure);
    }
}

bool isReplayableReviewFailure(std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const HttpFailure &http) {
        if (http.kind == HttpFailure::ReceiveTimeout || http.status() >= 500) return false;
    } catch (const std::exception &) {
        // not sent, or answered by somebody else
    }
    return isReplayableIdentifiedReviewFailure(failure);
}

template <class T>
static QString written(const T &value) {
    return jsonText(encode(value));
}

/// The queues have only texts that can be read.
template <class T>
static T read(const QString &text) {
    return decode<T>(parseJson(text));
}

template <class T>
static QList<T> readAll(const QStringList &texts) {
    QList<T> values;
    for (const QString &text : texts) values += read<T>(text);
    return values;
}

PendingReviewStore::PendingReviewStore(
    Preferences &preferences, const QString &userId, std::function<bool()> isActive)
    : userId(userId),
      reviews_(preferences, "reviews_v2:" + userId, isJsonOf<RecordReviewRequest>),
      corrections_(
          preferences, "reviews_v2:" + userId + ":corrections", isJsonOf<PendingCorrection>),
      isActive_(std::move(isActive)) {}

QList<RecordReviewRequest> PendingReviewStore::load() const {
    return readAll<RecordReviewRequest>(isActive_() ? reviews_.all() : QStringList());
}
QList<PendingCorrection> PendingReviewStore::loadCorrections() const {
    return readAll<PendingCorrection>(isActive_() ? corrections_.all() : QStringList());
}

bool PendingReviewStore::isEmpty() const {
    const QStringList reviews = isActive_() ? reviews_.all() : QStringList();
    return loadCorrections().isEmpty() &&
        std::ranges::all_of(reviews, [this](const QString &text) { return text == held_; });
}

void PendingReviewStore::hold(const std::optional<RecordReviewRequest> &record) {
    if (!isActive_()) return;
    const QString previous = std::exchange(held_, record ? written(*record) : QString());
    if (record) reviews_.add({held_}).detach();
    if (!previous.isEmpty()) reviews_.remove(previous).detach();
}

Task<RecordReviewResponse> PendingReviewStore::sendReview(
    RecordReviewRequest record, SendReview send) {
    return sendShared(reviews_, written(record), [=] { return send(record); });
}
Task<RecordReviewResponse> PendingReviewStore::sendCorrection(
    QString reviewId, CorrectReviewRequest request, SendCorrection send) {
    return sendShared(corrections_, written(PendingCorrection{reviewId, request}),
        [=] { return send(reviewId, request); });
}

Task<RecordReviewResponse> PendingReviewStore::sendShared(
    PersistentQueue &list, const QString &text, const Send &send) {
    inFlight_.removeIf([](const auto &sent) { return sent->settled(); });
    if (!inFlight_.contains(text)) inFlight_.insert(text, deliver(&list, text, send));
    return *inFlight_.find(text);
}

Task<RecordReviewResponse> PendingReviewStore::deliver(
    PersistentQueue *list, QString text, Send send) {
    if (!isActive_()) throw ReviewAccountInactive();
    co_await list->add({text});
    if (!isActive_() || paused_) throw ReviewAccountInactive();
    try {
        const RecordReviewResponse answer = co_await send();
        qCDebug(studyLog, "The server has a rating");
        // Not awaited: if the removal fails, the review is sent again, which has no effect.
        if (isActive_()) list->remove(text).detach();
        emit accepted(answer);
        co_return answer;
    } catch (const std::exception &failure) {
        const bool stays = isReplayableIdentifiedReviewFailure(std::current_exception());
        qCDebug(studyLog, "%s: %s",
            stays ? "A rating waits for the next time" : "A rating is given up", failure.what());
        if (isActive_() && !stays) list->remove(text).detach();
        throw;
    }
}

Task<bool> PendingReviewStore::drainReviewsWith(SendReview send) {
    if (!runningDrain_ || runningDrain_->settled()) runningDrain_ = drain(send);
    return *runningDrain_;
}

Task<bool> PendingReviewStore::drain(SendReview send) {
    for (const QString &text : reviews_.all()) {
        const auto record = read<RecordReviewRequest>(text);
        if (!isActive_() || !record.studyDate || !reviews_.contains(text)) continue;
        if (text == held_) continue;
        // whoever has sent it already finds out whose rating the server has
        const auto sent = inFlight_.constFind(text);
        const bool isShared = sent != inFlight_.cend() && !sent->settled();
        try {
            co_await sendShared(reviews_, text, [=] { return send(record); });
        } catch (const std::exception &failure) {
            if (!isShared && dynamic_cast<const ReviewSuperseded *>(&failure))
                emit superseded(record);
            if (isActive_() && !record.reviewId &&
                !isReplayableReviewFailure(std::current_exception()))
                reviews_.remove(text).detach();
            if (record.reviewId && !reviews_.contains(text)) emit givenUp(*record.reviewId);
            if (unanswered(std::current_exception())) co_return false;
        }
    }
    co_return true;
}

Task<bool> PendingReviewStore::drainCorrectionsWith(SendCorrection send) {
    QSet<QString> heldBack;
    for (const RecordReviewRequest &unsent : load()) heldBack += unsent.reviewId.value_or("");
    for (const QString &text : corrections_.all()) {
        const auto correction = read<PendingCorrection>(text);
        if (!isActive_() || heldBack.contains(correction.reviewId) || !corrections_.contains(text))
            continue;
        try {
            co_await sendShared(
                corrections_, text, [=] { return send(correction.reviewId, correction.request); });
        } catch (const std::exception &) {
            heldBack += correction.reviewId;
            if (!isReplayableIdentifiedReviewFailure(std::current_exception()))
                forgetCorrectionsOf(correction.reviewId);
            if (!corrections_.contains(text)) emit givenUp(correction.reviewId);
            if (unanswered(std::current_exception())) co_return false;
        }
    }
    co_return true;
}

Task<> PendingReviewStore::clear() {
    co_await reviews_.clear();
    co_await corrections_.clear();
}

Task<> PendingReviewStore::clearAfter(std::function<Task<>()> work) {
    paused_ = true;
    for (const auto &sent : inFlight_.values()) {
        try {
            co_await sent;
        } catch (const std::exception &) {
            // It stays in the queue, which is cleared below.
        }
    }
    try {
        co_await work();
    } catch (const std::exception &) {
        paused_ = false;
        throw;
    }
    co_await clear();
    paused_ = false;
}

void PendingReviewStore::forgetCorrectionsOf(const QString &reviewId) {
    for (const QString &text : isActive_() ? corrections_.all() : QStringList())
        if (read<PendingCorrection>(text).reviewId == reviewId) corrections_.remove(text).detach();
}
