#pragma once
#include "domain/assistant/quiz_scope.h"
#include "domain/practice/listen_replay.h"
#include "features/quiz/quiz_report.h"

/// The cards of a past day with their answers, followed by the report.
struct QuizHistoryDayState {
    VALUE(QuizHistoryDayState)
    QML_VALUE_TYPE(quizHistoryDayState)
    QuizHistoryDetailResponse day;
    Keyed<QList<ExampleSentence>> examplesByEntry;
    bool examplesFailed = false;
    // index of the current card; `total` for the report
    FIELD(int, index) = 0;
    FIELD(bool, revealed) = false;

    Q_PROPERTY(int total READ total FINAL)
    Q_PROPERTY(QVariant current READ currentOrNull FINAL)
    Q_PROPERTY(QList<ExampleSentence> examples READ examples FINAL)
    Q_PROPERTY(bool lacksExamples READ lacksExamples FINAL)  // they failed to load
    Q_PROPERTY(QuizSessionReportStats report READ report FINAL)
    Q_PROPERTY(int missedCount READ missedCount FINAL)
    Q_PROPERTY(ListenReplay listenReplay READ listenReplay FINAL)

    int total() const { return int(day.cards.size()); }
    const QuizHistoryCardResponse *current() const {
        return index < total() ? &day.cards[index] : nullptr;
    }
    /// Cloze cards already contain a sentence.
    bool wantsExamples() const { return current() && current()->cardType != "example"; }
    QList<ExampleSentence> examples() const {
        return wantsExamples() ? examplesByEntry.value(current()->word.dictionaryEntryId)
                               : QList<ExampleSentence>();
    }
    bool lacksExamples() const { return examplesFailed && wantsExamples(); }
    QuizSessionReportStats report() const;
    /// Cards rated Again or Hard.
    QList<QuizHistoryCardResponse> missed() const;
    int missedCount() const { return int(missed().size()); }
    ListenReplay listenReplay() const { return buildHistoryListenReplay(day.cards); }

private:
    QVariant currentOrNull() const {
        return current() ? QVariant::fromValue(*current()) : QVariant::fromValue(nullptr);
    }
};

/// The results of a past day as context for the assistant.
QuizSessionSummary buildHistorySummary(
    const QList<QuizHistoryCardResponse> &cards, const QString &date);
