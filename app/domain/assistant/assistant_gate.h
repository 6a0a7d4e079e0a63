#pragma once
#include "core/task.h"

/// Whether the learner can talk to the assistant, or what is missing.
enum class AssistantGate { Intro, ConsentMissing, KeyChecking, KeyMissing, Chat };

/// What stands between the learner and the assistant.
class AssistantAccess : public QObject {
public:
    virtual AssistantGate gate() const = 0;
    /// Asks for the consent and the key that are missing. True when the assistant is ready then.
    virtual Task<bool> runAiSetupFlow() = 0;
};

/// The assistant is switched off.
class AssistantOff : public AssistantAccess {
public:
    AssistantGate gate() const override { return AssistantGate::Intro; }
    Task<bool> runAiSetupFlow() override { co_return false; }
};
