#pragma once
#include "data/repositories/quiz_repository.h"
#include "ui/shell/due_count.h"

/// All that belongs to one signed-in learner, and ends with the sign-in.
struct Session {
    Session(QString userId, QueltaApiClient &api, const Texts &texts);

    const QString userId;
    QuizRepository quiz;
    QuizDueCount dueCount{quiz};
};
