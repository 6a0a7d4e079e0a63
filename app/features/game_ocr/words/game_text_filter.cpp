#include "game_text_filter.h"
#include "features/game_ocr/assistant/game_ai_ocr.h"
#include "game_terms.h"
#include "game_word_lookup.h"

GameTextFilter::GameTextFilter(GameAiOcr &assistant, GameWordLookup &words)
    : assistant_(assistant), words_(words) {
    connect(&assistant, &GameAiOcr::read, this, &GameTextFilter::takeFromAssistant);
}

void GameTextFilter::take(const GameOcrResult &result) {
    // the language model is more accurate
    if (assistant_.isRunning() && result.source == "screen") return;
    mayBeNext_ = mayBeNext_ || result.status == "empty";
    if (holding_ && (result.status == "ok" || result.status == "empty")) held_ = result;
    else if (result.code == "recognized") accept(results_.start(), result).detach();
    // keep the words while the game shows no text
    else if (result.status == "empty" && result.source == "image") lookUp({});
}

void GameTextFilter::takeFromProfile(const QString &text) {
    take({.status = "ok",
        .text = text,
        .code = "recognized",
        .sequence = sequence_,
        .source = "profile"});
}

void GameTextFilter::takeFromAssistant(const QString &text) {
    if (holding_ && assistant_.isRunning()) return takeFromProfile(text);
    lookUp(corrections_.corrected(text), !assistant_.isRunning());
    heard_.clear();
    readByAssistant_ = words_.identity();
}

/// Drops results for text that is still visible if the learner has edited it since, or if the
/// language model has recognized the same image. Small differences are ignored then, unless the
/// text disappeared in between.
Task<> GameTextFilter::accept(Run run, GameOcrResult result) {
    if (result.source != "image") {
        const QString identity = gameOcrTextIdentity(result.text);
        const bool isRead = !words_.identity().isEmpty() && words_.identity() == readByAssistant_ &&
            co_await assistant_.hasRead(result.sequence);
        const bool isReplaced = mayBeNext_ ? identity == replaced_
                                           : TextChangeDetector::isSameLine(identity, replaced_);
        if (identity == std::exchange(heard_, identity) || isRead || isReplaced) co_return;
        replaced_.clear();
    }
    sequence_ = result.sequence;
    const bool isToRead = assistant_.isToRead(result);
    if (isToRead) {
        words_.await(result.text);
        result.text = co_await assistant_.readBetter(run, result);
    }
    lookUp(corrections_.corrected(result.text), isToRead);
}

void GameTextFilter::lookUp(const QString &text, bool again) {
    if (words_.lookUp(text, again)) held_.reset();
}

void GameTextFilter::prefer(const QString &text) {
    results_.cancel();
    keepEdit();
    lookUp(text, true);
}

void GameTextFilter::correct(const QString &text) {
    corrections_.learn(words_.text(), text);
    prefer(text);
}

void GameTextFilter::keepEdit() {
    replaced_ = heard_;
    mayBeNext_ = false;
    emit preferred();
}

void GameTextFilter::hold(bool holding) {
    holding_ = holding;
    assistant_.hold(holding);
    if (!holding && held_) take(*std::exchange(held_, {}));
}

void GameTextFilter::clear() {
    results_.cancel();
    heard_.clear();
    replaced_.clear();
    corrections_ = {};
    held_.reset();
}
