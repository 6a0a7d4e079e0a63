#pragma once
#include "chat_turn.h"
#include "ui/assistant/assistant_access.h"

// Why a reply failed, as it is kept with the reply.
// it took too many steps
struct TurnIncompleteCode {
    bool operator==(const TurnIncompleteCode &) const = default;
};
struct EngineFailureCode {
    InferFailure failure;
    bool operator==(const EngineFailureCode &) const = default;
};
// nobody was asked; nothing for a gate of a later version
struct GateBlockedCode {
    std::optional<AssistantGate> gate;
    bool operator==(const GateBlockedCode &) const = default;
};
using AssistantErrorCode = std::variant<TurnIncompleteCode, EngineFailureCode, GateBlockedCode>;

inline const QString turnIncomplete = "turn.incomplete";
QString engineFailureCode(InferFailure failure);
QString gateBlockedCode(AssistantGate gate);
/// Nothing for a code that means nothing.
std::optional<AssistantErrorCode> parseAssistantErrorCode(const QString &code);
