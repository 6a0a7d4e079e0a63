#pragma once
#include "core/view_model.h"
#include "domain/quiz/word_choice.h"
#include "features/quiz/quiz_session_state.h"

class Session;

/// The type of question for a card of a past day.
namespace PracticeQuestion {
Q_NAMESPACE
QML_ELEMENT
enum Kind { Done, Flashcard, Example, Writing };
Q_ENUM_NS(Kind)
}  // namespace PracticeQuestion

/// Becomes a flashcard if the stored data doesn't suffice for the original type, or nobody can
/// write because a screen reader is running.
PracticeQuestion::Kind practiceQuestion(const QuizHistoryCardResponse &card, bool isHeard);

struct QuizHistoryPracticeState {
    VALUE(QuizHistoryPracticeState)
    QML_VALUE_TYPE(quizHistoryPracticeState)
    QList<QuizHistoryCardResponse> cards;
    FIELD(QString, date);                // date of the original quiz
    FIELD(int, index) = 0;               // index of the current card
    FIELD(bool, revealed) = false;       // of a flashcard
    FIELD(QString, picked);              // choice on a cloze card
    OPTIONAL(WritingSnapshot, verdict);  // of a handwriting card
    bool isHeard = false;                // by a screen reader

    Q_PROPERTY(int total READ total FINAL)
    Q_PROPERTY(QVariant current READ currentOrNull FINAL)
    Q_PROPERTY(bool currentHasTwin READ currentHasTwin FINAL)
    Q_PROPERTY(int question READ question FINAL)  // a `PracticeQuestion`
    Q_PROPERTY(bool answered READ answered FINAL)

    int total() const { return int(cards.size()); }
    const QuizHistoryCardResponse *current() const {
        return index < total() ? &cards[index] : nullptr;
    }
    bool currentHasTwin() const {
        return current() && hasTwin(current()->word, cards, &QuizHistoryCardResponse::word);
    }
    PracticeQuestion::Kind question() const {
        return current() ? practiceQuestion(*current(), isHeard) : PracticeQuestion::Done;
    }
    bool answered() const { return revealed || !picked.isEmpty() || verdict; }

private:
    QVariant currentOrNull() const {
        return current() ? QVariant::fromValue(*current()) : QVariant::fromValue(nullptr);
    }
};

/// Practice with the missed cards of a past day. The answers aren't saved.
class QuizHistoryPractice : public ViewModel {
    VIEW_MODEL(QuizHistoryPracticeState)
public:
    QuizHistoryPractice(
        Session &session, const QList<QuizHistoryCardResponse> &cards, const QString &date);
    Q_INVOKABLE void toggleReveal();
    /// Only the first choice counts.
    Q_INVOKABLE void choose(const QString &term);
    Q_INVOKABLE void submitWriting(const QString &recognized, bool correct);
    /// Shows the next card if this one was answered.
    Q_INVOKABLE void advance();
};
