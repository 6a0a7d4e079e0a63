#include "quiz_session_state.h"
#include "core/convert.h"

QuizActivity QuizSessionState::activity() const {
    if (committing) return QuizActivity::Saving;
    if (isComplete()) return QuizActivity::None;
    if (hasUnratedAnswer()) return QuizActivity::Answering;
    if (canCorrectWordRating()) return QuizActivity::Correcting;
    if (isReviewingAnswered()) return QuizActivity::LookingBack;
    if (revealed) return QuizActivity::Reading;
    return ratings.isEmpty() ? QuizActivity::None : QuizActivity::BetweenCards;
}

bool QuizSessionState::asksAny(const QStringList &wordIds) const {
    for (int place = 0; place < total(); ++place)
        if (!ratings.contains(place) && wordIds.contains(cards[place].dueCard.word.id)) return true;
    return false;
}

bool QuizSessionState::answeredCorrectly() const {
    if (writingVerdict) return writingVerdict->correct;
    return current() && current()->quiz && revealed && selectedTerm == current()->quiz->answer.term;
}

QuizRating::Value QuizSessionState::earnedRating() const {
    if (writingVerdict) return answeredCorrectly() ? QuizRating::Easy : QuizRating::Hard;
    return answeredCorrectly() ? QuizRating::Good : QuizRating::Again;
}

bool QuizSessionState::canCorrectWordRating() const {
    return !currentPrior() && current() && current()->cardType == QuizCardKind::Word &&
        currentRating() && editableWordIndex == index;
}

bool QuizSessionState::canAskAi() const {
    return isReviewingAnswered() || isComplete() || hasUnratedAnswer();
}

bool QuizSessionState::isTimed() const {
    if (timeLimitSeconds <= 0 || isComplete() || isReviewingAnswered()) return false;
    return current()->cardType == QuizCardKind::Word ||
        (current()->cardType == QuizCardKind::Example && !selectedTerm);
}

int QuizSessionState::dayPosition() const {
    const int place = currentPrior() ? viewingPriorIndex + 1 : day.doneToday + index + 1;
    return std::clamp(place, 1, std::max(dayTotal(), 1));
}

QString QuizSessionState::question() const {
    const QString word = current() ? current()->dueCard.word.id : QString();
    return QString("%1:%2:%3").arg(sessionNumber).arg(index).arg(word);
}

std::optional<QString> QuizSessionState::shownTerm() const {
    const auto stored = answers.value(index).example;
    return selectedTerm ? selectedTerm : stored ? stored->picked : std::nullopt;
}

std::optional<WritingSnapshot> QuizSessionState::shownVerdict() const {
    return writingVerdict ? writingVerdict : answers.value(index).writing;
}

QuizSessionReportStats QuizSessionState::report() const {
    if (day.finalStats) return convert<QuizSessionReportStats>(*day.finalStats);
    auto all = convert<QuizSessionReportStats>(day.todayStats.value_or(DailyStatsResponse()));
    for (const auto &[place, rating] : ratings.asKeyValueRange())
        addRating(all, cards[place].dueCard.progress, rating);
    all.masteredInSessionCount += masteredCount;
    return all;
}

ListenReplay QuizSessionState::listenReplay() const {
    if (!isComplete() && !day.dailyGoalReached) return {};
    ListenReplay replay = buildHistoryListenReplay(day.priorCards);
    for (const QuizCard &card : cards) {
        replay.cards += {card.dueCard.word, {}};
        if (card.quiz) replay.cards.last().example = card.quiz->example;
        else if (!card.examples.isEmpty()) replay.cards.last().example = card.examples.first();
    }
    return replay;
}

static QuizBody::Value bodyOf(QuizCardKind kind) {
    switch (kind) {
    case QuizCardKind::Word: return QuizBody::Word;
    case QuizCardKind::Example: return QuizBody::Example;
    case QuizCardKind::Writing: return QuizBody::Writing;
    }
    Q_UNREACHABLE();
}

QuizBody::Value QuizSessionState::body() const {
    if (currentPrior()) return QuizBody::EarlierCard;
    if (current()) return bodyOf(current()->cardType);
    if (total()) return committing ? QuizBody::Committing : QuizBody::Report;
    if (day.dailyGoalReached) return QuizBody::GoalReached;
    return day.unreadableWordbookCount ? QuizBody::Unreadable
        : day.withoutWords             ? QuizBody::WithoutWords
                                       : QuizBody::CaughtUp;
}

QuizBar::Value QuizSessionState::bar() const {
    if (currentPrior()) return QuizBar::Answered;
    if (!current())
        return (total() && !committing) || (!total() && day.dailyGoalReached) ? QuizBar::Results
                                                                              : QuizBar::None;
    if (canCorrectWordRating()) return wordRatingEditing ? QuizBar::Rating : QuizBar::Selection;
    if (currentRating()) return QuizBar::Answered;
    switch (current()->cardType) {
    case QuizCardKind::Word: return QuizBar::Rating;
    case QuizCardKind::Example: return revealed ? QuizBar::ExampleAnswer : QuizBar::None;
    case QuizCardKind::Writing: return writingVerdict ? QuizBar::WritingVerdict : QuizBar::Writing;
    }
    Q_UNREACHABLE();
}
