#pragma once
#include "assistant_prefill.h"
#include "core/task.h"

/// Whether the learner can talk to the assistant, or what is missing.
enum class AssistantGate { Intro, ConsentMissing, KeyChecking, KeyMissing, Chat };

/// How any page reaches the assistant. The assistant fills it in when a session begins; until then
/// it is switched off.
struct AssistantAccess {
    std::function<AssistantGate()> gate = [] { return AssistantGate::Intro; };
    // asks for the consent and the key that are missing: true when the assistant is ready then
    std::function<Task<bool>()> runAiSetupFlow = nullptr;
    // a reply is being written, or its changes are carried out
    std::function<bool()> busy = [] { return false; };
    // asks first when conversations would be lost
    std::function<Task<bool>()> maySignOut = nullptr;
    // the assistant above the present page, until it closes
    std::function<Task<>(AssistantHandoff, bool fresh)> showAssistantSheet = nullptr;
};
