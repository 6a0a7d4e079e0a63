#pragma once
#include <QList>
#include <QString>
#include <array>
#include <optional>
#include <variant>

struct QuizDistractor {
    QString term, reading;
    bool operator==(const QuizDistractor &) const = default;
};

/// A sentence with a gap, as it was asked.
struct ExampleCardSnapshot {
    QString sentence;
    std::optional<QString> sentenceReading = {}, sentenceMeaning = {};
    QString answer = {};  // in the form that fills the gap
    QList<QuizDistractor> distractors = {};
    bool operator==(const ExampleCardSnapshot &) const = default;
};
struct WordCardSnapshot {
    bool operator==(const WordCardSnapshot &) const = default;
};
struct WritingCardSnapshot {
    bool operator==(const WritingCardSnapshot &) const = default;
};
// what it asked was not kept
struct UnrecordedExampleCardSnapshot {
    bool operator==(const UnrecordedExampleCardSnapshot &) const = default;
};
// nor of which kind it was
struct UnknownQuizCardSnapshot {
    bool operator==(const UnknownQuizCardSnapshot &) const = default;
};

/// What a quiz card showed.
using QuizCardSnapshot = std::variant<WordCardSnapshot, WritingCardSnapshot, ExampleCardSnapshot,
    UnrecordedExampleCardSnapshot, UnknownQuizCardSnapshot>;

/// What was picked, or read of the handwriting. Empty for nothing.
struct QuizCardAnswer {
    QString response;
    bool correct = false;
    bool operator==(const QuizCardAnswer &) const = default;
};

enum class QuizAnswerOutcome { correct, incorrect, selfRated, unknown };

/// What became of one card.
struct QuizMiss {
    QuizAnswerOutcome outcome = QuizAnswerOutcome::unknown;
    QString term = {}, reading = {}, meaning = {};
    QString cardKind = {};                 // "word", "example", "writing" or "unknown"
    int quality = 0;                       // the rating, 1 to 4
    std::optional<QString> response = {};  // what was picked or recognized
    bool answered() const {
        return outcome == QuizAnswerOutcome::correct || outcome == QuizAnswerOutcome::incorrect;
    }
    bool operator==(const QuizMiss &) const = default;
};

/// The results of a whole session.
struct QuizSessionSummary {
    int total = 0, correct = 0;             // correct: rated good or easy
    QList<QuizMiss> misses = {};            // all others, in order
    std::array<int, 4> outcomeCounts = {};  // by `QuizAnswerOutcome`
    std::optional<QString> date = {};
    bool operator==(const QuizSessionSummary &) const = default;
};

/// A conversation about one card of a quiz, or about all of them.
struct QuizScope {
    QString sessionId;  // "quiz" while only the study date is known
    std::optional<QString> wordId = {}, term = {}, reading = {};
    std::optional<int> rating = {};  // 1 to 4
    bool attempted = false;          // the answer is no secret any more
    std::optional<QuizCardAnswer> answer = {};
    std::optional<int> pendingRating = {};  // chosen, but not yet given
    std::optional<QuizCardSnapshot> snapshot = {};
    std::optional<QuizSessionSummary> summary = {};
    std::optional<QString> studyDate = {};
    bool operator==(const QuizScope &) const = default;
};
