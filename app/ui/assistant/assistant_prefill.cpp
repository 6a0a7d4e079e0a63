#include "assistant_prefill.h"

void AssistantPrefill::offer(AssistantHandoff handoff) {
    if (handoff.question && handoff.question->trimmed().isEmpty()) handoff.question.reset();
    pending_ = std::move(handoff);
    emit offered();
}
