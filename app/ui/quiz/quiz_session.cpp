#include "quiz_session.h"
#include "session.h"

QuizSession::QuizSession(Session &session) : session_(session), study_(session.the<StudyRepository>()), quiz_(session.the<QuizRepository>()) {}

Task<> QuizSession::load(Run) {
    const QuizDeckResponse deck = co_await study_.quizDeck();
    QuizSessionState next{.deck = state().deck + 1};
    for (const DueCard &card : deck.cards)
        if (!deck.completedWordIds.contains(card.word.id)) next.cards += {.dueCard = card, .cardType = "word"};
    publish(next);
}

void QuizSession::toggleReveal() {
    if (state().current() && state().current()->cardType == "word") change([](auto &next) { next.revealed = !next.revealed; });
}
void QuizSession::rate(QuizRating::Value) {}
void QuizSession::selectWordRating(QuizRating::Value) {}
void QuizSession::chooseWordRatingAgain() {}
void QuizSession::confirmWordRating() {}
void QuizSession::retryWordRating() {}
void QuizSession::choose(const QString &) {}
void QuizSession::submitWriting(const QString &, bool) {}
void QuizSession::setWritingVerdict(bool) {}
void QuizSession::timeOut(const QString &) {}
void QuizSession::goBack() {}
void QuizSession::goForward() {}
void QuizSession::retryFailedSaves() {}
void QuizSession::restart() { reload(); }
