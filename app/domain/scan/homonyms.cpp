/*
 * Decides whether a word found for kana may as well be another that sounds alike. `mayBeHomonym`
 * takes the entries with the term's reading, picks the likely ones, and looks for a reason to
 * doubt the first: rivals if the term is in a list, a mere guess otherwise. Only then does it go
 * through the places, where one meaning that fits is enough to settle the word.
 */
#include "homonyms.h"
#include "core/japanese.h"
#include "domain/practice/jlpt_level.h"
#include "entry_texts.h"
#include "matching_entries.h"
#include "meaning_beside.h"

/// Whether a list has a meaning beside the item. If the dictionary doesn't know that, another word
/// may be meant: はら 배 isn't 原.
static bool hasMeaning(const TermSpan &item, const QString &line) {
    const auto meanings = meaningsBeside(item, line);
    return !meanings.isEmpty() && std::ranges::none_of(meanings, isSentence);
}

/// Whether others in a list that sound alike are about as likely: かた is 方 or 肩.
static bool hasRival(const DictionaryResult &chosen, const SegmentedTerm &term,
    const QList<DictionaryResult> &sounding) {
    const bool mayBeVerb = QStringView(u"うくぐすつぬぶむる").contains(term.reading.back());
    // Compares as if only the kana were known. Where they end like a verb, the part of speech is
    // left out too.
    const SegmentedTerm heard{
        .base = term.reading, .pos = mayBeVerb ? QString() : term.pos, .reading = term.reading};
    const auto isOther = [&](const DictionaryResult &entry) {  // かぜをひく is one word
        return entry.senses.value(0).englishDefinitions !=
            chosen.senses.value(0).englishDefinitions;
    };
    // There is a rival if a likely entry differs in its first definitions, or if the chosen one
    // isn't among the likely ones itself.
    return std::ranges::any_of(likeliestEntries(heard, sounding, 1), isOther) ||
        std::ranges::count(likeliestEntries(heard, sounding), chosen.id, &DictionaryResult::id) ==
        0;
}

bool isGuessed(const QString &term, const QList<TermSpan> &places) {
    // An empty reading marks a guess. One place with kana, or with no reading set at all, is
    // enough against it; a term that stands nowhere counts as guessed.
    return std::ranges::none_of(places, [&](const TermSpan &place) {
        return place.term == term && !(place.reading && place.reading->isEmpty());
    });
}

bool mayBeHomonym(const SegmentedTerm &term, const QList<TermSpan> &places,
    const ListedWords &listed, const QStringList &lines, const EntriesByItem &entries) {
    if (listed.explains(term.base)) return false;
    QList<DictionaryResult> sounding = entries.value(term.reading);
    sounding.removeIf([&](const DictionaryResult &entry) {
        return searchKey(entry.japanese[0].reading) != searchKey(term.reading);
    });
    const auto chosen = matchingEntries(term, sounding);
    if (chosen.isEmpty()) return false;
    const bool isListed = std::ranges::any_of(places,
        [&](const TermSpan &place) { return place.term == term.base && listed.hasItemAt(place); });
    const bool isDoubtful = isListed
        ? hasRival(chosen[0], term, sounding) || isRatherForm(term.reading, chosen[0], entries)
        : isGuessed(term.base, places);
    const bool mayMeanOther = isListed && sounding.size() > 1 &&
        (isTaught(chosen[0]) || std::ranges::count_if(sounding, isUsual) > 1);
    if (!isDoubtful && !mayMeanOther) return false;

    bool hasOther = false;
    for (TermSpan place : places) {
        if (place.term != term.base) continue;
        const QString &line = lines[place.line];
        const auto written = QStringView(line).sliced(place.start, place.end - place.start);
        place.term = term.reading;
        // A single place that isn't all in hiragana, or has a fitting meaning beside it, settles
        // the term for the whole text.
        if (!std::ranges::all_of(written, isHiragana) || meantBeside(place, line, chosen, entries))
            return false;
        // Nothing beside the term fits `chosen` here. A word that is taught is doubted only if it
        // is explained otherwise, another one by any meaning there.
        hasOther |= mayMeanOther && hasMeaning(place, line) &&
            (!isTaught(chosen[0]) || isExplainedOtherwise(place, line, {chosen[0]}));
    }
    return isDoubtful || hasOther;
}
