#include "scan_refiner.h"
#include "ai_chat_settings.h"
#include "ask_once.h"
#include "byok_key_storage.h"
#include "domain/scan/segment_refiner.h"
#include "session.h"
#include "tokens.h"

static constexpr auto instruction =
    "You are given raw Japanese OCR text and a list of candidate dictionary-form words already "
    "extracted by a morphological analyzer. Return the corrected "
    "learner-appropriate word list: merge over-split compounds, drop "
    "particles/auxiliaries/affixes/noise, keep each word in dictionary (base) form. Answer with a "
    "JSON object whose \"terms\" field holds that list of strings, and nothing else. Never invent "
    "a word absent from the OCR text.";

static Json bodyFor(AiProvider provider, const std::string &input) {
    const std::string model = wireName(smallModel(provider)).toStdString();
    const Json schema{{"type", "object"},
        {"properties", {{"terms", {{"type", "array"}, {"items", {{"type", "string"}}}}}}},
        {"required", Json::array({"terms"})}, {"additionalProperties", false}};
    if (provider == AiProvider::openai)
        return {{"model", model}, {"instructions", instruction}, {"input", input},
            {"reasoning", {{"effort", "low"}}}, {"max_output_tokens", 2048}, {"store", false},
            {"text",
                {{"format",
                    {{"type", "json_schema"}, {"name", "segment_terms"}, {"strict", true},
                        {"schema", schema}}}}}};
    return {{"model", model}, {"max_tokens", 4096}, {"system", instruction},
        {"messages", Json::array({{{"role", "user"}, {"content", input}}})},
        {"output_config",
            {{"effort", "low"}, {"format", {{"type", "json_schema"}, {"schema", schema}}}}}};
}

/// What the model said, or nothing when it did not come to its end or refused.
static std::string textIn(AiProvider provider, const Json &answer) {
    const bool openAi = provider == AiProvider::openai;
    if (openAi ? entryOf(answer, "status") != "completed"
               : entryOf(answer, "stop_reason") != "end_turn")
        return {};
    Json parts = openAi ? Json::array() : entryOf(answer, "content");
    if (openAi)
        for (const Json &item : entryOf(answer, "output"))
            if (entryOf(item, "type") == "message")
                for (const Json &part : entryOf(item, "content")) parts += part;
    std::string text;
    for (const Json &part : parts) {
        if (entryOf(part, "type") == "refusal") return {};
        if (entryOf(part, "type") == (openAi ? "output_text" : "text") &&
            entryOf(part, "text").is_string())
            text += part["text"];
    }
    return text;
}

static QStringList termsIn(AiProvider provider, const Json &answer) {
    QStringList terms;
    try {
        const Json said = parseJson(QByteArray::fromStdString(textIn(provider, answer)));
        for (const Json &term : entryOf(said, "terms"))
            if (term.is_string() && term != "") terms += QString::fromStdString(term);
    } catch (const JsonError &) {
        // it said something else
    }
    return terms;
}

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

static Task<SegmentRefineResult> refine(Session &session, AiProvider provider,
    QStringList candidates, QString sourceText, std::stop_token cancelled) {
    const auto key = co_await session.the<ByokKeyStorage>().read(provider);
    if (cancelled.stop_requested()) co_return SegmentRefineResult{candidates};
    if (!key) co_return SegmentRefineResult{candidates, SegmentRefineFailure::Key};
    const QByteArray body =
        jsonText(bodyFor(provider, buildSegmentRefineInput(sourceText, candidates).toStdString()));
    if (estimateTokens(body.toStdString()) > (provider == AiProvider::openai ? 1033616 : 968000))
        co_return SegmentRefineResult{candidates, SegmentRefineFailure::Other};

    const AiAnswer answer = co_await askOnce(
        session, {.provider = provider, .key = *key, .body = body, .stop = cancelled});
    if (cancelled.stop_requested()) co_return SegmentRefineResult{candidates};
    if (answer.error) co_return SegmentRefineResult{candidates, reasonOf(*answer.error)};
    const QStringList terms = termsIn(provider, answer.body);
    if (terms.isEmpty()) co_return SegmentRefineResult{candidates, SegmentRefineFailure::Other};
    co_return SegmentRefineResult{applyContainmentFilter(terms, sourceText, candidates)};
}

void offerScanRefiner(Session &session) {
    const auto follow = [&session] {
        auto &settings = session.the<AiChatSettings>();
        const AiProvider provider = settings.provider.value();
        const bool agreed = settings.useAi() && settings.consentedToAny(provider);
        session.the<SegmentRefiner>() = !agreed
            ? SegmentRefiner()
            : SegmentRefiner{labelOf(provider), vendorOf(provider),
                  [&session, provider](auto candidates, auto text, auto cancelled) {
                      return refine(session, provider, candidates, text, cancelled);
                  }};
    };
    QObject::connect(&session.the<AiChatSettings>(), &AiChatSettings::changed, &session, follow);
    follow();
}
