#pragma once
#include "core/view_model.h"
#include "data/repositories/quiz_repository.h"
#include "data/repositories/study_repository.h"
#include "quiz_history_day_state.h"
#include "ui.h"

class Session;

/// Replay of the quiz of a past day. Read-only.
class QuizHistoryDay : public ViewModel {
    VIEW_MODEL(QuizHistoryDayState)
    Q_PROPERTY(QString date MEMBER date_ CONSTANT FINAL)
    Q_PROPERTY(QVariant handoff READ handoff NOTIFY changed FINAL)
public:
    QuizHistoryDay(Session &session, QString date);
    Q_INVOKABLE void toggleReveal() {
        change([](auto &next) { next.revealed = !next.revealed; });
    }
    Q_INVOKABLE void move(int by) { show(state().index + by); }
    Q_INVOKABLE void showReport() { show(state().total()); }
    /// Opens the missed cards for practice.
    Q_INVOKABLE void practise();
    /// The day as context for the assistant.
    QVariant handoff() const;

private:
    Task<> load(Run run) override;
    void show(int index);
    void needExamples();
    Task<> fetchExamples(Run);

    const QString date_;
    StudyRepository &study_;
    QuizRepository &quiz_;
    const Ui &ui_;
    LatestOnly examples_;
    bool hasAsked_ = false;  // whether the examples were requested
};
