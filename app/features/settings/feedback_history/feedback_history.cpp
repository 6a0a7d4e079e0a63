#include "feedback_history.h"
#include "core/waiting.h"
#include "data/http/api_failure.h"

using namespace std::chrono_literals;
using HistoryPage = AuthoredFeedbackHistoryPage;

static QList<FeedbackHistoryItem> rowsOf(const QList<AuthoredFeedbackHistoryItem> &items) {
    QList<FeedbackHistoryItem> rows;
    for (const auto &item : items)
        rows += {.id = item.id,
            .createdAt = item.createdAt,
            .kind = int(item.kind),
            .status = int(item.status),
            .subject = item.subject.value_or(QString()),
            .reading = item.reading.value_or(QString()),
            .note = item.note.value_or(QString()),
            .detail = item.detail.value_or(QString())};
    return rows;
}

void FeedbackHistory::search(const QString &text) {
    const QString query = text.trimmed();
    if (query.toUcs4().size() > 100) return change([](auto &next) { next.searchTooLong = true; });
    ask(state_.kind, query);
}

void FeedbackHistory::ask(int kind, const QString &query) {
    const bool other = kind != state_.kind || query != state_.query;
    change([&](auto &next) {
        next.kind = kind;
        next.query = query;
        next.searchTooLong = false;
    });
    if (other) reload();
}

/// Times out after 12 seconds.
Task<HistoryPage> FeedbackHistory::page(std::optional<QString> before) {
    const auto kind = state_.kind == FeedbackHistoryKind::All
        ? std::nullopt
        : std::optional(AuthoredFeedbackKind(state_.kind));
    const auto asked = feedback_.history(before, kind, nonEmpty(state_.query));
    const bool inTime = co_await waitWithTimeout(*this, 12s, asked);
    if (!inTime)
        throw HttpFailure(HttpFailure::ReceiveTimeout, "The server did not answer in time");
    co_return co_await asked;
}

Task<> FeedbackHistory::load(Run) {
    if (next_) set(ReportPageLoad::Loading);  // the following page depends on this one
    HistoryPage first;
    bool unavailable = false;
    try {
        first = co_await page({});
    } catch (const std::exception &) {
        if (next_) set(ReportPageLoad::Idle);
        unavailable =
            answered(std::current_exception(), 404) || answered(std::current_exception(), 405);
        if (!unavailable) throw;
    }
    change([=](auto &next) { next.unavailable = unavailable; });
    show(rowsOf(first.items), first.nextCursor);
    finishLoading();
}

void FeedbackHistory::loadMore() {
    if (next_ && state_.pageLoad != ReportPageLoad::Loading) append(loads_.running()).detach();
}

Task<> FeedbackHistory::append(Run) {
    set(ReportPageLoad::Loading);
    try {
        const HistoryPage following = co_await page(next_);
        show(sent_ + rowsOf(following.items), following.nextCursor);
    } catch (const std::exception &) { set(ReportPageLoad::Failed); }
}

void FeedbackHistory::show(
    const QList<FeedbackHistoryItem> &sent, const std::optional<QString> &next) {
    sent_ = sent;
    next_ = next;
    rows_.show(sent);
    set(next ? ReportPageLoad::Idle : ReportPageLoad::None);
}
