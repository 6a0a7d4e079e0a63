#include "practice_session.h"
#include "data/repositories/scoped_word_pool.h"
#include "domain/quiz/word_choice.h"
#include "quiz_texts.h"
#include "session.h"
#include "word_detail_texts.h"
#include "words_texts.h"

PracticeSession::PracticeSession(Session &session, PracticeScope scope)
    : scope_(scope),
      words_(session.service<WordRepository>()),
      wordbooks_(session.service<WordbookRepository>()),
      study_(session.service<StudyRepository>()),
      quiz_(session.service<QuizRepository>()),
      ui_(session.ui) {
    connect(&words_, &WordRepository::changed, this, [this](const WordResponse &word) {
        change([&](PracticeState &next) {
            for (WordResponse &each : next.words)
                if (each.id == word.id) each = word;
        });
        restartLoad();
    });
}

Task<> PracticeSession::load(Run) {
    if (state_.completed && !isBeingReplaced()) co_return;
    if (state_.current()) co_return co_await renew();
    const int count = (co_await study_.syncSettings()).sessionSize;
    const auto pool = co_await loadWordsToChoose(*this, scope_, count, words_, wordbooks_);
    const auto words = selectPracticeWords(pool, count, *QRandomGenerator::global());
    publish({.words = words, .examplesByEntry = co_await quiz_.examplesByEntry(entriesOf(words))});
}

/// Updates the words of the current cards.
Task<> PracticeSession::renew() {
    const auto pool = co_await loadScopedWordPool(*this, scope_, words_, wordbooks_);
    const auto examples = co_await quiz_.examplesByEntry(entriesOf(state_.words));
    PracticeState next = state_;
    for (WordResponse &card : next.words) {
        const auto word = std::ranges::find(pool, card.id, &WordResponse::id);
        if (word != pool.end()) card = *word;
    }
    next.examplesByEntry = examples;
    publish(next);
}

void PracticeSession::toggleReveal() {
    change([](PracticeState &next) { next.revealed = !next.revealed; });
}

void PracticeSession::goBack() {
    if (state_.index > 0) change([](PracticeState &next) { next.show(next.index - 1, true); });
}

void PracticeSession::goForward() {
    if (!state_.isReviewingAnswered()) return;
    change([](PracticeState &next) {
        next.show(next.index + 1);
        next.revealed = next.isReviewingAnswered();
    });
}

void PracticeSession::advance() {
    if (state_.current()) countAndContinue(state_.current()->id).detach();
}

/// Doesn't wait for the server, so that practice goes on without a connection.
Task<> PracticeSession::countAndContinue(QString wordId) {
    change([&](PracticeState &next) {
        next.answered += wordId;
        next.show(next.index + 1);
    });
    if (co_await failureOf(study_.incrementPractice()) && !std::exchange(uncounted_, true))
        ui_.warn(QuizTexts(ui_.texts).practiceFailed());
}

void PracticeSession::master() {
    if (state_.current()) take(*state_.current(), state_.index, state_.revealed).detach();
}

/// Shows the next card at once. After the last one, this is the first card, which the learner has
/// completed but may not remember yet.
Task<> PracticeSession::take(WordResponse word, int card, bool revealed) {
    change([&](PracticeState &next) {
        next.words.removeAt(card);
        next.masteredCount += !word.mastered;
        next.show(card < next.total() ? card : 0);
    });
    const int shown = state_.index;
    const auto failure = co_await failureOf(words_.setMastered(word, true));
    if (!failure) co_return;
    const bool deleted = isNotFound(failure);  // meanwhile
    change([&](PracticeState &next) {
        next.masteredCount -= !word.mastered;
        if (deleted) return;
        next.words.insert(std::min(card, next.total()), word);
        if (next.index == shown) next.show(card, revealed);
        else if (card < next.index) ++next.index;  // the learner has gone on
    });
    deleted ? ui_.say(WordDetailTexts(ui_.texts).wordUnavailable())
            : ui_.warn(WordsTexts(ui_.texts).masterFailed());
}
