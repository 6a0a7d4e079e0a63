#pragma once
#include "core/date_time.h"
#include "core/single_shot_timer.h"
#include "core/view_model.h"

class PendingReviewStore;
class QuizRepository;
class Session;
class StudyRepository;

struct QuizDueCountState {
    VALUE(QuizDueCountState)
    QML_VALUE_TYPE(quizDueCountState)
    FIELD(int, count) = 0;
};

/// The number of due quiz cards. Updated after changes, when a study day begins, and when the
/// application becomes active. Sends ratings that were made without a connection.
class QuizDueCount : public ViewModel {
    VIEW_MODEL(QuizDueCountState)
public:
    explicit QuizDueCount(Session &session);
    /// Set by the running quiz, which knows the current number.
    void countLocally(int count) { publish({.count = count}); }

signals:
    void dayBegan();

private:
    Task<> load(Run) override;
    QuizRepository &quiz_;
    PendingReviewStore &unsent_;
    StudyRepository &study_;
    std::optional<std::chrono::minutes> dayStart_;
    const Moment started_ = momentNow();  // pages may load before the first count
    QString day_;
    SingleShotTimer debounce_{std::chrono::milliseconds(500), [this] { refresh(); }};
    SingleShotTimer nextDay_{[this] { refresh(); }};
    QTimer retry_;
};
