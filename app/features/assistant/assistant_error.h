#pragma once
#include "features/ai/chat/chat_turn.h"
#include "ui/assistant/assistant_access.h"

// The error codes that are stored with a reply. `TurnIncompleteCode`: too many follow-up requests.
struct TurnIncompleteCode {
    bool operator==(const TurnIncompleteCode &) const = default;
};
struct EngineFailureCode {
    InferFailure failure;
    bool operator==(const EngineFailureCode &) const = default;
};
// not sent because of the setup; empty if the gate is from a later version
struct GateBlockedCode {
    std::optional<AssistantGate> gate;
    bool operator==(const GateBlockedCode &) const = default;
};
using AssistantErrorCode = std::variant<TurnIncompleteCode, EngineFailureCode, GateBlockedCode>;

inline const QString turnIncomplete = "turn.incomplete";
QString engineFailureCode(InferFailure failure);
QString gateBlockedCode(AssistantGate gate);
/// Returns nothing for an unknown code.
std::optional<AssistantErrorCode> parseAssistantErrorCode(const QString &code);
