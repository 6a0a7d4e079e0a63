#include "quiz_history_practice.h"
#include "native/screen_reader.h"
#include "session.h"

PracticeQuestion::Kind practiceQuestion(const QuizHistoryCardResponse &card, bool isHeard) {
    const auto snapshot = card.snapshot.value_or(ReviewSnapshot());
    const auto &example = snapshot.example;
    if (example && !example->maskTarget.isEmpty() &&
        example->sentence.contains(example->maskTarget) &&
        example->choices.contains(example->answer))
        return PracticeQuestion::Example;
    const bool isWritten = snapshot.writing && !snapshot.writing->answer.isEmpty() && !isHeard;
    return isWritten ? PracticeQuestion::Writing : PracticeQuestion::Flashcard;
}

QuizHistoryPractice::QuizHistoryPractice(
    Session &session, const QList<QuizHistoryCardResponse> &cards, const QString &date)
    : ViewModel(Ready) {
    const auto &reader = session.service<ScreenReaderStatus>();
    publish({.cards = cards, .date = date, .isHeard = reader.isRunning()});
    connect(&reader, &ScreenReaderStatus::changed, this,
        [this, &reader] { change([&](auto &next) { next.isHeard = reader.isRunning(); }); });
}

void QuizHistoryPractice::toggleReveal() {
    if (state().question() == PracticeQuestion::Flashcard)
        change([](auto &next) { next.revealed = !next.revealed; });
}

void QuizHistoryPractice::choose(const QString &term) {
    if (state().question() == PracticeQuestion::Example && !state().answered())
        change([&](auto &next) { next.picked = term; });
}

void QuizHistoryPractice::submitWriting(const QString &recognized, bool correct) {
    if (state().question() == PracticeQuestion::Writing && !state().answered())
        change([&](auto &next) {
            next.verdict = {.answer = next.current()->snapshot->writing->answer,
                .correct = correct,
                .recognized = nonEmpty(recognized)};
        });
}

void QuizHistoryPractice::advance() {
    if (state().answered())
        publish({.cards = state().cards,
            .date = state().date,
            .index = state().index + 1,
            .isHeard = state().isHeard});
}
