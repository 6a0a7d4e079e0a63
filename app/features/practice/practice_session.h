#pragma once
#include "core/view_model.h"
#include "data/repositories/practice_scope.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/study_repository.h"
#include "data/repositories/word_repository.h"
#include "ui.h"

class Session;
class WordbookRepository;

struct PracticeState {
    VALUE(PracticeState)
    QML_VALUE_TYPE(practiceState)
    QList<WordResponse> words;  // without those that were mastered meanwhile
    Keyed<QList<ExampleSentence>> examplesByEntry;
    QSet<QString> answered;  // words from which the learner went on
    FIELD(int, index) = 0;   // of the card on screen
    FIELD(bool, revealed) = false;
    FIELD(bool, completed) = false;
    FIELD(int, masteredCount) = 0;

    Q_PROPERTY(int total READ total FINAL)
    Q_PROPERTY(int position READ position FINAL)
    Q_PROPERTY(QVariant current READ currentOrNull FINAL)
    Q_PROPERTY(QList<ExampleSentence> currentExamples READ currentExamples FINAL)
    Q_PROPERTY(bool isReviewingAnswered READ isReviewingAnswered FINAL)

    int total() const { return int(words.size()); }
    int position() const { return std::clamp(index + 1, 1, std::max(total(), 1)); }
    const WordResponse *current() const { return index < total() ? &words[index] : nullptr; }
    QList<ExampleSentence> currentExamples() const {
        return current() ? examplesByEntry.value(current()->dictionaryEntryId)
                         : QList<ExampleSentence>();
    }
    bool isReviewingAnswered() const { return current() && answered.contains(current()->id); }
    /// Past the last card the session is over.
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

/// Random words, one after the other, of which the learner says the answer to themselves. It
/// changes no date of review.
class PracticeSession : public ViewModel {
    VIEW_MODEL(PracticeState)
public:
    PracticeSession(Session &session, PracticeScope scope);
    Q_INVOKABLE void toggleReveal();
    /// Counts the card as practised and goes on.
    Q_INVOKABLE void advance();
    /// Takes the word out of the session and marks it as mastered.
    Q_INVOKABLE void master();
    Q_INVOKABLE void goBack();
    /// Only past cards from which the learner went on before.
    Q_INVOKABLE void goForward();

private:
    Task<> load(Run) override;
    Task<> renew();
    Task<> countAndGoOn();
    Task<> take(QString wordId);

    const PracticeScope scope_;
    WordRepository &words_;
    WordbookRepository &wordbooks_;
    StudyRepository &study_;
    QuizRepository &quiz_;
    const Ui &ui_;
};
