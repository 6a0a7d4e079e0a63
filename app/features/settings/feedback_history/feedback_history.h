#pragma once
#include "core/list_view_model.h"
#include "data/repositories/feedback_repository.h"

/// Loading state of the next page.
namespace ReportPageLoad {
Q_NAMESPACE
QML_ELEMENT
enum Value { None, Idle, Loading, Failed };
Q_ENUM_NS(Value)
}  // namespace ReportPageLoad

/// An `AuthoredFeedbackKind`, or all for the filter.
namespace FeedbackHistoryKind {
Q_NAMESPACE
QML_ELEMENT
enum Value { Dictionary, Wordbook, AiResponse, AppFeedback, WordRequest, Survey, Other, All };
Q_ENUM_NS(Value)
}  // namespace FeedbackHistoryKind

/// An `AuthoredFeedbackStatus`.
namespace FeedbackHistoryStatus {
Q_NAMESPACE
QML_ELEMENT
enum Value { Pending, Complete, Rejected, Unavailable };
Q_ENUM_NS(Value)
}  // namespace FeedbackHistoryStatus

/// Feedback sent by the learner.
struct FeedbackHistoryItem {
    VALUE(FeedbackHistoryItem)
    QML_VALUE_TYPE(feedbackHistoryItem)
    FIELD(QString, id);
    FIELD(DateTime, createdAt);
    FIELD(int, kind) = FeedbackHistoryKind::Other;
    FIELD(int, status) = FeedbackHistoryStatus::Unavailable;
    FIELD(QString, subject);
    FIELD(QString, reading);
    FIELD(QString, note);
    FIELD(QString, detail);
};

struct FeedbackHistoryState {
    VALUE(FeedbackHistoryState)
    QML_VALUE_TYPE(feedbackHistoryState)
    FIELD(int, kind) = FeedbackHistoryKind::All;
    FIELD(QString, query);
    FIELD(bool, searchTooLong) = false;  // `query` is then the previous one
    FIELD(bool, unavailable) = false;    // the server doesn't support it
    FIELD(int, pageLoad) = ReportPageLoad::None;
    Q_PROPERTY(bool filtered READ filtered FINAL)
    bool filtered() const { return kind != FeedbackHistoryKind::All || !query.isEmpty(); }
};

/// The learner's feedback, the newest first, filtered by type and a search. Further pages are
/// loaded on request.
class FeedbackHistory : public ListViewModel {
    VIEW_MODEL(FeedbackHistoryState)
public:
    explicit FeedbackHistory(QueltaApiClient &api) : feedback_(api) {}
    RowModel *rows() override { return &rows_; }
    bool empty() const override { return sent_.isEmpty(); }
    void fetchMore() override {}
    void fetchRest() override {}
    Q_INVOKABLE void setKind(int kind) { ask(kind, state_.query); }
    Q_INVOKABLE void search(const QString &text);
    Q_INVOKABLE void resetFilters() { ask(FeedbackHistoryKind::All, {}); }
    Q_INVOKABLE void loadMore();

private:
    void ask(int kind, const QString &query);
    Task<> load(Run) override;
    Task<> append(Run);
    Task<AuthoredFeedbackHistoryPage> page(std::optional<QString> before);
    void set(ReportPageLoad::Value pageLoad) {
        change([=](auto &next) { next.pageLoad = pageLoad; });
    }
    void show(const QList<FeedbackHistoryItem> &sent, const std::optional<QString> &next);

    FeedbackRepository feedback_;
    Rows<FeedbackHistoryItem> rows_{this};
    QList<FeedbackHistoryItem> sent_;
    std::optional<QString> next_;  // cursor of the next page
};
