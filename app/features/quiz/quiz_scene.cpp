#include "quiz_session_state.h"

QuizBody::Value QuizSessionState::body() const {
    if (currentPrior()) return QuizBody::EarlierCard;
    if (current())
        return current()->cardType == QuizCardKind::Word   ? QuizBody::Word
            : current()->cardType == QuizCardKind::Example ? QuizBody::Example
                                                           : QuizBody::Writing;
    if (total()) return committing ? QuizBody::Committing : QuizBody::Report;
    if (dailyGoalReached) return QuizBody::GoalReached;
    return unreadableWordbookCount ? QuizBody::Unreadable : QuizBody::CaughtUp;
}

QuizBar::Value QuizSessionState::bar() const {
    if (currentPrior()) return QuizBar::Answered;
    if (!current())
        return (total() && !committing) || (!total() && dailyGoalReached) ? QuizBar::Results
                                                                          : QuizBar::None;
    if (canCorrectWordRating()) return wordRatingEditing ? QuizBar::Rating : QuizBar::Selection;
    if (currentRating()) return QuizBar::Answered;
    if (current()->cardType == QuizCardKind::Word) return QuizBar::Rating;
    if (current()->cardType == QuizCardKind::Example)
        return revealed ? QuizBar::ExampleAnswer : QuizBar::None;
    return writingVerdict ? QuizBar::WritingVerdict : QuizBar::Writing;
}
