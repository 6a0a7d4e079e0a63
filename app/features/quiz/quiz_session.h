#pragma once
#include "daily_quiz.h"

/// What the learner does in the daily quiz. Continues independently of its page.
class QuizSession : public DailyQuiz {
    QML_CREATED_IN_CPP
    Q_PROPERTY(QVariant handoff READ handoff NOTIFY changed FINAL)
public:
    explicit QuizSession(Session &session);
    /// The context for the assistant, or `null`.
    QVariant handoff() const;

    Q_INVOKABLE void toggleReveal();
    /// Answers a cloze card.
    Q_INVOKABLE void choose(const QString &term);
    /// Answers a handwriting card. The text is empty if nothing was recognized.
    Q_INVOKABLE void submitWriting(const QString &recognized, bool correct);
    Q_INVOKABLE void setWritingVerdict(bool correct);
    /// The time limit of a question has expired. Ignored if it was answered meanwhile.
    Q_INVOKABLE void timeOut(const QString &question);

    Q_INVOKABLE void goBack();
    Q_INVOKABLE void goForward();

    /// Rates an answered cloze or handwriting card and shows the next one.
    Q_INVOKABLE void rate(QuizRating::Value rating) { rateCard(rating, false); }
    // A word card stays visible after its rating, which can still be changed
    Q_INVOKABLE void selectWordRating(QuizRating::Value rating);
    Q_INVOKABLE void chooseWordRatingAgain();
    Q_INVOKABLE void confirmWordRating();
    Q_INVOKABLE void retryWordRating();
    Q_INVOKABLE void retryFailedSaves();

private:
    bool asks(QuizCardKind kind) const;
    void holdAnswer();
    QuizReviewPtr begin();
    void write(QuizReview &review, Rating rating, std::optional<ReviewSnapshot> answer) const;
    void rateCard(QuizRating::Value rating, bool timedOut);
    void onSaved(const QuizReviewPtr &review, int mastered);
    void rateAsNew(const QuizReviewPtr &review);
    void onSaveFailed(const QuizReview &review);
    void onSuperseded(const QuizReviewPtr &review);
};
