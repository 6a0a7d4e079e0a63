/*
 * Decides which recognized texts reach the word lookup. Results enter through take, which drops
 * them, holds them back or passes them to accept; that discards repeats and lines the learner has
 * replaced, and may wait for a better reading by the assistant. Edits of the learner skip these
 * checks. heard_ is the last recognized identity and replaced_ the one that an edit superseded;
 * both are from before corrections are applied, so they compare with raw results.
 */
#include "game_text_filter.h"
#include "core/japanese.h"
#include "domain/game_ocr/letter_distance.h"
#include "features/game_ocr/assistant/game_ai_ocr.h"
#include "game_terms.h"
#include "game_word_lookup.h"

/// Whether the line only differs in a few kanji, which are easily misread.
static bool isOtherReading(const QString &text, const QString &shown) {
    if (text.size() < 8 || text.size() != shown.size()) return false;
    int different = 0;
    for (qsizetype i = 0; i < text.size(); ++i) {
        if (text[i] == shown[i]) continue;
        if (!isKanji(text[i]) || !isKanji(shown[i]) || tellsApart(text[i], shown[i])) return false;
        ++different;
    }
    // A fifth, rounded down: 8 letters allow one differing kanji, 10 allow two.
    return different <= text.size() / 5;
}

static bool isNearlySame(const QString &text, const QString &shown) {
    // Up to two more letters at the end count as the same at any length; other differences need at
    // least 8 letters on both sides.
    const bool onlyLonger = text.startsWith(shown) && text.size() <= shown.size() + 2;
    return !shown.isEmpty() &&
        (onlyLonger || (std::min(text.size(), shown.size()) >= 8 && isWithin(2, text, shown)));
}

/// Whether both texts are the same line with recognition errors.
static bool isSameLine(const QString &text, const QString &shown) {
    const QString letters = lettersOf(text), before = lettersOf(shown);
    return isNearlySame(letters, before) || isOtherReading(letters, before);
}

GameTextFilter::GameTextFilter(GameAiOcr &assistant, GameWordLookup &words)
    : assistant_(assistant), words_(words) {
    connect(&assistant, &GameAiOcr::read, this, &GameTextFilter::takeFromAssistant);
}

void GameTextFilter::take(const GameOcrResult &result) {
    // the language model is more accurate
    if (assistant_.isRunning() && result.source == "screen") return;
    // Stays set until the next edit: after a moment without text, a similar line may be a new one,
    // so accept then requires an exact match with replaced_.
    mayBeNext_ = mayBeNext_ || result.status == "empty";
    // Each result overwrites the one held before, so only the latest is left when the hold ends.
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
    // Goes through take, which stores the text until the hold ends.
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
        const bool isReplaced =
            mayBeNext_ ? identity == replaced_ : isSameLine(identity, replaced_);
        // The exchange comes first so that heard_ is updated even when another condition drops the
        // result.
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
    // If the lookup returns true, a held result is dropped, so that the end of the hold does not
    // replay it over this text.
    if (words_.lookUp(text, again)) held_.reset();
}

void GameTextFilter::prefer(const QString &text) {
    results_.cancel();
    keepEdit();
    lookUp(text, true);
}

void GameTextFilter::correct(const QString &text) {
    // Must come before prefer, which looks up the new text, because it compares with the text of
    // the words until now.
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
    // holding_ is already false here, so take handles the result instead of storing it again.
    if (!holding && held_) take(*std::exchange(held_, {}));
}

void GameTextFilter::clear() {
    results_.cancel();
    heard_.clear();
    replaced_.clear();
    corrections_ = {};
    held_.reset();
}
