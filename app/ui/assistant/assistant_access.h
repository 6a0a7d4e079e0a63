#pragma once
#include "assistant_prefill.h"
#include "core/task.h"

/// Whether the assistant is available, or what it still needs.
enum class AssistantGate { Intro, ConsentMissing, KeyChecking, KeyMissing, Chat };

/// Interface to the assistant for other pages, which the feature `assistant` implements when a
/// session begins. Disabled until then.
struct AssistantAccess {
    std::function<AssistantGate()> gate = [] { return AssistantGate::Intro; };
    // asks for the missing consent and API key; returns whether the assistant is available then
    std::function<Task<bool>()> runAiSetupFlow = nullptr;
    // a reply is streaming, or its changes are being applied
    std::function<bool()> busy = [] { return false; };
    // opens a sheet and completes when it is closed
    std::function<Task<>(AssistantHandoff, bool fresh)> showAssistantSheet = nullptr;
};
