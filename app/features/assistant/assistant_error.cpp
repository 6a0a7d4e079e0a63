#include "assistant_error.h"

constexpr std::array<const char *, 5> gates{
    "intro", "openAiConsentMissing", "openAiKeyChecking", "openAiKeyMissing", "chat"};

QString engineFailureCode(InferFailure failure) { return "engine." + wireName(failure); }
QString gateBlockedCode(AssistantGate gate) { return QString("gate.") + gates[size_t(gate)]; }

std::optional<AssistantErrorCode> parseAssistantErrorCode(const QString &code) {
    if (code == turnIncomplete) return TurnIncompleteCode();
    // of early versions
    if (code == "infer_error") return EngineFailureCode{InferFailure::engineFailed};
    const auto point = code.indexOf('.');
    const QString kind = code.left(point), name = code.mid(point + 1);
    if (point < 0) return {};
    if (kind == "engine") {
        const auto names = wireNames(InferFailure());
        const auto found = std::ranges::find(names, name.toStdString());
        return EngineFailureCode{found == names.end() ? InferFailure::engineFailed
                                                      : InferFailure(found - names.begin())};
    }
    if (kind != "gate" || name.isEmpty()) return {};
    const auto found = std::ranges::find(gates, name);
    return GateBlockedCode{
        found == gates.end() ? std::nullopt : std::optional(AssistantGate(found - gates.begin()))};
}
