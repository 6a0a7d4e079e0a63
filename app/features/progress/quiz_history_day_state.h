#pragma once
#include "domain/assistant/quiz_scope.h"
#include "domain/practice/listen_replay.h"
#include "quiz_report.h"

/// A past day: its cards as they were answered, and then its report.
struct QuizHistoryDayState {
    VALUE(QuizHistoryDayState)
    QML_VALUE_TYPE(quizHistoryDayState)
    QuizHistoryDetailResponse day;
    Keyed<QList<ExampleSentence>> examplesByEntry;
    FIELD(bool, examplesFailed) = false;
    // of the card on screen; past the last one stands the report
    FIELD(int, index) = 0;
    FIELD(bool, revealed) = false;

    Q_PROPERTY(int total READ total FINAL)
    Q_PROPERTY(QVariant current READ currentOrNull FINAL)
    Q_PROPERTY(QList<ExampleSentence> examples READ examples FINAL)
    Q_PROPERTY(QuizSessionReportStats report READ report FINAL)
    Q_PROPERTY(int missedCount READ missedCount FINAL)
    Q_PROPERTY(ListenReplay listenReplay READ listenReplay FINAL)

    int total() const { return int(day.cards.size()); }
    const QuizHistoryCardResponse *current() const {
        return index < total() ? &day.cards[index] : nullptr;
    }
    /// Sentences with the word on screen. A card that was itself a sentence has none.
    bool wantsExamples() const { return current() && current()->cardType != "example"; }
    QList<ExampleSentence> examples() const {
        return wantsExamples() ? examplesByEntry.value(current()->word.dictionaryEntryId)
                               : QList<ExampleSentence>();
    }
    QuizSessionReportStats report() const;
    /// The cards that were rated again or hard.
    QList<QuizHistoryCardResponse> missed() const;
    int missedCount() const { return int(missed().size()); }
    ListenReplay listenReplay() const { return buildHistoryListenReplay(day.cards); }

private:
    QVariant currentOrNull() const {
        return current() ? QVariant::fromValue(*current()) : QVariant::fromValue(nullptr);
    }
};

/// What the assistant is told of a past day.
QuizSessionSummary buildHistorySummary(
    const QList<QuizHistoryCardResponse> &cards, const QString &date);
