#pragma once
#include "core/view_model.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/study_repository.h"
#include "quiz_session_state.h"

class Session;

/// The daily quiz of one learner. It goes on while other pages are shown.
class QuizSession : public ViewModel {
    VIEW_MODEL(QuizSessionState)
    Q_PROPERTY(int streak READ streak NOTIFY changed FINAL)
public:
    explicit QuizSession(Session &session);
    /// On how many days in a row the learner has studied. 0 while nobody knows.
    int streak() const { return streak_; }

    /// Rates an answered example or writing card, and goes on to the next card.
    Q_INVOKABLE void rate(QuizRating::Value rating);
    // A word card stays after its rating, which may still be changed
    Q_INVOKABLE void selectWordRating(QuizRating::Value rating);
    Q_INVOKABLE void chooseWordRatingAgain();
    Q_INVOKABLE void confirmWordRating();
    Q_INVOKABLE void retryWordRating();

    Q_INVOKABLE void toggleReveal();
    /// Answers an example card.
    Q_INVOKABLE void choose(const QString &term);
    /// Answers a writing card. Nothing recognized is an empty text.
    Q_INVOKABLE void submitWriting(const QString &recognized, bool correct);
    Q_INVOKABLE void setWritingVerdict(bool correct);
    /// The time for this question has run out. Does nothing when it was answered meanwhile.
    Q_INVOKABLE void timeOut(const QString &question);

    Q_INVOKABLE void goBack();
    Q_INVOKABLE void goForward();
    Q_INVOKABLE void retryFailedSaves();
    /// Begins a new session with what the server knows now.
    Q_INVOKABLE void restart();

private:
    Task<> load(Run) override;
    Session &session_;
    StudyRepository &study_;
    QuizRepository &quiz_;
    int streak_ = 0;
};
