/*
 * Sends the state, results, look and vocabulary to both the app and the overlay, and keeps the
 * latest of them for an endpoint that begins to listen later. Each published result gets a new
 * sequence number, by which its picture is requested. Actions on words and commands go to the app
 * alone. Input from the channels is checked before it changes or publishes anything.
 */
#include "game_ocr_events.h"
#include "core/message.h"
#include "domain/game_ocr/game_term.h"

static const QString events = "quelta/game-ocr/events";

GameOcrEvents::GameOcrEvents(
    HostChannels &app, HostChannels &overlay, std::function<GameOcrState()> state)
    : app_(app), overlay_(overlay), state_(std::move(state)) {
    for (HostChannels *endpoint : {&app, &overlay}) {
        endpoint->setInitialEvents(events, [this] {
            QList<QVariantMap> standing{toEvent(state_()), toEvent(look_)};
            // The sequence is 0 until the first result, so there is nothing to repeat before.
            if (latest_.sequence) standing += toEvent(latest_);
            if (vocabulary_) standing += toEvent(*vocabulary_);
            return standing;
        });
    }
}

void GameOcrEvents::publish(const QVariantMap &event) {
    for (HostChannels *endpoint : {&app_, &overlay_}) endpoint->publish(events, event);
}

QVariant GameOcrEvents::publishState(std::optional<QString> source) {
    GameOcrState now = state_();
    now.source = source;
    publish(toEvent(now));
    return toEvent(now);
}

/// Doesn't repeat the previous text, unless the recognition was restarted.
QVariant GameOcrEvents::publishResult(const OcrResult &ocr, const QString &source) {
    // Carries the current sequence number, so that the comparison with `latest_` below finds only
    // differences in content.
    const GameOcrResult result{.status = ocr.status(),
        .text = ocr.text(),
        .code = ocr.code,
        .sequence = latest_.sequence,
        .source = source};
    const int generation = state_().generation;
    const bool isText = ocr.code == "recognized" || ocr.code == "no_text";
    // Only text from the screen can be a repetition. If number 4 is read again unchanged, it stays
    // 4 and nothing is sent, while another text becomes 5. Errors and other sources are sent each
    // time.
    if (!isText || source != "screen" || generation != generation_ || result != latest_) {
        latest_ = result;
        ++latest_.sequence;
        generation_ = generation;
        // This code still takes a new number, but the earlier picture stays available under its
        // own.
        if (ocr.code != "screen_permission_granted") picture_ = {latest_.sequence, ocr.picture};
        publish(toEvent(latest_));
    }
    // The caller gets its answer even if the event was left out as a repetition.
    return toMessage(ocr, source);
}

/// Ignores a cancelled recognition.
Task<QVariant> GameOcrEvents::publishResult(Task<OcrResult> ocr, QString source) {
    try {
        co_return publishResult(co_await ocr, source);
    } catch (const ChannelFailure &refusal) {
        // Other failures go on to the caller. A cancellation publishes nothing and is only
        // answered.
        if (std::string_view(refusal.what()) != "ocr_cancelled") throw;
    }
    co_return toMessage(OcrResult{"capture_cancelled"}, "screen");
}

int GameOcrEvents::clear() {
    vocabulary_.reset();
    // This code doesn't count as text, so the number advances even if the session is cleared
    // twice.
    publishResult({"session_cleared"});
    return latest_.sequence;
}

Task<QByteArray> GameOcrEvents::imageForSequence(QVariantMap arguments) const {
    const QVariant sequence = arguments["sequence"];
    // The type is checked first, since toInt() would also convert a text such as "3".
    if (arguments.size() != 1 || sequence.typeId() != QMetaType::Int || sequence.toInt() < 0)
        throw ChannelFailure("invalid_sequence");
    const auto [number, picture] = picture_;
    if (picture.isNull()) throw ChannelFailure("ocr_image_unavailable");
    if (sequence != number) throw ChannelFailure("ocr_image_stale");
    // Encodes a copy of the image, so a newer result may replace `picture_` meanwhile.
    co_return co_await inBackground([picture = picture] { return pngOf(picture); });
}

QVariant GameOcrEvents::configure(const QVariantMap &look) {
    const auto given = fromMessage<GameOcrLook>(look);
    if (!given) throw ChannelFailure("invalid_configuration");
    look_ = *given;
    publish(toEvent(look_));
    return publishState();
}

QVariant GameOcrEvents::publishVocabulary(const QVariantMap &vocabulary) {
    const auto given = fromEvent<GameVocabularySnapshot>(vocabulary);
    if (!given) throw ChannelFailure("invalid_vocabulary");
    vocabulary_ = given;
    publish(vocabulary);
    return {};
}

/// Accepts actions on older words, since players react more slowly than the game.
QVariant GameOcrEvents::forwardAction(const QVariantMap &action) {
    const auto given = fromMessage<GameWordAction>(action);
    if (!given) throw ChannelFailure("invalid_vocabulary_action");
    const bool current = vocabulary_ && vocabulary_->sequence == given->sequence &&
        vocabulary_->revision == given->revision;
    // While vocabulary 5 is shown, "add" for a word of number 4 is passed on, but any other action
    // on it is refused.
    if (!current && given->action != "add") throw ChannelFailure("vocabulary_stale");
    if (!app_.hasListeners(events)) throw ChannelFailure("main_endpoint_unavailable");
    app_.publish(events, toEvent(*given));
    return {};
}

void GameOcrEvents::selectTerm(const QVariantMap &arguments) {
    const qsizetype longest = 500;
    const QString given = arguments["term"].toString(), term = normalizeGameTerm(given);
    // The length limit applies to the term as it was given, the other rules to its normalized
    // form.
    if (given.size() > longest || !validGameTerm(term)) throw ChannelFailure("invalid_term");
    publish(toEvent(GameOcrTerm{term}));
}

void GameOcrEvents::command(const char *action) {
    app_.publish(events, toEvent(GameProfileCommand{action}));
}
