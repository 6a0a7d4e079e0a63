#include "quiz_moves.h"
#include "core/convert.h"
#include "data/repositories/quiz_repository.h"

/// Keeps an unrated answer while the learner views other cards.
static void turnTo(QuizSessionState &quiz, int index, int prior = -1) {
    if (quiz.selectedTerm || quiz.writingVerdict) quiz.answers[quiz.index] = *answerOf(quiz);
    quiz.index = index;
    quiz.viewingPriorIndex = prior;
    const bool open = prior < 0 && !quiz.ratings.contains(index);
    const ReviewSnapshot answer = open ? quiz.answers.value(index) : ReviewSnapshot();
    quiz.selectedTerm = answer.example ? answer.example->picked : std::nullopt;
    quiz.writingVerdict = answer.writing;
    quiz.revealed = !open || quiz.selectedTerm;
}

/// The rating of a word card becomes final.
static void settleRating(QuizSessionState &quiz) {
    quiz.editableWordIndex = -1;
    quiz.wordRatingEditing = false;
    quiz.wordReviewSaveState = WordReviewSaveState::Idle;
}

void leaveCard(QuizSessionState &quiz) {
    turnTo(quiz, quiz.index + 1);
    settleRating(quiz);
    quiz.timeLimitSeconds = quiz.settings.timeLimitSeconds;
    quiz.committing = quiz.isComplete();
}

void stepBack(QuizSessionState &quiz) {
    if (quiz.currentPrior()) turnTo(quiz, quiz.index, quiz.viewingPriorIndex - 1);
    else if (quiz.index == 0) turnTo(quiz, 0, int(quiz.day.priorCards.size()) - 1);
    else turnTo(quiz, quiz.index - 1);
}

void stepForward(QuizSessionState &quiz) {
    const int prior = quiz.viewingPriorIndex + 1;
    if (!quiz.currentPrior()) turnTo(quiz, quiz.index + 1);
    else turnTo(quiz, quiz.index, prior < quiz.day.priorCards.size() ? prior : -1);
    quiz.committing = quiz.isComplete();  // the cards after this one are gone
}

void removeWord(QuizSessionState &quiz, const QString &wordId) {
    for (int place = quiz.total() - 1; place >= 0; --place) {
        const bool done = quiz.ratings.contains(place) && place != quiz.editableWordIndex;
        if (done || quiz.cards[place].dueCard.word.id != wordId) continue;
        quiz.cards.removeAt(place);
        quiz.ratings.remove(place);
        quiz.answers.remove(place);
        if (place == quiz.editableWordIndex) settleRating(quiz);
        if (place != quiz.index) continue;
        quiz.selectedTerm.reset();
        quiz.writingVerdict.reset();
        --quiz.index;
        leaveCard(quiz);
    }
}

void updateWord(QuizSessionState &quiz, const QString &id, const WordResponse &word) {
    for (QuizHistoryCardResponse &card : quiz.day.priorCards)
        if (card.word.id == id) card.word = word;
    // the sentences have the former term: what was answered stays as it was
    const auto update = [&](ExampleChoice &choice) {
        if (choice.id != id) return;
        if (choice.term == word.term) choice = convert<ExampleChoice>(word);
        choice.id = word.id;
    };
    for (int place = 0; place < quiz.total(); ++place) {
        QuizCard &card = quiz.cards[place];
        if (card.dueCard.word.id == id) {
            const bool fits = card.dueCard.word.term == word.term || quiz.isAnswered(place);
            card.dueCard.word = word;
            const QuizCardKind kind = card.quiz ? QuizCardKind::Word : card.cardType;
            if (!fits) card = {.dueCard = card.dueCard, .cardType = kind};
        }
        if (!card.quiz) continue;
        update(card.quiz->answer);
        std::ranges::for_each(card.quiz->choices, update);
    }
}

void updateCard(QuizSessionState &quiz, const DueCard &known) {
    updateWord(quiz, known.word.id, known.word);
    for (int place = 0; place < quiz.total(); ++place)
        if (DueCard &card = quiz.cards[place].dueCard;
            card.word.id == known.word.id && !quiz.ratings.contains(place))
            card.progress = known.progress;
}

QuizSessionState restOn(const QString &today, const QuizSessionState &quiz) {
    const auto date = [](const QString &text) { return QDate::fromString(text, Qt::ISODate); };
    const qint64 passed = date(quiz.day.startedOn).daysTo(date(today));
    const QString day = date(quiz.day.studyDate).addDays(passed).toString(Qt::ISODate);
    QuizSessionState rest{.day = {.startedOn = today,
                              // not tomorrow, if the server's day began earlier than the device's
                              .studyDate = std::min(day, std::max(today, quiz.day.studyDate)),
                              .dayTarget = quiz.day.dayTarget,
                              .carriedOver = true},
        .settings = quiz.settings,
        .timeLimitSeconds = quiz.settings.timeLimitSeconds};
    for (int place = 0; place < quiz.total(); ++place)
        if (!quiz.ratings.contains(place)) rest.cards += quiz.cards[place];
    return rest;
}

std::optional<ReviewSnapshot> answerOf(const QuizSessionState &quiz) {
    const QuizCard &card = *quiz.current();
    if (card.cardType == QuizCardKind::Writing)
        return ReviewSnapshot{.writing = quiz.writingVerdict.value_or(
                                  WritingSnapshot{.answer = card.dueCard.word.term})};
    if (!card.quiz) return {};
    QStringList choices;
    for (const ExampleChoice &choice : card.quiz->choices) choices += choice.term;
    return ReviewSnapshot{.example = ExampleSnapshot{.answer = card.quiz->answer.term,
                              .choices = choices,
                              .maskTarget = card.quiz->maskTarget,
                              .picked = quiz.selectedTerm,
                              .sentence = card.quiz->example.sentence}};
}
