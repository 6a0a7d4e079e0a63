#pragma once
#include "data/repositories/quiz_repository.h"
#include "data/repositories/study_repository.h"
#include "domain/quiz/card_mix.h"
#include "quiz_session_state.h"

class Session;

/// What the cards of a day are made of.
struct QuizCardParts {
    QList<DueCard> due;
    CardShares shares;
    Keyed<QList<ExampleSentence>> examples = {};  // by dictionary entry
    QList<ExampleChoice> distractors = {};
    std::optional<QuizCard> seen = {};  // and not answered yet
};

/// One card for each word, in their order. A word that can't be asked in its turn's way becomes a
/// word card.
QList<QuizCard> makeQuizCards(const QuizCardParts &parts, QRandomGenerator &random);

/// Puts together what the learner is asked today. The server keeps the choice of words, so that all
/// devices ask the same.
class QuizDeck : public QObject {
public:
    explicit QuizDeck(Session &session);
    /// A session with the cards that are left of today. `unsent` are words whose rating the server
    /// has yet to hear of: they aren't asked again. What the learner has `seen` of a session before
    /// it is asked in the same way.
    Task<QuizSessionState> build(Moment now, QSet<QString> unsent, std::optional<QuizCard> seen);

private:
    Task<QStringList> chooseWords(QuizSettingsResponse settings, int budget, QSet<QString> taken);
    Task<QList<QuizCard>> makeCards(QuizCardParts parts);
    Task<QList<QuizHistoryCardResponse>> priorCards(DateTime day);

    StudyRepository &study_;
    QuizRepository &quiz_;
    QRandomGenerator random_ = QRandomGenerator::securelySeeded();
};
