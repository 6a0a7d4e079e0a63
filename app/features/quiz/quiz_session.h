#pragma once
#include "core/view_model.h"
#include "quiz_deck.h"
#include "quiz_reviews.h"

class QuizDueCount;
class Session;

/// The daily quiz of one learner. It goes on while other pages are shown.
class QuizSession : public ViewModel {
    VIEW_MODEL(QuizSessionState)
    Q_PROPERTY(int streak READ streak NOTIFY changed FINAL)
    Q_PROPERTY(QVariant handoff READ handoff NOTIFY changed FINAL)
public:
    explicit QuizSession(Session &session);
    /// On how many days in a row the learner has studied. 0 while nobody knows.
    int streak() const { return streak_; }
    /// What the assistant would be asked about what is on screen, or nothing.
    QVariant handoff() const;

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
    /// The learner comes to the quiz: a new day has a new one, what changed meanwhile counts from
    /// the next one on, and what another device has asked is not asked again.
    Q_INVOKABLE void look();
    /// Begins a new session with what the server knows now.
    Q_INVOKABLE void restart() { reload(); }

    /// What the device's clock shows. Only tests turn it.
    std::function<Moment()> clock = momentNow;

private:
    Task<> load(Run) override;
    Task<> askStreak(Run);
    Task<> compare(Run);
    bool isToday() const;
    void renew();
    void buildAnew();
    void passOver(const QString &wordId);
    bool isOpen() const { return status() == Ready && !isOutdated(); }
    bool goesOn();
    void startDay();
    void leave();
    bool asks(const char *cardType) const;
    QuizReviewPtr begin();
    void write(QuizReview &review, QuizRating::Value rating) const;
    void noteArrival(const QuizReview &review, int mastered);
    void noteMiss(const QuizReview &review);
    Task<> settle();

    Session &session_;
    StudyRepository &study_;
    QuizDueCount &dueCount_;
    QuizDeck deck_;
    QuizReviews reviews_;
    QuizReviewPtr word_;     // of the word card that can still be changed
    bool outgrown_ = false;  // the next session will ask other words, or in another way
    bool studied_ = false;   // since the streak was asked for
    int streak_ = 0;
    LatestOnly streaks_, comparisons_;
    Moment compared_;
    bool shared_ = false;  // another device asks the same cards at the same time
};
