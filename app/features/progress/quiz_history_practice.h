#pragma once
#include "core/view_model.h"
#include "quiz_session_state.h"

/// How a card of a past day is asked once more.
namespace PracticeQuestion {
Q_NAMESPACE
QML_ELEMENT
enum Kind { Done, Flashcard, Example, Writing };
Q_ENUM_NS(Kind)
}  // namespace PracticeQuestion

/// What was kept of a card may not suffice to ask it as it was asked then: it becomes a flashcard.
PracticeQuestion::Kind practiceQuestion(const QuizHistoryCardResponse &card);

struct QuizHistoryPracticeState {
    VALUE(QuizHistoryPracticeState)
    QML_VALUE_TYPE(quizHistoryPracticeState)
    QList<QuizHistoryCardResponse> cards;
    FIELD(QString, date);               // of the day on which they were missed
    FIELD(int, index) = 0;              // of the card on screen
    FIELD(bool, revealed) = false;      // a flashcard
    FIELD(QString, picked);             // on an example card
    OPTIONAL(WritingVerdict, verdict);  // of a writing card

    Q_PROPERTY(int total READ total FINAL)
    Q_PROPERTY(QVariant current READ currentOrNull FINAL)
    Q_PROPERTY(int question READ question FINAL)  // a `PracticeQuestion`
    Q_PROPERTY(bool answered READ answered FINAL)

    int total() const { return int(cards.size()); }
    const QuizHistoryCardResponse *current() const {
        return index < total() ? &cards[index] : nullptr;
    }
    PracticeQuestion::Kind question() const {
        return current() ? practiceQuestion(*current()) : PracticeQuestion::Done;
    }
    bool answered() const { return revealed || !picked.isEmpty() || verdict; }

private:
    QVariant currentOrNull() const {
        return current() ? QVariant::fromValue(*current()) : QVariant::fromValue(nullptr);
    }
};

/// The missed cards of a past day, answered once more. The answers are gone when the page closes.
class QuizHistoryPractice : public ViewModel {
    VIEW_MODEL(QuizHistoryPracticeState)
public:
    QuizHistoryPractice(const QList<QuizHistoryCardResponse> &cards, const QString &date)
        : ViewModel(Ready) {
        publish({.cards = cards, .date = date});
    }
    Q_INVOKABLE void toggleReveal();
    /// The first choice counts.
    Q_INVOKABLE void choose(const QString &term);
    Q_INVOKABLE void submitWriting(const QString &recognized, bool correct);
    /// Goes on from an answered card.
    Q_INVOKABLE void advance();
};
