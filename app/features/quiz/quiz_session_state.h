#pragma once
#include "core/value.h"
#include "data/api/study_cards.h"
#include "domain/practice/listen_replay.h"
#include "domain/quiz/example_quiz_card.h"
#include "domain/study/memory_state.h"
#include "quiz_report.h"
#include "quiz_scene.h"

/// The ratings as pages name them. The numbers are those of `Rating`, and of a review's `quality`.
namespace QuizRating {
Q_NAMESPACE
QML_ELEMENT
enum Value { None, Again, Hard, Good, Easy };
Q_ENUM_NS(Value)
}  // namespace QuizRating

/// What became of the rating of the word card on screen. In `Conflict` it holds no longer, and the
/// quiz must be loaded again.
namespace WordReviewSaveState {
Q_NAMESPACE
QML_ELEMENT
enum Value { Idle, Saving, Saved, Failed, Conflict };
Q_ENUM_NS(Value)
}  // namespace WordReviewSaveState

/// A question about one word.
struct QuizCard {
    VALUE(QuizCard)
    QML_VALUE_TYPE(quizCard)
    FIELD(DueCard, dueCard);
    FIELD(QString, cardType);                 // "word", "example" or "writing"
    FIELD(QList<ExampleSentence>, examples);  // of a word card
    OPTIONAL(ExampleQuizCard, quiz);          // of an example card
};

/// How a handwritten answer was read, and whether it counts as right.
struct WritingVerdict {
    VALUE(WritingVerdict)
    QML_VALUE_TYPE(writingVerdict)
    OPTIONAL(QString, recognized);
    FIELD(bool, correct) = false;
};

/// The daily quiz, from its first card to its report.
struct QuizSessionState {
    VALUE(QuizSessionState)
    QML_VALUE_TYPE(quizSessionState)
    // What the deck brings, the same for the whole session
    QList<QuizCard> cards;
    QList<QuizHistoryCardResponse> priorCards;  // answered earlier on this day
    std::chrono::minutes dayStart{};            // after midnight, when a new study day begins
    // the study day by the device's clock, when the session was asked for
    QString startedOn;
    FIELD(int, deck) = 0;              // tells one session from another
    FIELD(QString, studyDate);         // of the deck, such as "2026-07-01"
    FIELD(int, timeLimitSeconds) = 0;  // for the question on screen; 0: untimed
    int nextLimit = 0;                 // for those that follow
    FIELD(int, doneToday) = 0;         // cards answered before this session began
    FIELD(int, dayTarget) = 0;
    OPTIONAL(DailyStatsResponse, todayStats);  // as they were then
    FIELD(bool, dailyGoalReached) = false;     // there are no cards because all are done
    // the selected wordbooks, when none of them can be viewed any more
    FIELD(int, unreadableWordbookCount) = 0;

    // Where the learner is
    FIELD(int, index) = 0;               // of the card on screen; beyond the last one: the report
    FIELD(int, viewingPriorIndex) = -1;  // of the earlier card that is on screen instead
    FIELD(bool, revealed) = false;
    OPTIONAL(QString, selectedTerm);           // chosen on the example card on screen
    OPTIONAL(WritingVerdict, writingVerdict);  // of the writing card on screen

    // What was answered, by the card's index, and what became of it
    QMap<int, Rating> ratings;
    QMap<int, ReviewSnapshot> answers;
    FIELD(int, editableWordIndex) = -1;      // the word card whose rating may still be changed
    FIELD(bool, wordRatingEditing) = false;  // and for which the learner chooses again
    FIELD(int, wordReviewSaveState) = WordReviewSaveState::Idle;
    FIELD(int, masteredCount) = 0;
    // the last card is answered, and the saves are on their way
    FIELD(bool, committing) = false;
    FIELD(int, failedSaves) = 0;
    // the server refused one of them: only a new session helps
    FIELD(bool, reviewReloadRequired) = false;

    Q_PROPERTY(int total READ total FINAL)
    Q_PROPERTY(QVariant current READ currentOrNull FINAL)            // the card at `index`
    Q_PROPERTY(QVariant currentPrior READ currentPriorOrNull FINAL)  // the earlier card on screen
    Q_PROPERTY(int currentRating READ currentRating FINAL)
    Q_PROPERTY(bool isReviewingAnswered READ isReviewingAnswered FINAL)
    Q_PROPERTY(bool answeredCorrectly READ answeredCorrectly FINAL)
    Q_PROPERTY(bool canGoBack READ canGoBack FINAL)
    Q_PROPERTY(bool canGoForward READ canGoForward FINAL)
    Q_PROPERTY(bool isTimed READ isTimed FINAL)
    Q_PROPERTY(bool shortOfDayTarget READ shortOfDayTarget FINAL)
    Q_PROPERTY(int dayTotal READ dayTotal FINAL)
    Q_PROPERTY(int position READ position FINAL)
    Q_PROPERTY(int dayPosition READ dayPosition FINAL)
    // names the question on screen among those of all sessions
    Q_PROPERTY(QString question READ question FINAL)
    // what was chosen on the example card at `index`, now or earlier
    Q_PROPERTY(QVariant picked READ pickedOrNull FINAL)
    Q_PROPERTY(QVariant verdict READ verdictOrNull FINAL)        // the same of a writing card
    Q_PROPERTY(QuizSessionReportStats report READ report FINAL)  // of the whole day so far
    // the day's cards, once all are done
    Q_PROPERTY(ListenReplay listenReplay READ listenReplay FINAL)
    Q_PROPERTY(int body READ body FINAL)  // what the page shows,
    Q_PROPERTY(int bar READ bar FINAL)    // and the buttons below it

    int total() const { return int(cards.size()); }
    bool isComplete() const { return index >= total(); }
    const QuizCard *current() const { return isComplete() ? nullptr : &cards[index]; }
    const QuizHistoryCardResponse *currentPrior() const {
        return viewingPriorIndex < 0 ? nullptr : &priorCards[viewingPriorIndex];
    }
    QuizRating::Value currentRating() const { return QuizRating::Value(ratings.value(index)); }
    int remainingCards() const { return total() - index; }
    /// Something was answered, and something is left: whatever changes elsewhere, the learner goes
    /// on undisturbed.
    bool inProgress() const {
        return committing || (!isComplete() && (revealed || writingVerdict || !ratings.isEmpty()));
    }
    bool isReviewingAnswered() const { return currentRating() || currentPrior(); }
    /// The card on screen is answered, and yet to be rated. A word card is only rated.
    bool isAnswered() const { return selectedTerm || writingVerdict; }
    /// Whether one of these words is still to be rated.
    bool asksAny(const QStringList &wordIds) const;
    bool answeredCorrectly() const;
    bool canCorrectWordRating() const;
    bool canGoBack() const {
        return currentPrior() ? viewingPriorIndex > 0 : index > 0 || !priorCards.isEmpty();
    }
    bool canGoForward() const { return isReviewingAnswered() && !canCorrectWordRating(); }
    bool canAskAi() const;
    bool isTimed() const;
    bool shortOfDayTarget() const { return dayTarget > 0 && dayTotal() < dayTarget; }
    int dayTotal() const { return doneToday + total(); }
    int position() const { return std::clamp(index + 1, 1, std::max(total(), 1)); }
    int dayPosition() const;
    QString question() const { return QString("%1:%2").arg(deck).arg(index); }
    std::optional<QString> picked() const;
    std::optional<WritingVerdict> verdict() const;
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
    QVariant pickedOrNull() const { return orNull(picked()); }
    QVariant verdictOrNull() const { return orNull(verdict()); }
};
