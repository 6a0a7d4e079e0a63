#include "homonyms.h"
#include "core/japanese.h"
#include "domain/practice/jlpt_level.h"
#include "entry_texts.h"
#include "matching_entries.h"
#include "meaning_beside.h"

/// Whether a list has a meaning beside the item that isn't like the entry's, as 싫다 is like
/// 싫어함. If the dictionary doesn't know it, another word may be meant: はら 배 isn't 原.
static bool hasOtherMeaning(
    const TermSpan &item, const QString &line, const DictionaryResult &entry) {
    const auto meanings = meaningsBeside(item, line);
    const auto known = entry.senses.value(0).koreanDefinitions.value_or(QStringList());
    const auto isAlike = [&](const QString &meaning) {
        return std::ranges::any_of(
            known, [&](const QString &other) { return other.front() == meaning.front(); });
    };
    return !meanings.isEmpty() && std::ranges::none_of(meanings, isSentence) &&
        std::ranges::none_of(meanings, isAlike);
}

/// Whether others that sound alike are as likely. A sentence tells most of these apart, but hardly
/// has a less likely one: the server may have taken 枠 for 沸く at its end.
static bool hasRival(const DictionaryResult &chosen, const SegmentedTerm &term, bool isListed,
    const QList<DictionaryResult> &sounding) {
    const bool mayBeVerb = QStringView(u"うくぐすつぬぶむる").contains(term.reading.back());
    const auto likeliest = likeliestEntries(
        {.base = term.reading, .pos = mayBeVerb ? QString() : term.pos, .reading = term.reading},
        sounding);
    return (isListed && likeliest.size() > 1) ||
        std::ranges::count(likeliest, chosen.id, &DictionaryResult::id) == 0;
}

/// Whether a sentence hardly has this word in kana: a rare verb, such as よそる in 何だよそれ, or
/// one of a single kana, such as 市 in しばかり.
static bool isFarFetched(const DictionaryResult &entry, const QString &kana) {
    const bool isVerb = hasPartOfSpeech(entry, "五段動詞") || hasPartOfSpeech(entry, "一段動詞");
    return (isVerb && !isUsual(entry)) || (kana.size() == 1 && parseJlpt(entry.jlpt) != 5);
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
    const bool isListed = listed.lists(term.base);
    const bool isDoubtful = hasRival(chosen[0], term, isListed, sounding) ||
        isRatherForm(term.reading, chosen[0], entries) ||
        (!isListed && isFarFetched(chosen[0], term.reading));
    const bool mayMeanOther = isListed && std::ranges::count_if(sounding, isUsual) > 1;
    if (!isDoubtful && !mayMeanOther) return false;

    bool hasOther = false;
    for (TermSpan place : places) {
        if (place.term != term.base) continue;
        const QString &line = lines[place.line];
        const auto written = QStringView(line).sliced(place.start, place.end - place.start);
        place.term = term.reading;
        if (!std::ranges::all_of(written, isHiragana) || meantBeside(place, line, chosen, entries))
            return false;
        hasOther |= mayMeanOther && hasOtherMeaning(place, line, chosen[0]);
    }
    return isDoubtful || hasOther;
}
