#pragma once
#include "core/value.h"
#include "data/api/study_api.h"
#include "data/api/study_cards.h"
#include "domain/practice/listen_replay.h"
#include "domain/quiz/card_mix.h"
#include "domain/quiz/day_start.h"
#include "domain/quiz/example_quiz_card.h"
#include "domain/study/memory_state.h"
#include "quiz_report.h"
#include "quiz_layout.h"

/// Same values as `Rating` and the `quality` of a review.
namespace QuizRating {
Q_NAMESPACE
QML_ELEMENT
enum Value { None, Again, Hard, Good, Easy };
Q_ENUM_NS(Value)
}  // namespace QuizRating

/// Saving state of the current word card's rating. `Failed` ones are sent later. After a
/// `Conflict`, or if another device has rated the word, the quiz must be reloaded.
namespace WordReviewSaveState {
Q_NAMESPACE
QML_ELEMENT
enum Value { Idle, Saving, Saved, Failed, Conflict, RatedElsewhere };
Q_ENUM_NS(Value)
}  // namespace WordReviewSaveState

/// What the learner is in the middle of. The later ones lose more if a new session starts.
enum class QuizActivity {
    None,          // before the first answer, or at the report
    BetweenCards,  // the next question is open
    LookingBack,   // at a completed card
    Reading,       // a turned word card, to rate it
    Correcting,    // a rating that can still be changed
    Answering,     // a cloze or handwriting card is answered, but not rated
    Saving,        // the last ratings
};

/// A question about a word.
struct QuizCard {
    VALUE(QuizCard)
    QML_VALUE_TYPE(quizCard)
    FIELD(DueCard, dueCard);
    QuizCardKind cardType = QuizCardKind::Word;
    FIELD(QList<ExampleSentence>, examples);  // for word cards
    OPTIONAL(ExampleQuizCard, quiz);          // for cloze cards
    FIELD(bool, hasTwin) = false;             // in the deck of the day
};

/// What a session of the quiz knows about the study day since its start.
struct QuizDay {
    VALUE(QuizDay)
    QML_VALUE_TYPE(quizDay)
    QString startedOn;                          // study day by the device's clock
    FIELD(QString, studyDate);                  // study day of the deck, such as "2026-07-01"
    QList<QuizHistoryCardResponse> priorCards;  // the cards, if they could be loaded
    FIELD(int, doneToday) = 0;                  // number of cards answered before this session
    FIELD(int, dayTarget) = 0;
    FIELD(bool, scoped) = false;  // to some wordbooks or a JLPT level; new settings come later
    OPTIONAL(DailyStatsResponse, todayStats);      // before this session
    std::optional<DailyStatsResponse> finalStats;  // after it, with the ratings of other devices
    bool dailyGoalReached = false;                 // no cards because the goal was reached
    // number of selected wordbooks, if none of them is accessible
    FIELD(int, unreadableWordbookCount) = 0;
    bool withoutWords = false;  // the learner has none at all
    bool takesWords = true;     // those that are added now are still asked today
    // the cards were left on an earlier day: the server didn't respond, and has others for today
    bool carriedOver = false;
};

/// State of the daily quiz, from the first card to the report.
struct QuizSessionState {
    VALUE(QuizSessionState)
    QML_VALUE_TYPE(quizSessionState)
    QList<QuizCard> cards;
    FIELD(QuizDay, day);
    FIELD(QuizSettingsResponse, settings);
    FIELD(int, sessionNumber) = 0;
    FIELD(int, timeLimitSeconds) = 0;  // limit for the current question; 0 if there is none

    // Navigation
    int index = 0;               // index of the current card; `total` for the report
    int viewingPriorIndex = -1;  // index of the displayed earlier card, or -1
    FIELD(bool, revealed) = false;
    // answer on the current card until it is rated: of a cloze card, of a handwriting card
    std::optional<QString> selectedTerm;
    OPTIONAL(WritingSnapshot, writingVerdict);

    // Answers by card index
    QMap<int, Rating> ratings;
    QMap<int, ReviewSnapshot> answers;
    // index of the word card whose rating can still be changed
    int editableWordIndex = -1;
    bool wordRatingEditing = false;  // whether the learner is changing that rating
    FIELD(int, wordReviewSaveState) = WordReviewSaveState::Idle;
    int masteredCount = 0;
    bool committing = false;  // waiting for the last ratings to be saved
    FIELD(int, failedSaves) = 0;
    // the server rejected a rating, so that a new session is necessary
    FIELD(bool, reviewReloadRequired) = false;

    Q_PROPERTY(int total READ total FINAL)
    Q_PROPERTY(QVariant current READ currentOrNull FINAL)            // card at `index`
    Q_PROPERTY(QVariant currentPrior READ currentPriorOrNull FINAL)  // the displayed earlier card
    Q_PROPERTY(int currentRating READ currentRating FINAL)
    Q_PROPERTY(bool answeredCorrectly READ answeredCorrectly FINAL)
    Q_PROPERTY(int earnedRating READ earnedRating FINAL)
    Q_PROPERTY(bool canGoBack READ canGoBack FINAL)
    Q_PROPERTY(bool canGoForward READ canGoForward FINAL)
    Q_PROPERTY(bool isTimed READ isTimed FINAL)
    Q_PROPERTY(bool wantsWords READ wantsWords FINAL)  // the day has room for new ones
    Q_PROPERTY(int dayTotal READ dayTotal FINAL)
    Q_PROPERTY(QString nextDay READ nextDay FINAL)  // when the next quiz begins, such as "09:00"
    Q_PROPERTY(int dayPosition READ dayPosition FINAL)
    // unique ID of the current question
    Q_PROPERTY(QString question READ question FINAL)
    // answer on the card at `index`, also if that is completed
    Q_PROPERTY(QVariant shownTerm READ shownTermOrNull FINAL)
    Q_PROPERTY(QVariant shownVerdict READ shownVerdictOrNull FINAL)
    Q_PROPERTY(QuizSessionReportStats report READ report FINAL)  // totals of today
    // all cards of today, after the last one
    Q_PROPERTY(ListenReplay listenReplay READ listenReplay FINAL)
    Q_PROPERTY(int body READ body FINAL)  // a `QuizBody`
    Q_PROPERTY(int bar READ bar FINAL)    // a `QuizBar`

    int total() const { return int(cards.size()); }
    bool isComplete() const { return index >= total(); }
    const QuizCard *current() const { return isComplete() ? nullptr : &cards[index]; }
    const QuizHistoryCardResponse *currentPrior() const {
        return viewingPriorIndex < 0 ? nullptr : &day.priorCards[viewingPriorIndex];
    }
    QuizRating::Value currentRating() const { return QuizRating::Value(ratings.value(index)); }
    int remainingCards() const { return total() - index; }
    QuizActivity activity() const;
    /// Whether the number and kinds of cards are the same with these settings.
    bool follows(const QuizSettingsResponse &other) const {
        return settings.sessionSize == other.sessionSize &&
            settings.exampleQuizRatio == other.exampleQuizRatio &&
            settings.writingQuizRatio == other.writingQuizRatio;
    }
    bool isReviewingAnswered() const { return currentRating() || currentPrior(); }
    /// Answered but not rated. Word cards have only a rating.
    bool hasUnratedAnswer() const { return selectedTerm || writingVerdict; }
    bool isAnswered(int place) const {
        return ratings.contains(place) || answers.contains(place) ||
            (place == index && hasUnratedAnswer());
    }
    /// Whether one of these words is among the remaining cards.
    bool asksAny(const QStringList &wordIds) const;
    bool answeredCorrectly() const;
    /// The rating for the answer on the current card.
    QuizRating::Value earnedRating() const;
    bool canCorrectWordRating() const;
    /// Whether the current card can't be left because the server has another rating or none.
    bool mustReload() const {
        return canCorrectWordRating() && wordReviewSaveState >= WordReviewSaveState::Conflict;
    }
    bool canGoBack() const {
        return currentPrior() ? viewingPriorIndex > 0 : index > 0 || !day.priorCards.isEmpty();
    }
    bool canGoForward() const { return isReviewingAnswered() && !canCorrectWordRating(); }
    bool canAskAi() const;
    bool isTimed() const;
    bool shortOfDayTarget() const { return day.dayTarget > 0 && dayTotal() < day.dayTarget; }
    bool wantsWords() const { return shortOfDayTarget() && day.takesWords && !day.carriedOver; }
    int dayTotal() const { return day.doneToday + total(); }
    int dayPosition() const;
    QString nextDay() const { return localDayStart(settings); }
    /// Identifies the current card. Another takes its place if its word is removed.
    QString question() const;
    std::optional<QString> shownTerm() const;
    std::optional<WritingSnapshot> shownVerdict() const;
    QuizSessionReportStats report() const;
    ListenReplay listenReplay() const;
    QuizBody::Value body() const;
    QuizBar::Value bar() const;

private:
    QVariant currentOrNull() const {
        return current() ? QVariant::fromValue(*current()) : QVariant::fromValue(nullptr);
    }
    QVariant currentPriorOrNull() const {
        return currentPrior() ? QVariant::fromValue(*currentPrior()) : QVariant::fromValue(nullptr);
    }
    QVariant shownTermOrNull() const { return orNull(shownTerm()); }
    QVariant shownVerdictOrNull() const { return orNull(shownVerdict()); }
};
