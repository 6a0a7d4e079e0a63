#include "quiz_moves.h"

static void turnTo(QuizSessionState &quiz, int index, int prior = -1) {
    quiz.index = index;
    quiz.viewingPriorIndex = prior;
    quiz.revealed = prior >= 0 || quiz.ratings.contains(index);
    quiz.selectedTerm.reset();
    quiz.writingVerdict.reset();
}

void leaveCard(QuizSessionState &quiz) {
    turnTo(quiz, quiz.index + 1);
    quiz.editableWordIndex = -1;
    quiz.wordRatingEditing = false;
    quiz.wordReviewSaveState = WordReviewSaveState::Idle;
    quiz.committing = quiz.isComplete();
}

void stepBack(QuizSessionState &quiz) {
    if (quiz.currentPrior()) turnTo(quiz, quiz.index, quiz.viewingPriorIndex - 1);
    else if (quiz.index == 0) turnTo(quiz, 0, int(quiz.priorCards.size()) - 1);
    else turnTo(quiz, quiz.index - 1);
}

void stepForward(QuizSessionState &quiz) {
    const int prior = quiz.viewingPriorIndex + 1;
    if (!quiz.currentPrior()) turnTo(quiz, quiz.index + 1);
    else turnTo(quiz, quiz.index, prior < quiz.priorCards.size() ? prior : -1);
}

std::optional<ReviewSnapshot> answerOf(const QuizSessionState &quiz) {
    const QuizCard &card = *quiz.current();
    if (card.cardType == "writing") {
        const auto verdict = quiz.writingVerdict.value_or(WritingVerdict());
        return ReviewSnapshot{.writing = WritingSnapshot{card.dueCard.word.term, verdict.correct, verdict.recognized}};
    }
    if (!card.quiz) return {};
    QStringList choices;
    for (const ExampleChoice &choice : card.quiz->choices) choices += choice.term;
    return ReviewSnapshot{.example = ExampleSnapshot{card.quiz->answer.term, choices, card.quiz->maskTarget, quiz.selectedTerm, card.quiz->example.sentence}};
}
