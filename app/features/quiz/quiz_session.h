#pragma once
#include "core/view_model.h"
#include "quiz_deck.h"
#include "quiz_reviews.h"
#include "quiz_streak.h"

class QuizDueCount;
class Session;

/// The daily quiz. Continues independently of its page.
class QuizSession : public ViewModel {
    VIEW_MODEL(QuizSessionState)
    Q_PROPERTY(int streak READ streak NOTIFY changed FINAL)
    Q_PROPERTY(QVariant handoff READ handoff NOTIFY changed FINAL)
public:
    explicit QuizSession(Session &session);
    /// Number of consecutive study days. 0 if unknown.
    int streak() const { return streak_.days(); }
    /// The context for the assistant, or `null`.
    QVariant handoff() const;

    /// Rates an answered cloze or handwriting card and shows the next one.
    Q_INVOKABLE void rate(QuizRating::Value rating) { rateCard(rating, false); }
    // A word card stays visible after its rating, which can still be changed
    Q_INVOKABLE void selectWordRating(QuizRating::Value rating);
    Q_INVOKABLE void chooseWordRatingAgain();
    Q_INVOKABLE void confirmWordRating();
    Q_INVOKABLE void retryWordRating();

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
    Q_INVOKABLE void retryFailedSaves();
    /// Called when the quiz becomes visible.
    Q_INVOKABLE void pageShown() { catchUp(); }
    /// Called from time to time while the quiz stays visible: starts a new session on a new day.
    Q_INVOKABLE void timePassed();
    /// Starts a new session with current data.
    Q_INVOKABLE void restart() { reload(); }

    /// Replaceable for tests.
    std::function<Moment()> clock = momentNow;

signals:
    /// Other cards have taken the place of these. A press that was meant for them must not hit what
    /// is there now.
    void cardsReplaced();

private:
    Task<> load(Run) override;
    Task<std::optional<QuizSessionState>> nextDeck(Moment now);
    Task<> translateCard();
    Task<> compare(Run);
    Task<> updateReport(Run);
    QString today() const;
    /// Compares two dates by the device's clock, so that a wrong clock doesn't matter.
    bool isToday() const { return today() == state().day.startedOn; }
    Task<> followOtherDevices();
    void follow(const QuizSettingsResponse &settings);
    void scheduleRestart(QuizActivity most);
    void restartIfDue();
    void update(const QString &id, const WordResponse &word);
    void sayWithdrawn(const QuizCard &card);
    void skipDeleted(const QString &wordId);
    void skip(const QString &wordId);
    bool isOpen() const { return status() == Ready && !isBeingReplaced(); }
    bool canContinue();
    void catchUp();
    void startNewDay();
    void leaveUnsavedWord();
    void skipIfMastered(const WordResponse &word);
    void skipUnanswered(const QString &wordId);
    void afterCard();
    bool asks(QuizCardKind kind) const;
    void holdAnswer();
    QuizReviewPtr begin();
    void rateCard(QuizRating::Value rating, bool timedOut);
    void write(QuizReview &review, Rating rating, std::optional<ReviewSnapshot> answer) const;
    void onSaved(const QuizReviewPtr &review, int mastered);
    void rateAsNew(const QuizReviewPtr &review);
    void onSaveFailed(const QuizReview &review);
    void onSuperseded(const QuizReviewPtr &review);
    Task<> settle();

    Session &session_;
    StudyRepository &study_;
    QuizDueCount &dueCount_;
    QuizDeck deck_;
    QuizReviews reviews_;
    QuizReviewPtr wordReview_;  // the word card whose rating can still be changed
    // if a new session is due: it waits for the end of every activity beyond this one
    std::optional<QuizActivity> interrupts_;
    QuizStreak streak_;
    LatestOnly decks_, comparisons_;
    Moment comparedAt_;
    bool shared_ = false;  // another device uses the same deck at the same time
};
