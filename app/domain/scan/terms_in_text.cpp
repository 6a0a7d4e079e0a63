/*
 * Turns the server's answer into a list with one entry for each word and reading, in the order of
 * the places. Each place picks its term, takes the reading that the text gives there or elsewhere,
 * and is then merged with an equal entry found before. Terms without a place follow unchanged.
 * removeReplaced is for callers that have put other words into the places.
 */
#include "terms_in_text.h"
#include "core/japanese.h"
#include "core/sentence_readings.h"
#include "matching_entries.h"
#include <QSet>

static QString kanaOf(const QString &text) { return kataToHira(nfkc(text)); }

/// Of several words that are written so, the one that begins with the sound of this place. None for
/// names.
static std::optional<SegmentedTerm> termAt(
    const TermSpan &place, const QString &written, const QList<SegmentedTerm> &terms) {
    const QString reading = place.reading.value_or(""),
                  sound = kanaOf(reading.isEmpty() ? written : reading);
    std::optional<SegmentedTerm> found;
    // Starting below zero lets the first term with this base win even if no sound agrees, as when
    // the place has only kanji and no reading. On a tie the earlier term stays. For かど, a reading
    // かど scores 2 and つの 0.
    qsizetype most = -1;
    for (const SegmentedTerm &term : terms) {
        if (term.base != place.term) continue;
        const QString reading = kanaOf(term.reading);
        const qsizetype same = std::ranges::mismatch(sound, reading).in1 - sound.begin();
        if (same <= most) continue;
        most = same;
        found = term;
    }
    return found;
}

QList<SegmentedTerm> termsInText(const SegmentResponse &answer, const Furigana &text) {
    QHash<QString, QString> given;  // often only where the word occurs first
    for (const TermSpan &place : answer.spans)
        if (const QString reading = text.of(place); !reading.isEmpty()) given[place.term] = reading;
    QList<QMap<qsizetype, SentenceReading>> shown;
    for (const QString &line : text.lines) shown += sentenceReadings(line);

    QList<SegmentedTerm> found;
    QSet<QString> located;
    for (const TermSpan &place : answer.spans) {
        const QString here = text.lines.value(place.line).mid(place.start, place.end - place.start);
        auto term = termAt(place, here, answer.terms);
        if (!term) continue;
        located += term->base;
        if (term->pos == "動詞") term->pos = typeOfVerb(term->base, here);
        const QMap<qsizetype, SentenceReading> line = shown.value(place.line);
        const QString written = text.of(place), start = line.value(place.start).reading;
        // a sentence may tell the reading as well: 辛い思い is つらい
        const bool isShown = !start.isEmpty() && term->reading.startsWith(start);
        // The reading written at this place comes first, then the one that the sentence shows, and
        // only then one borrowed from another place of the same word.
        if (!written.isEmpty()) term->reading = written;
        else if (!isShown && given.contains(term->base)) term->reading = given[term->base];
        // ごふん is 五分 [ごふん], not the more common 五分 [ごぶ]
        const bool isInKana = hasKanji(term->base) && !here.isEmpty() && !hasKanji(here);
        if (isShown || isInKana || given.contains(term->base)) term->isReadingGiven = true;
        // Open means that the sentence has an entry for this place but no reading in it, and that
        // nothing else gave one.
        term->isReadingOpen = line.contains(place.start) && start.isEmpty() &&
            !term->isReadingGiven && term->pos != "助数詞";
        const auto same = std::ranges::find_if(found, [&](const SegmentedTerm &known) {
            return known.base == term->base && known.reading == term->reading;
        });
        if (same == found.end()) found += *term;
        else {
            // One place that gives the reading is enough for the word, but it stays open only if
            // it is open at all its places.
            same->isReadingGiven |= term->isReadingGiven;
            same->isReadingOpen &= term->isReadingOpen;
        }
    }
    // Compared by base alone, so that other readings of a word that has a place are left out.
    for (const SegmentedTerm &term : answer.terms)
        if (!located.contains(term.base)) found += term;
    return found;
}

void removeReplaced(SegmentResponse &found, QSet<QString> terms) {
    // What still stands somewhere is taken off the copy first, so that a word replaced at one
    // place but not at another keeps its term.
    for (const TermSpan &place : found.spans) terms -= place.term;
    found.terms.removeIf([&](const SegmentedTerm &term) { return terms.contains(term.base); });
}
