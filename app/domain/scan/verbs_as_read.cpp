/*
 * Corrects verbs whose reading differs from the one in the text, in two steps with a dictionary
 * lookup between them. verbsWrittenAlike collects the spellings to look up, and withVerbsAsRead
 * takes the first whose entry has the given reading. Both get them from alike, so that what is
 * searched for was also looked up. Without a fitting entry the place keeps its verb.
 */
#include "verbs_as_read.h"
#include "core/japanese.h"
#include "terms_in_text.h"

static bool isMisread(
    const TermSpan &place, const QList<SegmentedTerm> &terms, const Furigana &text) {
    const QString reading = text.of(place);
    return !reading.isEmpty() && std::ranges::any_of(terms, [&](const SegmentedTerm &term) {
        return term.base == place.term && term.pos == "動詞" && term.reading != reading;
    });
}

/// The verb itself, and those that begin with the same kanji.
static QList<TermSpan> alike(const TermSpan &place) {
    // The verb itself comes first: if the dictionary has it with the given reading, the search
    // stops there and the place stays as it is.
    QList<TermSpan> verbs{place};
    const auto isKana = [](QChar letter) { return isHiragana(letter); };
    // Counts the letters before the first hiragana: 1 in 通る, which leads to 通う, 通く and so on.
    const auto kanji = std::ranges::find_if(place.term, isKana) - place.term.begin();
    for (const QChar ending : QString("うくぐすつぬぶむる")) {
        verbs += place;
        verbs.last().term = place.term.first(kanji) + ending;
    }
    return verbs;
}

QStringList verbsWrittenAlike(const SegmentResponse &found, const Furigana &text) {
    QStringList verbs;
    for (const TermSpan &place : found.spans)
        if (isMisread(place, found.terms, text))
            for (const TermSpan &verb : alike(place)) verbs += verb.term;
    return verbs;
}

SegmentResponse withVerbsAsRead(
    SegmentResponse found, const Furigana &text, const EntriesByItem &entries) {
    const auto isInDictionary = [&](const TermSpan &verb) {
        const JapaneseForm form{.reading = text.of(verb), .word = verb.term};
        return std::ranges::any_of(entries.value(verb.term),
            [&](const DictionaryResult &entry) { return entry.japanese.contains(form); });
    };
    // A copy, since the loop adds terms, which must not take part in judging later places.
    const QList<SegmentedTerm> terms = found.terms;
    QSet<QString> misread;
    for (TermSpan &place : found.spans) {
        if (!isMisread(place, terms, text)) continue;
        const auto verbs = alike(place);
        const auto verb = std::ranges::find_if(verbs, isInDictionary);
        if (verb == verbs.end() || verb->term == place.term) continue;
        misread += std::exchange(place, *verb).term;
        found.terms += {.base = verb->term, .pos = "動詞", .reading = text.of(*verb)};
    }
    removeReplaced(found, misread);
    return found;
}
