#pragma once
#include "data/local/onboarding_seen.h"
#include "domain/assistant/assistant_prefill.h"
#include "domain/assistant/assistant_tab_entry.h"
#include "ui/shell/quiz_due_count.h"

/// All that belongs to one signed-in learner, and ends with the sign-in.
struct Session {
    Session(const QString &userId, QueltaApiClient &api, Preferences &preferences)
        : userId(userId), onboardingSeen(preferences, userId), dueCount(api) {}

    const QString userId;
    OnboardingSeen onboardingSeen;
    QuizDueCount dueCount;
    AssistantPrefill assistantPrefill;
    AssistantTabEntry assistantTabEntry;
};
