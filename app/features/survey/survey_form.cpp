#include "survey_form.h"
#include "core/router.h"
#include "survey_texts.h"

SurveyForm::SurveyForm(Surveys &surveys, const Ui &ui, int milestone)
    : ViewModel(Ready), surveys_(surveys), ui_(ui) {
    const bool week = milestone == 7 || milestone == 30;
    publish({.milestone = milestone,
        .features = week ? QList<int>{WordsWordbooks, Quiz, Assistant, Dictionary, TtsWriting}
                         : QList<int>{WordsWordbooks, Quiz},
        .asksForWishes = week,
        .asksForPurchase = week,
        .asksForPrice = milestone == 30,
        .ratings = QList<int>(TtsWriting + 1, 0),
        .choices = QList<int>(Price499 + 1, -1)});
}

void SurveyForm::rate(int feature, int rating) {
    change([=](auto &s) { s.ratings[feature] = s.ratings[feature] == rating ? 0 : rating; });
}

void SurveyForm::choose(int question, int answer) {
    change([=](auto &s) { s.choices[question] = s.choices[question] == answer ? -1 : answer; });
}

void SurveyForm::submit(
    const QString &painPoints, const QString &featureRequests, const QString &comment) {
    const auto rating = [this](Feature feature) {
        return state_.ratings[feature] ? std::optional(state_.ratings[feature]) : std::nullopt;
    };
    const auto chosen = [this]<class Answer>(Question question, std::optional<Answer> &answer) {
        if (state_.choices[question] >= 0) answer = Answer(state_.choices[question]);
    };
    SurveySubmitRequest answers{.comment = nonEmpty(comment.trimmed()),
        .featureRequests = nonEmpty(featureRequests.trimmed()),
        .painPoints = nonEmpty(painPoints.trimmed()),
        .satAssistant = rating(Assistant),
        .satDictionary = rating(Dictionary),
        .satQuiz = rating(Quiz),
        .satTtsWriting = rating(TtsWriting),
        .satWordsWordbooks = rating(WordsWordbooks)};
    chosen(Purchase, answers.purchaseIntent);
    chosen(Price, answers.priceBucket);
    chosen(Price499, answers.price499Intent);
    if (!busy()) send(answers).detach();
}

Task<> SurveyForm::send(SurveySubmitRequest answers) {
    if (const auto failure = co_await failureOf(surveys_.submit(state_.milestone, answers)))
        co_return ui_.warn(failure, SurveyTexts(ui_.texts).failed());
    ui_.router.close(this);
    ui_.say(SurveyTexts(ui_.texts).thanks());
}
