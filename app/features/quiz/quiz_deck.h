#pragma once
#include "data/repositories/quiz_repository.h"
#include "data/repositories/study_repository.h"
#include "domain/quiz/card_mix.h"
#include "quiz_session_state.h"

class ScreenReaderStatus;
class Session;
class WordRepository;
class WordbookRepository;

/// The data for creating the cards of a day.
struct QuizCardParts {
    QList<DueCard> due;
    CardShares shares;
    Keyed<QList<ExampleSentence>> examples = {};  // by dictionary entry
    QList<ExampleChoice> distractors = {};
    std::optional<QuizCard> seen = {};  // the current card before a reload, without an answer
};

/// Creates a card for each word, in order. Each type of card gets words that support it. If there
/// are too few, the others get word cards.
QList<QuizCard> makeQuizCards(const QuizCardParts &parts, QRandomGenerator &random);

/// The totals of a study day, such as "2026-07-01".
std::optional<DailyStatsResponse> statsOf(
    const QString &day, const QList<DailyStatsResponse> &stats);

/// Creates the daily quiz. The server stores the selected words, so that all devices have the same.
class QuizDeck : public QObject {
public:
    explicit QuizDeck(Session &session);
    /// Creates a session with the remaining cards of today. Words that aren't due any more with an
    /// `unsent` rating are skipped. `seen` keeps its question.
    Task<QuizSessionState> build(
        Run, Moment now, QList<RecordReviewRequest> unsent, std::optional<QuizCard> seen);
    /// The same card in the current language.
    Task<QuizCard> translated(QuizCard card);

private:
    Task<QuizDeckResponse> fill(QuizDeckResponse deck, QuizSettingsResponse settings, int budget,
        QSet<QString> rated, QSet<QString> notDue);
    Task<QStringList> chooseWords(QuizSettingsResponse settings, int places, QSet<QString> taken);
    Task<bool> ownsAnyOf(QStringList wordbooks);
    Task<QList<QuizCard>> makeCards(QList<DueCard> due, QuizDeckResponse deck,
        QuizSettingsResponse settings, std::optional<QuizCard> seen);
    Task<QuizDay> completed(
        QuizDay day, QuizDeckResponse deck, QuizSettingsResponse settings, int cards);
    Task<std::optional<QuizCard>> withSameQuestion(std::optional<QuizCard> seen);
    Task<QList<QuizHistoryCardResponse>> priorCards(DateTime day);

    StudyRepository &study_;
    QuizRepository &quiz_;
    WordRepository &words_;
    WordbookRepository &wordbooks_;
    const ScreenReaderStatus &reader_;
    QRandomGenerator random_ = QRandomGenerator::securelySeeded();
};
