#include "quiz_history_day.h"
#include "core/router.h"
#include "data/repositories/word_repository.h"
#include "quiz_history_texts.h"
#include "routing/locations.h"
#include "session.h"
#include "ui/assistant/assistant_prefill.h"

QuizHistoryDay::QuizHistoryDay(Session &session, QString date)
    : date_(std::move(date)),
      study_(session.service<StudyRepository>()),
      quiz_(session.service<QuizRepository>()),
      ui_(session.ui) {
    refreshAfter(quiz_, &QuizRepository::studied);
    refreshAfter(study_, &StudyRepository::studied);
    refreshAfter(session.service<WordRepository>(), &WordRepository::removed);
}

Task<> QuizHistoryDay::load(Run) {
    const auto date = DateTime::fromText(date_.toStdString());
    if (!date) throw std::invalid_argument("Not a date: " + date_.toStdString());
    const auto day = co_await study_.historyDetail(*date);
    QuizHistoryDayState next = state();
    const bool atReport = next.total() > 0 && !next.current();
    next.day = day;
    next.index = atReport ? next.total() : std::min(next.index, next.total());
    publish(next);
    hasAsked_ = false;
    needExamples();
}

void QuizHistoryDay::show(int index) {
    change([=](auto &next) {
        next.index = std::clamp(index, 0, next.total());
        next.revealed = false;
    });
    needExamples();
}

/// Loads the examples of all cards on first use.
void QuizHistoryDay::needExamples() {
    if (state().wantsExamples() && !std::exchange(hasAsked_, true))
        fetchExamples(examples_.start()).detach();
}

Task<> QuizHistoryDay::fetchExamples(Run) {
    QStringList entries;
    for (const QuizHistoryCardResponse &card : state().day.cards)
        entries += card.word.dictionaryEntryId;
    std::optional<Keyed<QList<ExampleSentence>>> found;
    try {
        found = co_await quiz_.examplesByEntry(entries);
    } catch (const std::exception &) {  // optional
    }
    change([&](auto &next) {
        next.examplesFailed = !found;
        if (found) next.examplesByEntry = *found;
    });
}

void QuizHistoryDay::practise() {
    ui_.router.push(
        Routes::quizHistoryDayFor(date_) + "/practice", QVariant::fromValue(state().missed()));
}

QVariant QuizHistoryDay::handoff() const {
    const QuizScope scope{
        .sessionId = "quiz", .summary = buildHistorySummary(state().day.cards, date_)};
    return QVariant::fromValue(
        AssistantHandoff{QuizHistoryTexts(ui_.texts).reportAskAiPrompt(), scope});
}
