#pragma once
#include "core/list_view_model.h"
#include "data/repositories/study_repository.h"

class Session;

/// Results of a study day.
struct QuizHistoryRow {
    VALUE(QuizHistoryRow)
    QML_VALUE_TYPE(quizHistoryRow)
    FIELD(QString, id);  // date such as "2026-03-07"
    FIELD(int, cards);
    FIELD(int, accuracy);  // weighted average, from 0 to 100
};

/// The latest study days. Updated when ratings are saved.
class QuizHistory : public PAGED_LIST(QuizHistoryRow) {
    QML_CREATED_IN_CPP
    Q_PROPERTY(bool endsEarly READ endsEarly NOTIFY changed FINAL)
public:
    explicit QuizHistory(Session &session);
    /// Whether there may be earlier days: `StudyRepository::history` asks for 30.
    bool endsEarly() const { return total() >= 30; }

private:
    Task<Page> fetch(int offset, int wanted) override;
    StudyRepository &study_;
};
