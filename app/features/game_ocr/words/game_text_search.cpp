#include "game_text_search.h"
#include "core/http/stoppable_client.h"
#include "core/japanese.h"
#include "core/json/json.h"
#include "data/http/api_failure.h"
#include "domain/game_ocr/game_term.h"
#include "domain/scan/counted_words.h"
#include "domain/scan/matching_entries.h"
#include "domain/scan/source_spans.h"
#include "domain/scan/deinflection.h"
#include "domain/scan/homonyms.h"
#include "domain/scan/term_filter.h"
#include "domain/scan/terms_in_text.h"
#include "domain/scan/segmentation_chunks.h"
#include "domain/scan/wrapped_rows.h"
#include "game_dictionary_failure.h"
#include "game_terms.h"
#include <QRegularExpression>

/// Who speaks: the word above or below a dialogue, or before its quotation mark. Katakana may also
/// begin a menu, and hiragana a sentence.
static QRegularExpressionMatch speakerIn(const QString &text) {
    static const QRegularExpression speaker(
        QString("(?:^【?|[。!?….)」]\\n+)\\K([ァ-ヺー・々%1]+(?=[】「]|\\n.*[。!?….)」]|$)"
                "|[々%1]+(?=\\n)|[ぁ-ゖー]{2,}(?=】|\\n+「))")
            .arg(kanjiRange),
        QRegularExpression::DotMatchesEverythingOption);
    return speaker.match(text);
}

/// Adds くん、 as if the speaker was called, by which the server tells names from words: 森 is no
/// forest, but 店員 is a clerk. In katakana, it would take each word for a name.
static QString withSpeakerCalled(QString text) {
    if (const auto speaker = speakerIn(text); speaker.hasMatch())
        text.insert(speaker.capturedEnd(),
            std::ranges::all_of(speaker.captured(), isKatakana) ? "、" : "くん、");
    return text;
}

static bool isWritten(const DictionaryResult &entry, const QString &term) {
    return std::ranges::any_of(entry.japanese,
        [&](const JapaneseForm &form) { return form.word.value_or(form.reading) == term; });
}

GameTextSearch::GameTextSearch(QueltaApiClient &api, const QString &text)
    : text_(joinWrappedRows(normalizeGameOcrText(text))),
      speaker_(speakerIn(text_).captured()),
      language_(api.language()),
      http_(std::make_unique<StoppableClient>(
          api.dictionaryController().http, stop_.get_token(), std::chrono::seconds(170))),
      dictionary_{*http_} {}

GameTextSearch::~GameTextSearch() { stop_.request_stop(); }

Task<GameTextLookup> GameTextSearch::run() {
    if (text_.isEmpty()) throw GameDictionaryFailure("invalidText");
    choose({{.base = text_}});  // try the whole text as a single word
    co_await takeCached(terms_);
    // 戻る is two words, and ケン！ only sounds like 県: there the server tells what is meant
    const QList<DictionaryResult> whole = lookup().entries;
    if (whole.size() != 1 || !isWritten(whole[0], terms_[0])) {
        entries_.clear();
        const QStringList lines = chunkForSegmentation(withSpeakerCalled(text_));
        SegmentResponse parts = co_await DictionaryControllerClient{*http_}.segment({lines});
        parts.spans = spansWithin(lines, parts.spans);
        parts = withNumbersInKanji(std::move(parts));
        choose(termsInText(parts, {.lines = lines}), parts.spans);
        co_await takeCached(terms_);
    }
    if (const GameTextLookup soFar = lookup();
        !missingTerms().isEmpty() && !soFar.entries.isEmpty())
        emit found(soFar);
    co_await tryPlainForms();
    const QStringList open = missingTerms();
    const qsizetype atOnce = 20;
    for (qsizetype from = 0; from < open.size(); from += atOnce)
        if (!co_await resolve(open.mid(from, atOnce))) break;

    GameTextLookup all = lookup();
    all.failed = missingTerms();
    // prefer terms that aren't only hiragana, which are often segmentation errors
    for (const QString &term : terms_)
        if (entries_.contains(term) && entries_[term].isEmpty() && term != speaker_ &&
            !std::ranges::all_of(term, isHiragana))
            all.missing += term;
    co_return all;
}

QStringList GameTextSearch::missingTerms() const {
    QStringList open = terms_;
    open.removeIf([this](const QString &term) { return entries_.contains(term); });
    return open;
}

void GameTextSearch::choose(const QList<SegmentedTerm> &terms, const QList<TermSpan> &places) {
    terms_.clear();
    segmented_.clear();
    guesses_.clear();
    for (const SegmentedTerm &term : terms) {
        const QString base = normalizeGameTerm(term.base);
        if (!validGameTerm(base) || !isLookupSafeTerm(base)) continue;
        if (!terms_.contains(base)) {
            if (terms_.size() == 200) continue;
            terms_ += base;
        }
        if (!places.isEmpty() && isGuessed(term.base, places)) guesses_ += base;
        segmented_[base] += {.base = base,
            .pos = term.pos,
            .reading = term.isReadingOpen ? QString() : term.reading,
            .isReadingGiven = term.isReadingGiven,
            .isReadingOpen = term.isReadingOpen};
    }
}

void GameTextSearch::take(const Keyed<QList<DictionaryResult>> &found) {
    for (const auto &[term, entries] : found.asKeyValueRange()) {
        QList<DictionaryResult> possible = entries;
        if (term == speaker_)  // ミナ isn't 皆 there
            possible.removeIf([&](const auto &entry) { return !isWritten(entry, term); });
        QList<DictionaryResult> meant;
        for (const SegmentedTerm &said : segmented_.value(term)) {
            const auto matching = matchingEntries(said, possible);
            if (said.isReadingOpen && matching.size() > 1) guesses_ += term;
            meant += matching;
        }
        const bool known = !meant.isEmpty();
        meant.removeIf([](const DictionaryResult &entry) { return !isUsable(entry); });
        if (!known || !meant.isEmpty()) entries_[term] = meant.mid(0, 5);
    }
}

/// Validates that the response contains each term exactly once.
static bool isWhole(const DictionaryResolveResponse &answer, const QStringList &terms) {
    static const QSet<QString> reasons{"INVALID_TERM", "JISHO_UNAVAILABLE", "JISHO_THROTTLED",
        "AI_UNAVAILABLE", "AI_REFUSED", "AI_TRUNCATED", "AI_INVALID_RESPONSE",
        "RATE_LIMIT_EXCEEDED", "AI_DAILY_LIMIT_EXCEEDED", "DEADLINE_EXCEEDED",
        "PERSISTENCE_FAILED"};
    const Keyed<QString> failed = answer.failed.value_or(Keyed<QString>());
    const QStringList answered = answer.found.keys() + answer.missing + failed.keys();
    return answered.size() == terms.size() &&
        QSet(answered.begin(), answered.end()) == QSet(terms.begin(), terms.end()) &&
        std::ranges::none_of(answer.found, &QList<DictionaryResult>::isEmpty) &&
        std::ranges::all_of(
            failed, [](const QString &reason) { return reasons.contains(reason); }) &&
        (!answer.stopReason || reasons.contains(*answer.stopReason));
}

Task<> GameTextSearch::takeCached(QStringList terms) {
    if (terms.isEmpty()) co_return;
    try {
        const auto answer = co_await dictionary_.cachedBatch(
            {.aiFallback = false, .cacheOnly = true, .locale = language_, .terms = terms});
        if (isWhole({.found = answer.found, .missing = answer.missing}, terms)) take(answer.found);
    } catch (const HttpFailure &failure) {
        // the other endpoint would fail too
        if (failure.status() == 401 || failure.status() == 429) throw;
    } catch (const JsonError &) {}
}

/// Looks up base forms: most dictionaries lack 読める and お忙しい, but have 読む and 忙しい.
Task<> GameTextSearch::tryPlainForms() {
    QHash<QString, QString> plain;
    for (const QString &term : missingTerms()) {
        const auto form = simplerForm(term);
        if (!form) continue;
        plain[term] = *form;
        if (segmented_.contains(*form)) continue;
        for (const SegmentedTerm &said : segmented_.value(term))
            segmented_[*form] += {.base = *form,
                .pos = said.pos,
                .reading = simplerForm(kataToHira(said.reading)).value_or("")};
    }
    QStringList forms = plain.values();
    forms.removeDuplicates();
    co_await takeCached(forms);
    for (QString &term : terms_) {
        if (entries_.value(plain.value(term)).isEmpty()) continue;
        if (guesses_.contains(term)) guesses_ += plain[term];
        term = plain[term];
    }
}

/// Returns whether further requests make sense.
Task<bool> GameTextSearch::resolve(QStringList terms) {
    try {
        const auto answer =
            co_await dictionary_.resolveBatch({.locale = language_, .terms = terms});
        if (!isWhole(answer, terms)) throw GameDictionaryFailure("invalidResponse");
        take(answer.found);
        // newly generated entries may not have an ID yet
        QStringList unusable = answer.found.keys();
        unusable.removeIf([this](const QString &term) { return entries_.contains(term); });
        co_await takeCached(unusable);
        for (const QString &term : answer.missing) entries_[term];
        co_return !answer.stopReason;
    } catch (const HttpFailure &failure) {
        if (answered(std::current_exception(), 404))
            throw GameDictionaryFailure("serverUpdateRequired");
        if (failure.status() == 401 || failure.status() == 429) throw;
    }
    co_return false;
}

GameTextLookup GameTextSearch::lookup() const {
    GameTextLookup all;
    QSet<QString> ids;
    for (const QString &term : terms_) {
        for (const DictionaryResult &entry : entries_.value(term)) {
            if (ids.contains(*entry.id)) continue;
            ids += *entry.id;
            all.entries += entry;
            if (guesses_.contains(term)) all.guesses += *entry.id;
        }
    }
    return all;
}
