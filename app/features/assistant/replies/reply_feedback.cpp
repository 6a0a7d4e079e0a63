/*
 * Handles what a learner can do with a finished reply: rate, copy, share or report it. Ratings are
 * held as two lists of message ids, which `load` fills from the server. `rate` decides between
 * setting and removing a rating, `save` sends it and changes the lists only after the server has
 * accepted it. Meanwhile `saving` holds the id of the message and blocks further ratings.
 */
#include "reply_feedback.h"
#include "assistant_texts.h"
#include "core/app_engine.h"
#include "data/api/ai_api.h"
#include "data/api/quelta_api_client.h"
#include "data/repositories/retry_unanswered.h"
#include "session.h"
#include "ui/reports/report_sheets.h"
#include <QClipboard>
#include <QDesktopServices>
#include <QGuiApplication>

Task<> ReplyFeedback::load(Run) {
    ReplyFeedbackState next;
    for (const AiFeedbackResponse &each :
        co_await session_.api.aiFeedbackController().getAiFeedback()) {
        // Removes the id from both lists first, so if a message occurs twice, the later entry
        // counts and no id is in both.
        for (QStringList *list : {&next.helpful, &next.unhelpful}) list->removeAll(each.messageId);
        if (each.rating == AiFeedbackResponseRating::helpful) next.helpful += each.messageId;
        if (each.rating == AiFeedbackResponseRating::unhelpful) next.unhelpful += each.messageId;
    }
    publish(next);
}

void ReplyFeedback::rate(const QString &messageId, bool helpful) {
    // Ignores a click while another rating is being saved, even one for a different message.
    if (!state_.saving.isEmpty()) return;
    // Choosing the same rating again takes it back: `save` then gets no value, and `send` removes
    // the rating on the server.
    const bool again = (helpful ? state_.helpful : state_.unhelpful).contains(messageId);
    save(messageId, again ? std::nullopt : std::optional(helpful)).detach();
}

Task<> ReplyFeedback::send(QString messageId, std::optional<bool> helpful) {
    auto server = session_.api.aiFeedbackController();
    if (!helpful) co_return co_await server.removeAiFeedback(messageId);
    co_await server.rateAiResponse(messageId,
        {*helpful ? AiFeedbackRequestRating::helpful : AiFeedbackRequestRating::unhelpful});
}

// Takes the id by value, since the coroutine goes on after `rate` has returned and its reference
// may be gone.
Task<> ReplyFeedback::save(QString messageId, std::optional<bool> helpful) {
    change([&](ReplyFeedbackState &state) { state.saving = messageId; });
    const auto failure =
        co_await failureOf(retryUnanswered(*this, [=, this] { return send(messageId, helpful); }));
    // Runs after success and failure alike, because `rate` would ignore every click if `saving`
    // stayed set. After a failure the lists keep the previous rating.
    change([&](ReplyFeedbackState &state) {
        state.saving.clear();
        if (failure) return;
        for (QStringList *list : {&state.helpful, &state.unhelpful}) list->removeAll(messageId);
        if (helpful) (*helpful ? state.helpful : state.unhelpful) += messageId;
    });
    const AssistantTexts texts(session_.ui.texts);
    if (failure) session_.ui.warn(texts.messageActionFailed());
    else session_.ui.say(helpful ? texts.feedbackSaved() : texts.feedbackRemoved());
}

void ReplyFeedback::copy(const QString &text) {
    QGuiApplication::clipboard()->setText(text);
    session_.ui.say(AssistantTexts(session_.ui.texts).messageCopied());
}

void ReplyFeedback::share(const QString &text) {
    // Without the encoding, an "&" or "#" in the reply would end the body of the mail early.
    QDesktopServices::openUrl("mailto:?body=" + QString::fromLatin1(QUrl::toPercentEncoding(text)));
}

void ReplyFeedback::report(QObject *button, const QString &messageId, const QString &engine,
    const QString &question, const QString &reply) {
    const AssistantTexts texts(session_.ui.texts);
    using Detail = AiReportRequestDetail;
    // Any other engine name, also an empty one, is reported as the device.
    const auto by = engine == "openai" ? AiReportRequestEngine::openai
        : engine == "claude"           ? AiReportRequestEngine::claude
                                       : AiReportRequestEngine::device;
    // The button only serves to find the engine that provides the sheets.
    AppEngine::of(button)
        .provided<ReportSheets>()
        ->showContentReportSheet<Detail>({
            .title = texts.reportResponse(),
            .description =
                engine.isEmpty() ? texts.reportDescription() : texts.reportDescriptionOpenAi(),
            .details = {{Detail::incorrect, texts.reportIncorrect()},
                {Detail::reading, texts.reportReading()},
                {Detail::irrelevant, texts.reportIrrelevant()},
                {Detail::inappropriate, texts.reportInappropriate()},
                {Detail::other, texts.reportOther()}},
            .onSubmit =
                [=, &api = session_.api](Detail detail, QString note) {
                    // Runs when the learner submits, long after `report` has returned, so the
                    // texts are captured as copies. The API is captured by reference and has to
                    // outlive the sheet.
                    return api.aiReportController().reportAiResponse({.detail = detail,
                        .engine = by,
                        .messageId = messageId,
                        .note = note,
                        .question = nonEmpty(question),
                        .response = reply});
                },
            .keyPrefix = "ai-report",
        })
        .detach();
}
