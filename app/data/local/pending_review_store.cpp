#include "pending_review_store.h"
#include "data/json/codec.h"

static bool refuses(int status) { return status >= 400 && status < 500 && status != 401 && status != 408 && status != 429; }

bool isReplayableIdentifiedReviewFailure(const std::exception &failure) {
    if (const auto *http = dynamic_cast<const HttpFailure *>(&failure)) return !refuses(http->status());
    return !dynamic_cast<const JsonError *>(&failure);  // the server took it, and said so in words unknown here
}

bool isReplayableReviewFailure(const std::exception &failure) {
    const auto *http = dynamic_cast<const HttpFailure *>(&failure);
    const bool mayHaveArrived = http && (http->kind == HttpFailure::ReceiveTimeout || http->status() >= 500);
    return !mayHaveArrived && isReplayableIdentifiedReviewFailure(failure);
}

template <class T>
static QString written(const T &value) { return QString::fromUtf8(jsonText(encode(value))); }

template <class T>
static std::optional<T> read(const QString &text) {
    try { return decode<T>(parseJson(text.toUtf8())); } catch (const JsonError &) { return {}; }
}

template <class T>
static QList<T> readAll(const QStringList &texts) {
    QList<T> values;
    for (const QString &text : texts)
        if (const auto value = read<T>(text)) values += *value;
    return values;
}

static auto removing(const QString &text) {
    return [=](QStringList &entries) { entries.removeAll(text); };
}
static auto removingCorrectionsOf(const QString &reviewId) {
    return [=](QStringList &entries) {
        entries.removeIf([&](const QString &entry) {
            const auto correction = read<PendingCorrection>(entry);
            return correction && correction->reviewId == reviewId;
        });
    };
}

PendingReviewStore::PendingReviewStore(Preferences &preferences, const QString &userId, std::function<bool()> isActive)
    : preferences_(preferences), reviews_("quelta_pending_reviews_v2:" + userId), corrections_(reviews_ + ":corrections"),
      isActive_(std::move(isActive)) {}

QStringList PendingReviewStore::entries(const QString &key) const { return isActive_() ? preferences_.list(key) : QStringList(); }
QList<RecordReviewRequest> PendingReviewStore::load() const { return readAll<RecordReviewRequest>(entries(reviews_)); }
QList<PendingCorrection> PendingReviewStore::loadCorrections() const { return readAll<PendingCorrection>(entries(corrections_)); }

Task<> PendingReviewStore::change(QString key, Edit edit) {
    if (!isActive_()) co_return;
    QStringList changed = entries(key);
    edit(changed);
    try {
        co_await preferences_.setList(key, changed);
    } catch (const PreferencesFailure &failure) {
        throw PreferencesFailure(std::string("Could not persist the review outbox: ") + failure.what());
    }
}

Task<> PendingReviewStore::keep(QString key, QString text) {
    if (!isActive_()) throw ReviewAccountInactive();
    co_await change(key, [=](QStringList &entries) { if (!entries.contains(text)) entries += text; });
}

Task<> PendingReviewStore::add(RecordReviewRequest record) { return keep(reviews_, written(record)); }
Task<> PendingReviewStore::remove(RecordReviewRequest record) { return forget(written(record)); }
Task<> PendingReviewStore::addCorrection(QString reviewId, qint64 expectedRevision, RecordReviewRequest record) {
    return keep(corrections_, written(PendingCorrection{reviewId, {expectedRevision, record}}));
}
Task<> PendingReviewStore::removeCorrection(QString reviewId, qint64 expectedRevision, RecordReviewRequest record) {
    return change(corrections_, removing(written(PendingCorrection{reviewId, {expectedRevision, record}})));
}

Task<> PendingReviewStore::forget(QString text) {
    co_await change(reviews_, removing(text));
    if (isActive_()) acknowledged_.remove(text);
}

Task<RecordReviewResponse> PendingReviewStore::sendReview(RecordReviewRequest record, SendReview send) {
    const QString text = written(record);
    inFlight_.removeIf([](const auto &sent) { return sent->settled(); });
    if (!inFlight_.contains(text)) inFlight_.insert(text, deliver(text, record, send));
    co_return co_await *inFlight_.find(text);
}

Task<RecordReviewResponse> PendingReviewStore::deliver(QString text, RecordReviewRequest record, SendReview send) {
    co_await keep(reviews_, text);
    if (!isActive_()) throw ReviewAccountInactive();
    if (!acknowledged_.contains(text)) {
        const RecordReviewResponse answer = co_await send(record);
        acknowledged_.insert(text, answer);
    }
    const RecordReviewResponse answer = acknowledged_.value(text);
    co_await forget(text);
    co_return answer;
}

Task<> PendingReviewStore::drainReviewsWith(SendReview send) {
    if (!runningDrain_ || runningDrain_->settled()) runningDrain_ = drain(send);
    return *runningDrain_;
}

Task<> PendingReviewStore::drain(SendReview send) {
    for (const QString &text : entries(reviews_)) {
        const auto record = read<RecordReviewRequest>(text);
        if (!record || !record->studyDate || !entries(reviews_).contains(text)) continue;
        try {
            co_await sendReview(*record, send);
        } catch (const std::exception &failure) {
            if (record->reviewId ? isReplayableIdentifiedReviewFailure(failure) : isReplayableReviewFailure(failure)) continue;
        }
        co_await forget(text);
    }
}

Task<> PendingReviewStore::drainCorrectionsWith(SendCorrection send) {
    QSet<QString> heldBack;
    for (const QString &text : entries(corrections_)) {
        const auto correction = read<PendingCorrection>(text);
        if (!correction || heldBack.contains(correction->reviewId) || !entries(corrections_).contains(text)) continue;
        const QString id = correction->reviewId;
        const bool unknownToServer = std::ranges::any_of(load(), [&](const auto &review) { return review.reviewId == id; });
        if (unknownToServer) continue;
        Edit done = removing(text);
        try {
            co_await send(id, correction->request);
        } catch (const std::exception &failure) {
            heldBack += id;
            if (isReplayableIdentifiedReviewFailure(failure)) continue;
            done = removingCorrectionsOf(id);
        }
        co_await change(corrections_, done);
    }
}
