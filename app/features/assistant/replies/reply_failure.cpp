/*
 * Chooses the error message and the buttons for a reply that did not complete. `failureCopy` and
 * `replyActionsFor` both parse the stored error code and treat three cases apart: a closed gate, a
 * failure of the engine, and other codes. The message depends on the reply itself, while the
 * actions also depend on the current setup, so they change once the learner has fixed the cause.
 */
#include "reply_failure.h"
#include "ai_failure_texts.h"
#include "ai_gate_texts.h"
#include "assistant_texts.h"
#include "core/app_engine.h"

namespace {

// Empty both without a code and for a code of another kind, so callers check `code` as well to
// tell these apart.
std::optional<InferFailure> failureOf(const std::optional<AssistantErrorCode> &code) {
    const auto *engine = code ? std::get_if<EngineFailureCode>(&*code) : nullptr;
    return engine ? std::optional(engine->failure) : std::nullopt;
}

// Looks up texts by a key made of the failure's wire name and "Title" or "Detail". A text that
// doesn't exist becomes an empty string.
FailureCopy copyOf(const Texts &texts, InferFailure failure, const TranscriptRow &reply) {
    if (failure == InferFailure::engineFailed)
        return {AssistantTexts(texts).responseFailed(), AssistantTexts(texts).responseFailedHint()};
    const AiProvider provider = providerNamed(reply.engine);
    const QString model = reply.model.isEmpty() ? wireName(smallModel(provider)) : reply.model;
    const auto say = [&](const char *part) {
        return texts
            .at("aiFailure." + wireName(failure) + part,
                {{u"label", labelOf(provider)}, {u"vendor", vendorOf(provider)}, {u"model", model}})
            .value_or("");
    };
    return {say("Title"), say("Detail")};
}

/// Whether the reason for a failure is gone, since the learner has chosen another provider, model
/// or key.
bool isRemedied(InferFailure failure, const TranscriptRow &reply, const AiSetupState &setup) {
    // A reply that recorded no model never counts as one from another model.
    const bool otherModel = !reply.model.isEmpty() && reply.model != setup.model;
    switch (failure) {
    case InferFailure::keyMissing: return true;  // the setup is complete
    case InferFailure::authRejected: return !setup.keyRefused;
    case InferFailure::permissionDenied:
    case InferFailure::modelUnavailable: return otherModel || !setup.keyRefused;
    case InferFailure::regionUnsupported:
        return !reply.engine.isEmpty() && providerNamed(reply.engine) != AiProvider(setup.provider);
    default: return false;
    }
}

}  // namespace

FailureCopy failureCopy(const Texts &texts, const TranscriptRow &reply, bool stoppedEarly) {
    const AiFailureTexts failures(texts);
    const auto code = parseAssistantErrorCode(reply.errorCode);
    if (const auto *blocked = code ? std::get_if<GateBlockedCode>(&*code) : nullptr)
        return {AiGateTexts(texts).rowTitle(),
            blocked->gate ? sendBlockedText(texts, *blocked->gate, providerNamed(reply.engine))
                          : QString()};
    const auto failure = failureOf(code);
    // A code that is neither a closed gate nor an engine failure. No code at all goes on below and
    // gets the general message.
    if (code && !failure)
        return stoppedEarly
            ? FailureCopy{failures.stoppedEarlyTitle(), failures.stoppedEarlyTooManySteps()}
            : FailureCopy{failures.turnIncompleteTitle(), failures.turnIncompleteDetail()};
    FailureCopy copy = copyOf(texts, failure.value_or(InferFailure::engineFailed), reply);
    // The title now says that the reply stopped early, so the title of the failure moves to the
    // detail, except for a timeout.
    if (failure && stoppedEarly)
        return {failures.stoppedEarlyTitle(),
            failure == InferFailure::timeout ? failures.stoppedEarlyTimeout() : copy.title};
    // in a reply without an engine, the text is the error message
    if (reply.engine.isEmpty() && !reply.text.trimmed().isEmpty() &&
        !isGenericAssistantFailure(reply.text))
        copy.detail = reply.text;
    return copy;
}

QList<int> replyActionsFor(const TranscriptRow &reply, const AiSetupState &setup) {
    using namespace ReplyAction;
    if (reply.kind != TranscriptRowKind::Reply || reply.status == ReplyStatus::Complete ||
        reply.status == ReplyStatus::Streaming)
        return {};
    // The gate comes before the error of the reply: while the setup is incomplete, the only action
    // offered is the one that leads on with it.
    switch (AssistantGate(setup.gate)) {
    case AssistantGate::Intro: return {OpenSettings};
    case AssistantGate::ConsentMissing: return {ReviewConsent};
    case AssistantGate::KeyChecking: return {};
    case AssistantGate::KeyMissing: return {EnterKey};
    case AssistantGate::Chat: break;
    }
    if (reply.status == ReplyStatus::Truncated) return {ContinueReply};
    const auto code = parseAssistantErrorCode(reply.errorCode);
    // The gate is open by now, so a message that it blocked can be sent again, like a cancelled
    // one.
    if (reply.status == ReplyStatus::Cancelled || !code ||
        std::holds_alternative<GateBlockedCode>(*code))
        return {Resend};
    const auto failure = failureOf(code);
    if (!failure) return {EditQuestion};
    // Has to precede the switch, which assumes that the cause persists. A rejected key gives
    // `Resend` once the setup no longer has a refused key, and `ChangeKey` until then.
    if (isRemedied(*failure, reply, setup)) return {Resend};
    switch (*failure) {
    case InferFailure::authRejected:
    case InferFailure::permissionDenied: return {ChangeKey};
    // the same key may work with another model
    case InferFailure::modelUnavailable: return {ChangeKey, OpenSettings};
    // Only reached with the same provider, or if the reply names none, so sending again is not
    // offered.
    case InferFailure::regionUnsupported: return {};
    case InferFailure::contentFiltered: return {EditQuestion};
    case InferFailure::contextOverflow:
    case InferFailure::attachmentRejected: return {AskInNewChat};
    default: return {Resend};
    }
}

// Nothing is cached: `title` and `detail` each build the whole message when they are read.
FailureCopy ReplyFailure::copy() const {
    return failureCopy(*AppEngine::of(this).provided<Texts>(), reply_, stoppedEarly_);
}
