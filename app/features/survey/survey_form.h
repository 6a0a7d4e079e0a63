#pragma once
#include "surveys.h"
#include "ui.h"

struct SurveyFormState {
    VALUE(SurveyFormState)
    QML_VALUE_TYPE(surveyFormState)
    FIELD(int, milestone) = 0;
    FIELD(QList<int>, features);  // features to rate, from SurveyForm.Feature
    FIELD(bool, asksForWishes) = false;
    FIELD(bool, asksForPurchase) = false;
    FIELD(bool, asksForPrice) = false;
    // ratings of the features, from 1 to 5; 0 for none
    FIELD(QList<int>, ratings);
    FIELD(QList<int>, choices);  // index of the selected answer for each question, or -1
};

/// The survey. All answers are optional.
class SurveyForm : public ViewModel {
    VIEW_MODEL(SurveyFormState)
public:
    enum Feature { WordsWordbooks, Quiz, Assistant, Dictionary, TtsWriting };
    Q_ENUM(Feature)
    enum Question { Purchase, Price, Price499 };
    Q_ENUM(Question)

    SurveyForm(Surveys &surveys, const Ui &ui, int milestone);
    /// Selecting the same value again clears it.
    Q_INVOKABLE void rate(int feature, int rating);
    Q_INVOKABLE void choose(int question, int answer);
    Q_INVOKABLE void submit(
        const QString &painPoints, const QString &featureRequests, const QString &comment);

private:
    Task<> send(SurveySubmitRequest answers);
    Surveys &surveys_;
    const Ui &ui_;
};
