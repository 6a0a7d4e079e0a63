#include "extracted_word.h"
#include "core/japanese.h"
#include "domain/practice/jlpt_level.h"
#include "matching_entries.h"
#include "deinflection.h"
#include "entry_by_meaning.h"

/// Whether the dictionary word is so much shorter than the term that it must be a different word.
static bool isOverContractedMapping(const QString &term, const QString &word) {
    if (!hasKanji(term)) return false;
    return (term.size() >= 3 && word.size() <= 1) || (term.size() >= 4 && word.size() <= 2) ||
        term.size() >= word.size() + 3;
}

int scoreDictionaryCandidate(
    const QStringList &forms, const QString &word, const QString &reading, qsizetype entryIndex) {
    const QString &term = forms.first();
    const auto overlap = [&](const QString &text) {
        return text.contains(term) || term.contains(text);
    };
    int score = word == term ? 140
        : reading == term    ? 120
        : overlap(word)      ? 35
        : overlap(reading)   ? 20
                             : 0;
    for (const QString &form : forms.sliced(1)) {
        if (word == form) score += 30;
        if (word == form + "る") score += 35;
        if (word.contains(form)) score += 10;
    }
    if (hasKanji(word)) score += 6;
    if (word.size() >= 2) score += 3;
    if (word.size() >= 3) score += 4;
    if (hasKanji(term) && hasKanji(word) && word.size() >= 2) score += 8;
    if (isOverContractedMapping(term, word)) score -= 30;
    if (word.size() == 1 && hasKanji(word)) score -= 10;
    return score - int(std::min<qsizetype>(entryIndex, 10));
}

static QString writtenInKanji(const DictionaryResult &entry, const QString &reading) {
    for (const JapaneseForm &form : entry.japanese)
        if (form.word && form.reading == reading && hasKanji(*form.word)) return *form.word;
    return {};
}

static ExtractedWord wordOf(
    const DictionaryResult &entry, const JapaneseForm &form, const QString &language) {
    const QString id = entry.id.value_or("");
    return {.term = form.word.value_or(form.reading),
        .reading = form.reading,
        .meaning = preferredMeaning(entry, language),
        .jlpt = parseJlpt(entry.jlpt),
        .entryId = id.isEmpty() ? std::nullopt : std::optional(id),
        .inEntry = EntryMeaning(entry),
        .inKanji = form.word ? QString() : writtenInKanji(entry, form.reading)};
}

ExtractedWord toExtractedWord(const SegmentedTerm &term, const QList<DictionaryResult> &entries,
    const QString &language, const QString &beside) {
    const QString plain = nfkc(term.base);
    SegmentedTerm wanted = term;
    wanted.base = plain;
    if (wanted.reading.isEmpty()) wanted.reading = plain;
    const auto meant = matchingEntries(wanted, entries);
    if (!meant.isEmpty())
        return wordOf(withMeaningFirst(beside, meant[0]), meant[0].japanese[0], language);

    const QStringList forms = possibleBaseForms(term.base);
    ExtractedWord best{.term = term.base};
    std::optional<int> bestScore;
    for (qsizetype i = 0; i < entries.size(); ++i) {
        for (const JapaneseForm &form : entries[i].japanese) {
            const QString word = nfkc(form.word.value_or(form.reading));
            if (std::ranges::none_of(
                    forms, [&](const QString &may) { return word == may || word == may + "る"; }))
                continue;
            const int score = scoreDictionaryCandidate(forms, word, nfkc(form.reading), i);
            if (bestScore && score <= *bestScore) continue;
            bestScore = score;
            best = wordOf(entries[i], form, language);
        }
    }
    return best;
}
