#include "candidate_scoring.h"
#include "domain/practice/jlpt_level.h"
#include "domain/text/japanese.h"
#include "domain/text/kanji.h"
#include "entry_texts.h"
#include "lookup_forms.h"

static bool holdsKanji(const QString &text) { return std::ranges::any_of(text, isKanji); }

/// Whether so little is left of a term that another word must be meant.
static bool isOverContractedMapping(const QString &term, const QString &word) {
    if (!holdsKanji(term)) return false;
    return (term.size() >= 3 && word.size() <= 1) || (term.size() >= 4 && word.size() <= 2) || term.size() >= word.size() + 3;
}

bool shouldAllowDictionarySubstitution(const QStringList &forms, const QString &word, const QString &reading) {
    const QString &term = forms.first();
    if (word == term || reading == term) return true;
    if (std::ranges::any_of(forms, [&](const QString &form) { return word == form || word == form + "る"; })) return true;
    if (isOverContractedMapping(term, word)) return false;
    if (!holdsKanji(term)) {  // a few kana are part of many words
        if (term.size() <= 2 || word.size() >= term.size() + 3) return false;
        if (term.size() <= 3 && std::ranges::all_of(term, isHiragana)) return false;
        if (term.size() <= 4 && std::ranges::all_of(term, isKatakana)) return false;
    }
    return word.contains(term) || reading.contains(term);
}

int scoreDictionaryCandidate(const QStringList &forms, const QString &word, const QString &reading, qsizetype entryIndex) {
    const QString &term = forms.first();
    const auto overlap = [&](const QString &text) { return text.contains(term) || term.contains(text); };
    int score = word == term ? 140 : reading == term ? 120 : overlap(word) ? 35 : overlap(reading) ? 20 : 0;
    for (const QString &form : forms.sliced(1)) {
        if (word == form) score += 30;
        if (word == form + "る") score += 35;
        if (word.contains(form)) score += 10;
    }
    if (holdsKanji(word)) score += 6;
    if (word.size() >= 2) score += 3;
    if (word.size() >= 3) score += 4;
    if (holdsKanji(term) && holdsKanji(word) && word.size() >= 2) score += 8;
    if (isOverContractedMapping(term, word)) score -= 30;
    if (word.size() == 1 && holdsKanji(word)) score -= 10;
    return score - int(std::min<qsizetype>(entryIndex, 10));
}

static bool isAffix(const DictionaryResult &entry) {
    return std::ranges::any_of(entry.senses, [](const DictionarySense &sense) { return sense.partsOfSpeech.contains("pref") || sense.partsOfSpeech.contains("suf"); });
}

ExtractedWord toExtractedWord(const QString &term, QList<DictionaryResult> entries, const QString &language, const QString &said) {
    const QStringList forms = buildNormalizedLookupForms(term);
    const JapaneseForm form{.reading = kataToHira(said), .word = term};
    const auto meant = std::ranges::find_if(entries, [&](const DictionaryResult &entry) {
        return entry.japanese.contains(form) && entry.jlpt.isEmpty() <= entries.first().jlpt.isEmpty();  // a rare word is more likely a wrong reading
    });
    if (meant != entries.end()) std::rotate(entries.begin(), meant, meant + 1);
    ExtractedWord best{.term = term};
    std::optional<int> bestScore;
    bool homophone = false;
    for (qsizetype i = 0; i < entries.size(); ++i) {
        for (const JapaneseForm &form : entries[i].japanese) {
            const QString word = form.word.value_or(form.reading), plainWord = nfkc(word), plainReading = nfkc(form.reading);
            if (!shouldAllowDictionarySubstitution(forms, plainWord, plainReading)) continue;
            if (plainWord != forms.first() && plainReading == forms.first()) {  // of words that are only read like the term, the dictionary's first is meant
                if (homophone) continue;
                homophone = !isAffix(entries[i]);
            }
            const int score = scoreDictionaryCandidate(forms, plainWord, plainReading, i) - (isAffix(entries[i]) ? 20 : 0);
            if (bestScore && score <= *bestScore) continue;
            bestScore = score;
            const auto id = entries[i].id.value_or("");
            best = {.term = word, .reading = form.reading, .meaning = preferredMeaning(entries[i], language), .jlpt = parseJlpt(entries[i].jlpt),
                    .entryId = id.isEmpty() ? std::nullopt : std::optional(id)};
        }
    }
    return best;
}
