#pragma once
#include "core/view_model.h"
#include "quiz_deck.h"
#include "quiz_reviews.h"
#include "quiz_streak.h"

class QuizDueCount;
class Session;

/// The cards of today. Starts the sessions, and follows what changes elsewhere: words, settings,
/// other devices, the day. `QuizSession` adds what the learner does.
class DailyQuiz : public ViewModel {
    VIEW_MODEL(QuizSessionState)
    friend class QuizSession;  // changes the state as well
    Q_PROPERTY(int streak READ streak NOTIFY changed FINAL)
    Q_PROPERTY(bool unwritten READ isUnwritten NOTIFY changed FINAL)
public:
    /// Number of consecutive study days. 0 if unknown.
    int streak() const { return streak_.days(); }
    /// The disk has refused ratings that the server doesn't have yet.
    bool isUnwritten() const;

    /// Called when the quiz becomes visible.
    Q_INVOKABLE void pageShown() { catchUp(); }
    /// Called every few seconds while the quiz stays visible: starts a new session on a new day,
    /// and catches up after the computer has slept.
    Q_INVOKABLE void timePassed();
    /// Starts a new session with current data.
    Q_INVOKABLE void restart() { reload(); }

    /// Replaceable for tests.
    std::function<Moment()> clock = momentNow;

signals:
    /// Other cards have taken the place of these. A press that was meant for them must not hit what
    /// is there now.
    void cardsReplaced();

protected:
    explicit DailyQuiz(Session &session);
    bool isOpen() const { return status() == Ready && !isBeingReplaced(); }
    bool canContinue();
    void scheduleRestart(QuizActivity most);
    void compareAfterPause();
    void shareDeck();
    void afterCard();
    Task<> settle();

    Session &session_;
    QuizDueCount &dueCount_;
    QuizReviews reviews_;
    QuizReviewPtr wordReview_;  // the word card whose rating can still be changed

private:
    Task<> load(Run) override;
    Task<std::optional<QuizSessionState>> nextDeck(Moment now);
    void leaveUnsavedWord();
    Task<> translateCard();
    void restartIfDue();
    QString today() const;
    /// Compares two dates by the device's clock, so that a wrong clock doesn't matter.
    bool isToday() const { return today() == state().day.startedOn; }
    void startNewDay();
    void catchUp();
    Task<> updateReport(Run);
    Task<> compare(Run);
    Task<> followOtherDevices();
    void follow(const QuizSettingsResponse &settings);
    void update(const QString &id, const WordResponse &word);
    void skipIfMastered(const WordResponse &word);
    void skipUnanswered(const QString &wordId);
    void skipDeleted(const QString &wordId);
    void sayWithdrawn(const QuizCard &card);
    void skip(const QString &wordId);

    StudyRepository &study_;
    QuizDeck deck_;
    // if a new session is due: it waits for the end of every activity beyond this one
    std::optional<QuizActivity> interrupts_;
    QuizStreak streak_;
    LatestOnly decks_, comparisons_;
    Moment comparedAt_, passedAt_;
    bool shared_ = false;  // another device uses the same deck at the same time
};
