#pragma once
#include "core/view_model.h"
#include "data/api/word.h"
#include "data/repositories/practice_scope.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/study_repository.h"
#include "data/repositories/word_repository.h"
#include "domain/quiz/word_choice.h"
#include "ui.h"

class Session;
class WordbookRepository;

struct PracticeState {
    VALUE(PracticeState)
    QML_VALUE_TYPE(practiceState)
    QList<WordResponse> words;  // without words that were mastered in this session
    Keyed<QList<ExampleSentence>> examplesByEntry;
    QSet<QString> answered;  // IDs of the words that were completed
    FIELD(int, index) = 0;   // index of the current card
    FIELD(bool, revealed) = false;
    FIELD(bool, completed) = false;
    FIELD(int, masteredCount) = 0;

    Q_PROPERTY(int total READ total FINAL)
    Q_PROPERTY(int position READ position FINAL)
    Q_PROPERTY(QVariant current READ currentOrNull FINAL)
    Q_PROPERTY(QList<ExampleSentence> currentExamples READ currentExamples FINAL)
    Q_PROPERTY(bool currentHasTwin READ currentHasTwin FINAL)
    Q_PROPERTY(bool isReviewingAnswered READ isReviewingAnswered FINAL)

    int total() const { return int(words.size()); }
    int position() const { return std::clamp(index + 1, 1, std::max(total(), 1)); }
    const WordResponse *current() const { return index < total() ? &words[index] : nullptr; }
    QList<ExampleSentence> currentExamples() const {
        return current() ? examplesByEntry.value(current()->dictionaryEntryId)
                         : QList<ExampleSentence>();
    }
    bool currentHasTwin() const { return current() && hasTwin(*current(), words); }
    bool isReviewingAnswered() const { return current() && answered.contains(current()->id); }
    /// Completes the session after the last card.
    void show(int card, bool withAnswer = false) {
        index = card;
        revealed = withAnswer;
        completed = card >= total();
    }

private:
    QVariant currentOrNull() const {
        return current() ? QVariant::fromValue(*current()) : QVariant::fromValue(nullptr);
    }
};

/// Random flashcards, self-checked. Doesn't affect the review dates.
class PracticeSession : public ViewModel {
    VIEW_MODEL(PracticeState)
public:
    PracticeSession(Session &session, PracticeScope scope);
    Q_INVOKABLE void toggleReveal();
    /// Counts the card in the statistics and shows the next one.
    Q_INVOKABLE void advance();
    /// Marks the word as mastered and removes it from the session.
    Q_INVOKABLE void master();
    Q_INVOKABLE void goBack();
    /// Only back to cards that were completed before.
    Q_INVOKABLE void goForward();

private:
    Task<> load(Run) override;
    Task<> renew();
    Task<> countAndContinue(QString wordId);
    Task<> take(WordResponse word, int card, bool revealed);

    const PracticeScope scope_;
    bool uncounted_ = false;  // the learner knows that cards aren't counted
    WordRepository &words_;
    WordbookRepository &wordbooks_;
    StudyRepository &study_;
    QuizRepository &quiz_;
    const Ui &ui_;
};
