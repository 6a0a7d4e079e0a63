#pragma once
#include "domain/quiz/card_mix.h"
#include <QList>
#include <QString>
#include <array>
#include <optional>
#include <variant>

struct QuizDistractor {
    QString term, reading;
    bool operator==(const QuizDistractor &) const = default;
};

/// A cloze card as it was shown.
struct ExampleCardSnapshot {
    QString sentence;
    std::optional<QString> sentenceReading = {}, sentenceMeaning = {};
    QString answer = {};  // inflected as in the sentence
    QList<QuizDistractor> distractors = {};
    bool operator==(const ExampleCardSnapshot &) const = default;
};
struct WordCardSnapshot {
    bool operator==(const WordCardSnapshot &) const = default;
};
struct WritingCardSnapshot {
    bool operator==(const WritingCardSnapshot &) const = default;
};
// a cloze card without stored content
struct UnrecordedExampleCardSnapshot {
    bool operator==(const UnrecordedExampleCardSnapshot &) const = default;
};
// a card of unknown type
struct UnknownQuizCardSnapshot {
    bool operator==(const UnknownQuizCardSnapshot &) const = default;
};

/// The content of a quiz card.
using QuizCardSnapshot = std::variant<WordCardSnapshot, WritingCardSnapshot, ExampleCardSnapshot,
    UnrecordedExampleCardSnapshot, UnknownQuizCardSnapshot>;

/// The selected choice or the recognized handwriting. Empty if there was none.
struct QuizCardAnswer {
    QString response;
    bool correct = false;
    bool operator==(const QuizCardAnswer &) const = default;
};

enum class QuizAnswerOutcome { correct, incorrect, selfRated, unknown };

/// The result of a card.
struct QuizMiss {
    QuizAnswerOutcome outcome = QuizAnswerOutcome::unknown;
    QString term = {}, reading = {}, meaning = {};
    std::optional<QuizCardKind> cardKind = {};  // not always recorded
    int quality = 0;                            // the rating, 1 to 4
    std::optional<QString> response = {};       // the selected choice or the recognized handwriting
    QString nameOfKind() const { return cardKind ? wireName(*cardKind) : "unknown"; }
    bool answered() const {
        return outcome == QuizAnswerOutcome::correct || outcome == QuizAnswerOutcome::incorrect;
    }
    bool operator==(const QuizMiss &) const = default;
};

/// The results of a quiz session.
struct QuizSessionSummary {
    int total = 0, correct = 0;             // `correct` counts Good and Easy
    QList<QuizMiss> misses = {};            // the other cards, in order
    std::array<int, 4> outcomeCounts = {};  // indexed by `QuizAnswerOutcome`
    std::optional<QString> date = {};
    bool operator==(const QuizSessionSummary &) const = default;
};

/// A conversation about a quiz card, or about a whole session.
struct QuizScope {
    QString sessionId;  // "quiz" while only the study date is known
    std::optional<QString> wordId = {}, term = {}, reading = {};
    std::optional<int> rating = {};  // 1 to 4
    bool attempted = false;          // whether the answer has been revealed
    std::optional<QuizCardAnswer> answer = {};
    std::optional<int> pendingRating = {};  // selected but not submitted
    std::optional<QuizCardSnapshot> snapshot = {};
    std::optional<QuizSessionSummary> summary = {};
    std::optional<QString> studyDate = {};
    bool operator==(const QuizScope &) const = default;
};
