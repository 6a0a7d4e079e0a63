/*
 * Has a model correct the words found in a scan, and offers this as the `SegmentRefiner` service.
 * `offerScanRefiner` installs or empties the service according to the current settings, and each
 * use of it runs `refine`, which sends at most one completion. Whenever the model doesn't deliver
 * a usable answer, the original candidates are returned, so a scan never loses its words to a
 * failure.
 */
#include "scan_refiner.h"
#include "domain/scan/segment_refiner.h"
#include "features/ai/chat/completion_request.h"
#include "features/ai/chat/tokens.h"
#include "features/ai/choices/ai_chat_settings.h"
#include "session.h"

static constexpr auto instruction =
    "You are given raw Japanese OCR text and a list of candidate dictionary-form words already "
    "extracted by a morphological analyzer. Return the corrected "
    "learner-appropriate word list: merge over-split compounds, drop "
    "particles/auxiliaries/affixes/noise, keep each word in dictionary (base) form. Answer with a "
    "JSON object whose \"terms\" field holds that list of strings, and nothing else. Never invent "
    "a word absent from the OCR text.";

static CompletionRequest questionAbout(AiProvider provider, const QString &text) {
    // The list is wrapped in an object because OpenAI's structured output requires an object at
    // the top. `required` and `additionalProperties` are needed for strict mode.
    const Json schema{{"type", "object"},
        {"properties", {{"terms", {{"type", "array"}, {"items", {{"type", "string"}}}}}}},
        {"required", Json::array({"terms"})}, {"additionalProperties", false}};
    return {.model = smallModel(provider),
        .instruction = instruction,
        .text = text,
        .schema = CompletionRequest::Schema{"segment_terms", schema},
        .maxTokens = provider == AiProvider::openai ? 2048 : 4096};
}

static QStringList termsIn(const Json &answer) {
    QStringList terms;
    for (const Json &term : entryOf(answer, "terms"))
        if (term.is_string() && term != "") terms += QString::fromStdString(term);
    return terms;
}

// Problems with the key or with what it may use are told as `Key`. Everything else, including
// `region` and `rateLimited`, becomes `Other`.
static SegmentRefineFailure reasonOf(AiError error) {
    switch (error) {
    case AiError::keyMissing:
    case AiError::auth:
    case AiError::permission:
    case AiError::modelUnavailable: return SegmentRefineFailure::Key;
    case AiError::billing: return SegmentRefineFailure::Billing;
    default: return SegmentRefineFailure::Other;
    }
}

// The lists and texts are taken by value because the coroutine outlives the call. The session is
// only referenced, so it must live until the task ends.
static Task<SegmentRefineResult> refine(Session &session, AiProvider provider,
    QStringList candidates, QString sourceText, std::stop_token cancelled) {
    CompletionRequest question =
        questionAbout(provider, buildSegmentRefineInput(sourceText, candidates));
    question.stop = cancelled;
    // Text that is too long is turned down before anything is sent. The estimate leaves out the
    // instruction.
    if (estimateTokens(question.text.toStdString()) >
        (provider == AiProvider::openai ? 1033616 : 968000))
        co_return SegmentRefineResult{candidates, SegmentRefineFailure::Other};

    const CompletionResult answer = co_await requestCompletion(session, question);
    // Tested before the error, so a scan that was cancelled doesn't report a failure.
    if (cancelled.stop_requested()) co_return SegmentRefineResult{candidates};
    if (answer.error) co_return SegmentRefineResult{candidates, reasonOf(*answer.error)};
    const QStringList terms = termsIn(answer.json);
    // An empty answer counts as a failure only if there were words to correct. Without candidates,
    // an empty list is a valid result.
    if (terms.isEmpty() && !candidates.isEmpty())
        co_return SegmentRefineResult{candidates, SegmentRefineFailure::Other};
    // The instruction forbids invented words, but the model may not obey, so its terms are
    // filtered against the source text and the candidates.
    co_return SegmentRefineResult{applyContainmentFilter(terms, sourceText, candidates)};
}

void offerScanRefiner(Session &session) {
    const auto follow = [&session] {
        auto &settings = session.service<AiChatSettings>();
        const AiProvider provider = settings.provider.value();
        // Without consent an empty refiner replaces the previous one, so withdrawing consent takes
        // effect with the next look at the service.
        session.service<SegmentRefiner>() = !settings.consentedToAny(provider)
            ? SegmentRefiner()
            : SegmentRefiner{.label = labelOf(provider),
                  .vendor = vendorOf(provider),
                  .refine = [&session, provider](auto candidates, auto text, auto cancelled) {
                      // The provider is captured by value. A refiner that was handed out earlier
                      // thus keeps to the provider whose consent was checked, even if another is
                      // selected later.
                      return refine(session, provider, candidates, text, cancelled);
                  }};
    };
    QObject::connect(
        &session.service<AiChatSettings>(), &AiChatSettings::changed, &session, follow);
    // The signal only reports later changes, so the initial state needs this call.
    follow();
}
